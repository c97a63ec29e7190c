/*
 * Describes the map's types to the type registry, which ties a string to each listed class, field,
 * property and method. RegisterMapTypes is the way in: it goes through the plain records first and
 * then through the components, which also name Component as their base. The descriptions hold no
 * state of their own; they point at members that are declared elsewhere. A call such as Defaults
 * or Transient in a chain refers to the member just before it, so the two have to be moved
 * together.
 */
#include "farm/farm_types.h"
#include "farm/farmers/pelk_path.h"
#include "farm/map/mainland.h"
#include "farm/map/pelk_area.h"
#include "farm/map/pelk_clouds.h"
#include "farm/map/pelk_sound.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/reflect/describe.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

// The strings are what lookups go by, not the C++ identifiers. A member can be renamed in C++
// while its string stays, but a changed string breaks whoever asks for the old one.
void RegisterRecords(TypeRegistry& types) {
  // A new record starts with the defaults of its struct, here a mask scale of 1 and isBuildingTask
  // false.
  types.Class<PelkBuildingTask>("Match3.Mainland.PelkBuildingTask")
      .Constructor<>()
      .Field<&PelkBuildingTask::isBuildingTask>("isBuildingTask")
      .Field<&PelkBuildingTask::buildingMaskPath>("buildingMaskPath")
      .Field<&PelkBuildingTask::buildingMaskScale>("buildingMaskScale")
      .Field<&PelkBuildingTask::buildingMaskOffset>("buildingMaskOffset")
      .Field<&PelkBuildingTask::orderInLayer>("orderInLayer");
  // The plain constructor would make so simple a record a struct, which scripts get copies of.
  types.Class<PelkExploreTask>("Match3.Mainland.PelkExploreTask")
      .Factory<[] { return std::make_shared<PelkExploreTask>(); }>()
      .Field<&PelkExploreTask::isExploreTask>("isExploreTask")
      .Field<&PelkExploreTask::roomIndex>("roomIndex");
  // Both methods work from the two target fields at each call, so a name or object set later
  // counts at once.
  types.Class<PelkInteriorTask>("Match3.Mainland.PelkInteriorTask")
      .Constructor<>()
      .Field<&PelkInteriorTask::targetInterior>("targetInterior")
      .Field<&PelkInteriorTask::targetInteriorName>("targetInteriorName")
      .Field<&PelkInteriorTask::taskIndex>("taskIndex")
      .Method<&PelkInteriorTask::GetTargetInteriorName>("GetTargetInteriorName")
      .Method<&PelkInteriorTask::IsInteriorTask>("IsInteriorTask");
  // PlayHarvestAnimation looks at fingerObj alone, so testing isHarvestTask is up to the caller.
  types.Class<PelkHarvestTask>("Match3.Mainland.PelkHarvestTask")
      .Constructor<>()
      .Field<&PelkHarvestTask::isHarvestTask>("isHarvestTask")
      .Field<&PelkHarvestTask::rootObj>("rootObj")
      .Field<&PelkHarvestTask::fingerObj>("fingerObj")
      .Field<&PelkHarvestTask::flyIcon>("flyIcon")
      .Method<&PelkHarvestTask::PlayHarvestAnimation>("PlayHarvestAnimation");
  // In a new task buildingTask is already an object, with its flag off, while exploreTask,
  // interiorTask and harvestTask are null until they are set and have to be tested before use.
  types.Class<PelkBuildTask>("Match3.Mainland.PelkBuildTask")
      .Constructor<>()
      .Field<&PelkBuildTask::anchor>("anchor")
      .Field<&PelkBuildTask::viewScale>("viewScale")
      .Field<&PelkBuildTask::buildingTask>("buildingTask")
      .Field<&PelkBuildTask::exploreTask>("exploreTask")
      .Field<&PelkBuildTask::interiorTask>("interiorTask")
      .Field<&PelkBuildTask::harvestTask>("harvestTask")
      .Field<&PelkBuildTask::initial>("initial")
      .Field<&PelkBuildTask::build>("build")
      .Field<&PelkBuildTask::loop>("loop");
  // The outside is held as a reference to an area and a room index, the inside just as tags.
  types.Class<PelkAreaInteriorInfo>("Match3.Mainland.PelkAreaInteriorInfo")
      .Constructor<>()
      .Field<&PelkAreaInteriorInfo::outsideArea>("outsideArea")
      .Field<&PelkAreaInteriorInfo::outsideRoomIndex>("outsideRoomIndex")
      .Field<&PelkAreaInteriorInfo::insideTag>("insideTag")
      .Field<&PelkAreaInteriorInfo::nextAreaInsideTag>("nextAreaInsideTag")
      .Field<&PelkAreaInteriorInfo::interiorReturnKey>("interiorReturnKey")
      .Field<&PelkAreaInteriorInfo::interiorReturnAnchor>("interiorReturnAnchor");
  // areaInteriorInfo is null until it is set, unlike the vectors beside it, which are plain
  // values.
  types.Class<PelkAreaInfo>("Match3.Mainland.PelkAreaInfo")
      .Constructor<>()
      .Field<&PelkAreaInfo::name>("name")
      .Field<&PelkAreaInfo::areaInteriorInfo>("areaInteriorInfo")
      .Field<&PelkAreaInfo::viewScale>("viewScale")
      .Field<&PelkAreaInfo::offset>("offset")
      .Field<&PelkAreaInfo::angle>("angle")
      .Field<&PelkAreaInfo::scale>("scale")
      .Field<&PelkAreaInfo::anchor>("anchor");
  // The outermost record of the area table: its one field holds the list, and each entry has the
  // shape of PelkAreaInfo. The strings of both have to agree with the keys in that table.
  types.Class<MainlandPO>("Match3.Mainland.MainlandPO").Constructor<>().Field<&MainlandPO::areaInfo>("areaInfo");
}

void RegisterComponents(TypeRegistry& types) {
  // A pointer to a method doesn't carry its default arguments, so Defaults repeats the true of
  // BuildStep's last parameter and must follow any change in the header. "CloudObjects" and
  // "clouds" are two names for one getter and give the same kept list. Reading one of them for the
  // first time fixes that list.
  types.Class<Mainland, Component>("Match3.Mainland.Mainland")
      .Field<&Mainland::animFactory>("animFactory")
      .Field<&Mainland::areaInfoJson>("areaInfoJson")
      .Property<&Mainland::CloudComponents>("CloudComponents")
      .Property<&Mainland::CloudObjects>("CloudObjects")
      .Property<&Mainland::CloudObjects>("clouds")
      .Method<&Mainland::BuildInit>("BuildInit")
      .Method<&Mainland::BuildStep>("BuildStep")
      .Defaults(true)
      .Method<&Mainland::AddAnim>("AddAnim")
      .Method<&Mainland::CreateCloudStep>("CreateCloudStep")
      .Method<&Mainland::OnDestroy>("OnDestroy");
  // "Cloud" is bound to an empty function: a call by that name is accepted and does nothing.
  // "Count" is a property, so it is read like a field although a method works it out.
  types.Class<PelkArea, Component>("Match3.Mainland.PelkArea")
      .Field<&PelkArea::anchor>("anchor")
      .Field<&PelkArea::viewScale>("viewScale")
      .Field<&PelkArea::areaInteriorInfo>("areaInteriorInfo")
      .Field<&PelkArea::initial>("initial")
      .Field<&PelkArea::tasks>("tasks")
      .Field<&PelkArea::rooms>("rooms")
      .Field<&PelkArea::interiors>("interiors")
      .Field<&PelkArea::OnArriveNewPoint>("OnArriveNewPoint")
      .Field<&PelkArea::OnHarvestCrop>("OnHarvestCrop")
      .Property<&PelkArea::Count>("Count")
      .Method<&PelkArea::Restore>("Restore")
      .Method<&PelkArea::Complete>("Complete")
      .Method<&PelkArea::Build>("Build")
      .Method<&PelkArea::Stay>("Stay")
      .Method<[](PelkArea&) {}>("Cloud");
  types.Class<PelkRoom, Component>("Match3.Mainland.PelkRoom")
      .Field<&PelkRoom::interiorLand>("interiorLand")
      .Field<&PelkRoom::reviewEntryKey>("reviewEntryKey")
      .Field<&PelkRoom::reviewEntryAnchor>("reviewEntryAnchor");
  // Transient refers to Area alone; a field put between the two would take it over.
  types.Class<PelkCrop, Component>("Match3.Mainland.PelkCrop")
      .Field<&PelkCrop::cropIcon>("cropIcon")
      .Field<&PelkCrop::fromScale>("fromScale")
      .Field<&PelkCrop::toScale>("toScale")
      .Field<&PelkCrop::Area>("Area")
      .Transient()
      .Method<&PelkCrop::Harvest>("Harvest");
  types.Class<PelkCropTrigger, Component>("Match3.Mainland.PelkCropTrigger")
      .Method<&PelkCropTrigger::Harvest>("Harvest");
  // Here Transient refers to cloudSprites, and the fields above it are not affected.
  types.Class<PelkClouds, Component>("Match3.Mainland.PelkClouds")
      .Field<&PelkClouds::center>("center")
      .Field<&PelkClouds::color>("color")
      .Field<&PelkClouds::clouds>("clouds")
      .Field<&PelkClouds::cloudSprites>("cloudSprites")
      .Transient()
      .Property<&PelkClouds::OriginPostions>("OriginPostions")
      .Method<&PelkClouds::SetDisplayColor>("SetDisplayColor")
      .Method<&PelkClouds::ResetDisplayColor>("ResetDisplayColor")
      .Method<&PelkClouds::Reset>("Reset")
      .Method<&PelkClouds::CreateFadeTo>("CreateFadeTo");
  // Registered as static, so it is called on the class, without a PelkSoundBanks object at hand.
  types.Class<PelkSoundBanks, Component>("Match3.Mainland.PelkSoundBanks")
      .Static<&PelkSoundBanks::PlaySound>("PlaySound");
  // Unlike the sound banks, both methods here need a PelkSound object to be called on.
  types.Class<PelkSound, Component>("Match3.Mainland.PelkSound")
      .Field<&PelkSound::key>("key")
      .Method<&PelkSound::PlaySelfSound>("PlaySelfSound")
      .Method<&PelkSound::PlaySound>("PlaySound");
}

}  // namespace

// A type is known to the registry only after this has run, and a new map type has to be added by
// hand to one of the two functions.
void RegisterMapTypes(TypeRegistry& types) {
  RegisterRecords(types);
  RegisterComponents(types);
}

}  // namespace Match3::Mainland
