/*
 * Describes the snapshot components and the data they are made of to the type registry, so that
 * scripts can build and apply them by name. The two snapshot families share the templates for
 * entries and states, so one helper registers these under a different prefix for each family. The
 * components themselves are registered with their base class, their data as fields and their
 * public calls as methods.
 */
#include "animation/effects/effects_types.h"
#include "animation/effects/snapshots/components_save_load.h"
#include "animation/effects/snapshots/objects_state_save.h"
#include "animation/effects/snapshots/rect_transform_pose_save.h"
#include "platform/reflect/describe.h"

namespace Match3 {
namespace {

using namespace Engine;

// The prefix keeps the families apart, since the short names are the same: Match3.ObjectProperty
// belongs to one and Match3.ComponentsSaveLoad.ObjectProperty to the other. It has to end with a
// dot, because the names are simply joined.
template <class Code>
void RegisterFamily(TypeRegistry& types, const std::string& prefix) {
  using Property = PropertyOf<Code>;
  using State = StateOf<Code>;
  // The script name is EObjectProperty for both families, also where Code is EStoredProperty. A
  // lookup by the C++ name would not find that one.
  types.Enum<Code>(prefix + "EObjectProperty");
  types.Class<Property>(prefix + "ObjectProperty")
      .template Factory<[] { return std::make_shared<Property>(); }>()
      .template Field<&Property::property>("property")
      .template Field<&Property::index>("index");
  types.Class<State>(prefix + "ObjectState")
      .template Constructor<>()
      .template Field<&State::target>("target")
      .template Field<&State::properties>("properties");
}

void RegisterStorageBacked(TypeRegistry& types) {
  using Save = ComponentsSaveLoad;
  using Storage = Save::Storage;
  RegisterFamily<EStoredProperty>(types, "Match3.ComponentsSaveLoad.");
  // Since the lists are exposed as fields, the getters cannot count on a list being there, and
  // they treat a null one like an index out of range.
  types.Class<Storage>("Match3.ComponentsSaveLoad.Storage")
      .Constructor<>()
      .Field<&Storage::StringList>("StringList")
      .Field<&Storage::Vector2List>("Vector2List")
      .Field<&Storage::Vector3List>("Vector3List")
      .Field<&Storage::ColorList>("ColorList")
      .Field<&Storage::SpriteList>("SpriteList")
      .Field<&Storage::MaterialList>("MaterialList")
      .Method<&Storage::GetString>("GetString")
      .Method<&Storage::GetVector2>("GetVector2")
      .Method<&Storage::GetVector3>("GetVector3")
      .Method<&Storage::GetColor>("GetColor")
      .Method<&Storage::GetSprite>("GetSprite")
      .Method<&Storage::GetMaterial>("GetMaterial");
  // Apply is left out here: it needs a storage, which the owning component passes in. Scripts
  // apply a snapshot through the methods of ComponentsSaveLoad below.
  types.Class<Save::Snapshot>("Match3.ComponentsSaveLoad.Snapshot")
      .Constructor<>()
      .Field<&Save::Snapshot::key>("key")
      .Field<&Save::Snapshot::objectStates>("objectStates");
  types.Class<Save, Component>("Match3.ComponentsSaveLoad")
      .Field<&Save::snapshots>("snapshots")
      .Field<&Save::storage>("storage")
      .Method<&Save::ApplyIndex>("ApplyIndex")
      .Method<&Save::ApplyKey>("ApplyKey")
      .Method<&Save::TryApplyKey>("TryApplyKey")
      .Method<&Save::HasKey>("HasKey");
}

void RegisterSelfContained(TypeRegistry& types) {
  RegisterFamily<EObjectProperty>(types, "Match3.");
  // The three value lists are fields but the getters are not registered, so a script reads a
  // vector from the list itself. Apply is not registered either; it is reached through
  // ObjectsStateSave.
  types.Class<Snapshot>("Match3.Snapshot")
      .Constructor<>()
      .Field<&Snapshot::key>("key")
      .Field<&Snapshot::objectStates>("objectStates")
      .Field<&Snapshot::vector2List>("vector2List")
      .Field<&Snapshot::vector3List>("vector3List")
      .Field<&Snapshot::rectList>("rectList");
  types.Class<ObjectsStateSave, Component>("Match3.ObjectsStateSave")
      .Field<&ObjectsStateSave::snapshots>("snapshots")
      .Method<&ObjectsStateSave::ApplyIndex>("ApplyIndex")
      .Method<&ObjectsStateSave::ApplyKey>("ApplyKey");
}

void RegisterPoses(TypeRegistry& types) {
  using Pose = RectTransformPose;
  using Save = RectTransformPoseSave;
  types.Class<Pose>("Match3.RectTransformPose")
      .Constructor<>()
      .Field<&Pose::name>("name")
      .Field<&Pose::anchorMin>("anchorMin")
      .Field<&Pose::anchorMax>("anchorMax")
      .Field<&Pose::anchoredPosition>("anchoredPosition")
      .Field<&Pose::sizeDelta>("sizeDelta")
      .Field<&Pose::pivot>("pivot")
      .Field<&Pose::euler>("euler")
      .Field<&Pose::scale>("scale")
      .Method<&Pose::Save>("Save")
      .Method<&Pose::Load>("Load");
  // LoadPose is overloaded, so its bare address would be ambiguous as a template argument. Each
  // lambda settles on one overload through its parameter type, and both are registered under the
  // same script name.
  types.Class<Save, UiComponent>("Match3.RectTransformPoseSave")
      .Field<&Save::poses>("poses")
      .Method<[](Save& save, int32_t index) { save.LoadPose(index); }>("LoadPose")
      .Method<[](Save& save, std::string_view key) { save.LoadPose(key); }>("LoadPose")
      .Method<&Save::ConvertToObjectsStateSave>("ConvertToObjectsStateSave")
      .HostOnly();
}

}  // namespace

void RegisterSnapshotTypes(TypeRegistry& types) {
  RegisterStorageBacked(types);
  RegisterSelfContained(types);
  RegisterPoses(types);
}

}  // namespace Match3
