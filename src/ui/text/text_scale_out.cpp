/*
 * Animates characters by rewriting their corners in the text's mesh from an unscaled copy, frame
 * by frame. StartAnimation stops an earlier run and starts Run, which rebuilds the text, copies
 * its meshes and uploads scaled ones until the last character has settled. The copy and its vertex
 * indices belong to one build of the text, so OnTextChanged ends the run when the text is rebuilt.
 */
#include "ui/text/text_scale_out.h"

#include "platform/scene/time.h"
#include "platform/scene/waits.h"
#include "platform/ui/text/rich_text.h"

namespace Match3::Animation {
namespace {

using namespace Engine;

void ScaleQuad(std::span<const Vertex> source, MeshBuilder& shown, int32_t first, float scale) {
  // The middle between two opposite corners. It comes from the unscaled source, so the scales of
  // successive frames do not multiply.
  const Vector2 centre = (At(source, first).position + At(source, first + 2).position).XY() / 2;
  for (int32_t i = first; i < first + 4; ++i) {
    const Vector3 corner = At(source, i).position;
    shown.At(i).position = ToVector3(centre + (corner.XY() - centre) * scale, corner.z);
  }
}

}  // namespace

void TextScaleOut::OnCreate() { _text = GetComponent<RichText>(); }

void TextScaleOut::OnEnable() { RichText::TextChanged().Add(Bind<&TextScaleOut::OnTextChanged>(this)); }

void TextScaleOut::OnDisable() { RichText::TextChanged().Remove(Bind<&TextScaleOut::OnTextChanged>(this)); }

void TextScaleOut::OnTextChanged(Ref<RichText> text) {
  // The event is shared by the rich texts, so those of other objects are filtered out here.
  if (text == _text) StopAnimation();
}

void TextScaleOut::StartAnimation() {
  StopAnimation();
  // The run's own rebuild comes before its handle is stored, and so does not stop it.
  if (GetObject().ActiveInHierarchy()) run_ = StartCoroutine(Run());
}

// With both spans at 0.5, t = 0.25 gives 1, 0.5 gives 2, 0.75 gives 1.5 and 1 gives 1. The tests
// before the divisions also keep a span of zero from being divided by.
float TextScaleOut::ScaleFunc(float t) const {
  if (t < 0) return 0;
  if (t >= scaleOutSpan + scaleInSpan) return 1;
  return t < scaleOutSpan ? 2 * t / scaleOutSpan : 2 - (t - scaleOutSpan) / scaleInSpan;
}

Task<> TextScaleOut::Run() {
  _text->ForceMeshUpdate();
  const std::vector<MeshBuilder> source = _text->Info().Meshes;
  const float began = Time::RealtimeSinceStartup();
  // Tested again after each wait, as the text may have been destroyed between frames.
  while (_text && _text->Info().CharacterCount() > 0) {
    TextInfo& info = _text->Info();
    const float elapsed = Time::RealtimeSinceStartup() - began;
    for (int32_t i = 0; i < info.CharacterCount(); ++i) {
      const CharacterInfo& character = info.Characters[i];
      if (!character.IsVisible) continue;
      // Character i starts i intervals late: with the default settings, at 0.25 seconds character
      // 2 is at its own time 0.05 and has the scale 0.2.
      ScaleQuad(At(source, character.MaterialIndex).Vertices(), At(info.Meshes, character.MaterialIndex),
                character.VertexIndex, ScaleFunc(elapsed - charInterval * static_cast<float>(i)));
    }
    for (int32_t mesh = 0; mesh < std::ssize(info.Meshes); ++mesh) _text->UploadMesh(mesh);
    // All have settled. The text's own mesh, which looks the same, gets sharp glyphs if it is enlarged.
    const float last_began = charInterval * static_cast<float>(info.CharacterCount() - 1);
    if (elapsed - last_began >= scaleOutSpan + scaleInSpan) co_return _text->SetVerticesDirty();
    co_await NextFrame();
  }
}

}  // namespace Match3::Animation
