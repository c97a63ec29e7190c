/*
 * Describes the skeleton classes to the type registry and ties the .skeleton.json ending to an
 * importer. An import reads the JSON into a SkeletonFile and passes its lists to SkeletonData,
 * which checks and resolves them. The data types are registered before the playback types that
 * refer to them.
 */
#include "platform/motion/motion_types.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/reflect/describe.h"

namespace Engine {
namespace {

// The top level of the file. It serves only the import, since SkeletonData takes its own copies of
// the lists.
struct SkeletonFile {
  std::vector<Bone> Bones;
  std::vector<Slot> Slots;
  std::vector<SkeletonClip> Animations;
};

// A FormatError from the SkeletonData constructor is not caught here, so a figure with a bad name
// yields no asset.
std::shared_ptr<Asset> ImportSkeleton(ImportedFile& file) {
  const auto read = std::make_shared<SkeletonFile>();
  file.ReadJsonInto(ToValue(read));
  return std::make_shared<SkeletonData>(read->Bones, read->Slots, read->Animations);
}

void RegisterData(TypeRegistry& types) {
  types.Enum<SkeletonProperty>("Engine.SkeletonProperty");
  types.Class<Bone>("Engine.Bone")
      .Constructor<>()
      .Field<&Bone::Name>("Name")
      .Field<&Bone::Parent>("Parent")
      .Field<&Bone::X>("X")
      .Field<&Bone::Y>("Y")
      .Field<&Bone::Rotation>("Rotation")
      .Field<&Bone::ScaleX>("ScaleX")
      .Field<&Bone::ScaleY>("ScaleY");
  types.Class<Slot>("Engine.Slot")
      .Constructor<>()
      .Field<&Slot::Name>("Name")
      .Field<&Slot::Bone>("Bone")
      .Field<&Slot::Sprite>("Sprite")
      .Field<&Slot::Color>("Color");
  // The index is left out, because SkeletonData works it out from Target and would overwrite it.
  types.Class<SkeletonCurve>("Engine.SkeletonCurve")
      .Constructor<>()
      .Field<&SkeletonCurve::Target>("Target")
      .Field<&SkeletonCurve::Property>("Property")
      .Field<&SkeletonCurve::Keys>("Keys")
      .Field<&SkeletonCurve::Shape>("Shape");
  // The file may list events in any order; SkeletonData sorts them by Time.
  types.Class<SkeletonEvent>("Engine.SkeletonEvent")
      .Constructor<>()
      .Field<&SkeletonEvent::Time>("Time")
      .Field<&SkeletonEvent::Name>("Name");
  // A Duration in the file can only lengthen the clip. With 2 given and the last key at 1.5 it
  // stays 2, while with 1 given it becomes 1.5.
  types.Class<SkeletonClip>("Engine.SkeletonClip")
      .Constructor<>()
      .Field<&SkeletonClip::Name>("Name")
      .Field<&SkeletonClip::Curves>("Curves")
      .Field<&SkeletonClip::Events>("Events")
      .Field<&SkeletonClip::Duration>("Duration");
  types.Class<SkeletonFile>("Engine.SkeletonFile")
      .Field<&SkeletonFile::Bones>("Bones")
      .Field<&SkeletonFile::Slots>("Slots")
      .Field<&SkeletonFile::Animations>("Animations");
  // No constructor is registered, so the importer is the way in given here, and AnimationNames is
  // a property without a setter.
  types.Class<SkeletonData, Asset>("Engine.SkeletonData")
      .With(Importer{{".skeleton.json"}, &ImportSkeleton})
      .Property<&SkeletonData::AnimationNames>("AnimationNames");
}

void RegisterPlayback(TypeRegistry& types) {
  // Apply, Undo and Quads are not registered; SkeletonState and the two components call them.
  types.Class<Skeleton>("Engine.Skeleton")
      .Property<&Skeleton::Data>("Data")
      .Method<&Skeleton::FindBone>("FindBone")
      .Method<&Skeleton::FindSlot>("FindSlot")
      .Method<&Skeleton::SetToSetupPose>("SetToSetupPose");
  // Entries come from SetAnimation, AddAnimation and GetCurrent, so there is no constructor here.
  // TrackTime is the one property with a setter.
  types.Class<TrackEntry>("Engine.TrackEntry")
      .Field<&TrackEntry::Loop>("Loop")
      .Field<&TrackEntry::TimeScale>("TimeScale")
      .Field<&TrackEntry::OnComplete>("OnComplete")
      .Property<&TrackEntry::TrackIndex>("TrackIndex")
      .Property<&TrackEntry::AnimationName>("AnimationName")
      .Property<&TrackEntry::Duration>("Duration")
      .Property<&TrackEntry::TrackTime, &TrackEntry::SetTrackTime>("TrackTime")
      .Property<&TrackEntry::IsComplete>("IsComplete");
  // Update and SetSkeleton are left to SkeletonPlayer. The default of 0 belongs to the delay of
  // AddAnimation just before it and repeats the one in the header, so the two must change
  // together.
  types.Class<SkeletonState>("Engine.SkeletonState")
      .Field<&SkeletonState::OnComplete>("OnComplete")
      .Field<&SkeletonState::OnEvent>("OnEvent")
      .Property<&SkeletonState::TrackCount>("TrackCount")
      .Method<&SkeletonState::SetAnimation>("SetAnimation")
      .Method<&SkeletonState::AddAnimation>("AddAnimation")
      .Defaults(0)
      .Method<&SkeletonState::GetCurrent>("GetCurrent")
      .Method<&SkeletonState::ClearTrack>("ClearTrack")
      .Method<&SkeletonState::ClearTracks>("ClearTracks");
  // Reading State builds the skeleton when there is data, while reading Skeleton does not and may
  // give null.
  types.Class<SkeletonPlayer>("Engine.SkeletonPlayer")
      .Property<&SkeletonPlayer::Data, &SkeletonPlayer::SetData>("Data")
      .Field<&SkeletonPlayer::StartingAnimation>("StartingAnimation")
      .Field<&SkeletonPlayer::StartingLoop>("StartingLoop")
      .Field<&SkeletonPlayer::TimeScale>("TimeScale")
      .Property<&SkeletonPlayer::GetSkeleton>("Skeleton")
      .Property<&SkeletonPlayer::State>("State")
      .Transient();
  types.Class<WorldSkeleton, Renderer, SkeletonPlayer>("Engine.WorldSkeleton");
  types.Class<UiSkeleton, MaskableGraphic, SkeletonPlayer>("Engine.UiSkeleton").Field<&UiSkeleton::Scale>("Scale");
}

}  // namespace

void RegisterSkeletonTypes(TypeRegistry& types) {
  RegisterData(types);
  RegisterPlayback(types);
}

}  // namespace Engine
