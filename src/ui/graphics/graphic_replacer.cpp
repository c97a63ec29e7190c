/*
 * Each setter goes through one template, Replace, which takes the component found on the object, a
 * pointer to the setter to call, and one of three lists. The lists are shared between kinds of
 * graphic: an image, a rich text and a skeleton all draw on the same materials, so an index means
 * the same preset for each of them.
 */
#include "ui/graphics/graphic_replacer.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/ui/graphics/image.h"
#include "ui/text/text_ex.h"

namespace LumoKit::UI {
namespace {

using namespace Engine;

// The index is checked before the target, so a bad one is logged even when the object has no such
// graphic.
template <class Target, class Setter, class T>
void Replace(Ref<Target> target, Setter set, const List<T>& presets, std::string_view list_name, int32_t index) {
  // A null list counts as one without presets. With three presets, 0 to 2 pass and 3 is refused.
  if (!presets || index < 0 || index >= std::ssize(*presets)) {
    return LumoLog::ErrorFormat("Invalid index for {0}", list_name);
  }
  if (target) ((*target).*set)((*presets)[index]);
}

}  // namespace

void GraphicReplacer::SetImageMaterial(int32_t index) {
  Replace(GetComponent<Image>(), &Graphic::SetMaterial, materials, "materials", index);
}

void GraphicReplacer::SetImageSprite(int32_t index) {
  Replace(GetComponent<Image>(), &Image::SetSprite, sprites, "sprites", index);
}

void GraphicReplacer::SetImageColor(int32_t index) {
  Replace(GetComponent<Image>(), &Graphic::SetColor, colors, "colors", index);
}

void GraphicReplacer::SetTextColor(int32_t index) {
  Replace(GetComponent<RichText>(), &Graphic::SetColor, colors, "colors", index);
}

void GraphicReplacer::SetTextMaterial(int32_t index) {
  Replace(GetComponent<RichText>(), &Graphic::SetMaterial, materials, "materials", index);
}

void GraphicReplacer::SetTextUnderlayColor(int32_t index) {
  Replace(GetComponent<TextEx>(), &TextEx::SetUnderlayColor, colors, "colors", index);
}

void GraphicReplacer::SetSkeletonMaterial(int32_t index) {
  Replace(GetComponent<UiSkeleton>(), &Graphic::SetMaterial, materials, "materials", index);
}

}  // namespace LumoKit::UI
