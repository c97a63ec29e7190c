/*
 * Orders the registered drawables for one view and writes them to a DrawList. Collect asks each
 * drawable for its placement, turns that into a run of sort keys in keys_, sorts the items by
 * those runs and draws them in turn, changing the stencil where sprite masks apply. Drawables and
 * groups take their serials from one counter, so a full tie falls to whichever was added first.
 */
#include "platform/render/stage.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "platform/base/log.h"
#include "platform/render/camera.h"
#include "platform/render/draw_list.h"
#include "platform/render/sorting_group.h"
#include "platform/render/sorting_layer.h"
#include "platform/render/sprite_mask.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

constexpr uint8_t kSpriteMaskBit = 0x80;

// Never NaN, which would break the sort.
float Nearness(const View& view, Vector3 position) {
  // Depth is negated because lower keys are drawn first: depth 0.8 gives -0.8 and so comes before
  // depth 0.2.
  const float depth = view.world_to_clip.MultiplyPoint(position).z;
  return std::isnan(depth) ? 0 : -depth;
}

// A value of kSpriteMaskBit puts the shapes into the stencil buffer, and 0 takes them out again by
// drawing the same shapes once more.
void WriteMasks(std::span<const SpriteMask* const> masks, uint8_t value, DrawList& list) {
  for (const SpriteMask* mask : masks) {
    list.SetStencil({Stencil::Test::Always, Stencil::Change::Replace, value, false, kSpriteMaskBit, mask->AlphaCutoff});
    mask->DrawShape(list);
  }
}

}  // namespace

void Drawable::SetShown(bool shown) {
  // stage_ doubles as the record of being registered, so repeating a call changes nothing.
  if (shown && !stage_) Stage::Get().Add(*this);
  if (!shown && stage_) stage_->Remove(*this);
}

Stage& Stage::Get() { return World::Get<Stage>(); }

Stage::~Stage() {
  // Drawables that outlive the stage then count as hidden and do not reach back into it.
  for (Drawable* drawable : drawables_) drawable->stage_ = nullptr;
}

void Stage::Add(Drawable& drawable) {
  drawable.stage_ = this;
  drawable.slot_ = static_cast<uint32_t>(drawables_.size());
  drawable.serial_ = ++last_serial_;
  drawables_.push_back(&drawable);
}

void Stage::Remove(Drawable& drawable) {
  // The last drawable moves into the freed slot, so removal needs no search, and its slot_ must
  // follow. This shuffles drawables_, but the drawing order rests on the serials.
  drawables_.back()->slot_ = drawable.slot_;
  drawables_[drawable.slot_] = drawables_.back();
  drawables_.pop_back();
  drawable.stage_ = nullptr;
}

void Stage::Add(const SortingGroup& group) { groups_[&group.GetObject()] = {&group, ++last_serial_}; }

void Stage::Remove(const SortingGroup& group) {
  const auto found = groups_.find(&group.GetObject());
  // Another group may have taken over this object's entry since, and that one must stay.
  if (found != groups_.end() && found->second.component == &group) groups_.erase(found);
}

void Stage::Add(const SpriteMask& mask) { masks_.push_back({&mask}); }

void Stage::Remove(const SpriteMask& mask) {
  std::erase_if(masks_, [&](const Mask& entry) { return entry.component == &mask; });
}

// The drawable's own key goes in first, then one for each group on the way up to the root, and the
// reversal puts the outermost group first. Members of a group thus share their leading keys and
// stay together: a drawable of order 5 in a group of order 1 is drawn before a loose one of order
// 2 on the same layer.
void Stage::AddItem(const View& view, Drawable& drawable, const Placement& placement) {
  const auto first = static_cast<uint32_t>(keys_.size());
  keys_.push_back({SortingLayer::GetLayerValueFromID(placement.sorting_layer), placement.sorting_order,
                   placement.render_queue, Nearness(view, placement.position), drawable.serial_});
  const bool grouped = placement.transform && !groups_.empty();
  for (const SceneObject* at = grouped ? &placement.transform->GetObject() : nullptr; at; at = at->Parent()) {
    const auto found = groups_.find(at);
    if (found == groups_.end()) continue;
    const auto& [group, serial] = found->second;
    keys_.push_back({SortingLayer::GetLayerValueFromID(group->SortingLayerID), group->SortingOrder,
                     Placement().render_queue, Nearness(view, at->GetTransform().Position()), serial});
  }
  std::reverse(keys_.begin() + first, keys_.end());
  items_.push_back({&drawable, first, static_cast<uint32_t>(keys_.size()) - first, placement.mask_interaction});
}

uint64_t Stage::ScopeOf(const SceneObject& object) const {
  for (const SceneObject* at = &object; at; at = at->Parent()) {
    if (const auto found = groups_.find(at); found != groups_.end()) return found->second.serial;
  }
  return 0;
}

bool Stage::Covers(const Mask& mask, const Item& item) const {
  // The mask's range is compared with whatever stands for the item at the mask's own level of groups.
  const auto keys = std::span(keys_).subspan(item.first_key, item.key_count);
  auto key = keys.begin();
  if (mask.scope != 0) {
    key = std::ranges::find(keys, mask.scope, &Key::serial);
    if (key == keys.end()) return false;
    // The key found belongs to a group, and an item's own key comes last, so there is a key after
    // it.
    ++key;
  }
  return mask.component->Covers(key->layer, key->order);
}

// Neighbours under the same masks leave the stencil buffer alone, and so stay in one batch.
void Stage::UseMasks(const View& view, const Item& item, DrawList& list) {
  wanted_masks_.clear();
  for (const Mask& mask : masks_) {
    const bool seen = view.camera && view.camera->SeesLayer(mask.component->GetObject().Layer());
    if (seen && Covers(mask, item)) wanted_masks_.push_back(mask.component);
  }
  if (wanted_masks_ != written_masks_) {
    WriteMasks(written_masks_, 0, list);
    WriteMasks(wanted_masks_, kSpriteMaskBit, list);
    written_masks_ = wanted_masks_;
  }
  const bool inside = item.mask_interaction == SpriteMaskInteraction::VisibleInsideMask;
  list.SetStencil({inside ? Stencil::Test::Equal : Stencil::Test::NotEqual, Stencil::Change::Keep, kSpriteMaskBit, true,
                   kSpriteMaskBit});
}

void Stage::Collect(const View& view, DrawList& list) {
  list.Clear();
  keys_.clear();
  items_.clear();
  written_masks_.clear();
  for (Mask& mask : masks_) mask.scope = ScopeOf(mask.component->GetObject());
  for (Drawable* drawable : drawables_) {
    if (const std::optional<Placement> placement = drawable->Place(view)) AddItem(view, *drawable, *placement);
  }

  // The comparison holds a pointer into keys_, which must not grow until the sort is done.
  const auto before = [keys = keys_.data()](const Item& a, const Item& b) {
    const Key *left = keys + a.first_key, *right = keys + b.first_key;
    return std::lexicographical_compare(left, left + a.key_count, right, right + b.key_count);
  };
  if (!std::ranges::is_sorted(items_, before)) std::ranges::sort(items_, before);

  for (const Item& item : items_) {
    list.SetClip(std::nullopt);
    if (item.mask_interaction == SpriteMaskInteraction::None) {
      list.SetStencil({});
    } else {
      UseMasks(view, item, list);
    }
    CatchAndLog([&] { item.drawable->Draw(view, list); });
  }
}

}  // namespace Engine
