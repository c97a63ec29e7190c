/*
 * Registers the device's facts and the preferences under the names by which reflection finds them.
 * It only fills the registry: the functions given here run later, whenever a property is read or a
 * method is called. Device facts come from Device, preferences from the store that
 * SharedPreferences returns.
 */
#include "platform/base/device.h"
#include "platform/reflect/describe.h"
#include "platform/scene/application.h"
#include "platform/scene/preference_store.h"
#include "platform/scene/scene_types.h"

namespace Engine {

void DescribeDevice(TypeRegistry& types) {
  types.Enum<RuntimePlatform>("Engine.RuntimePlatform");
  types.Enum<NetworkReachability>("Engine.NetworkReachability");

  // Adds to the description of Application instead of starting a new one. Registered names may
  // differ from those in C++: HomeDirectory is found as "PersistentDataPath" and ContentDirectory
  // as "ContentPath".
  types.Extend<Application>()
      .StaticProperty<&Device::Platform>("Platform")
      .StaticProperty<&Device::IsEditor>("IsEditor")
      .StaticProperty<&Device::IsMobile>("IsMobile")
      .StaticProperty<&Device::HomeDirectory>("PersistentDataPath")
      .StaticProperty<&Device::ContentDirectory>("ContentPath")
      .StaticProperty<&Device::Reachability>("InternetReachability");

  // Each getter asks Device::Facts() again and picks one member, so no value is fixed at
  // registration.
  types.StaticClass("Engine.SystemInfo")
      .StaticProperty<[] { return Device::Facts().unique_id; }>("DeviceUniqueIdentifier")
      .StaticProperty<[] { return Device::Facts().name; }>("DeviceName")
      .StaticProperty<[] { return Device::Facts().model; }>("DeviceModel")
      .StaticProperty<[] { return Device::Facts().operating_system; }>("OperatingSystem")
      .StaticProperty<[] { return Device::Facts().processor; }>("ProcessorType")
      .StaticProperty<[] { return Device::Facts().processor_count; }>("ProcessorCount")
      .StaticProperty<[] { return Device::Facts().memory_megabytes; }>("SystemMemorySize")
      .StaticProperty<[] { return Device::Facts().locale; }>("Locale");

  using Key = std::string_view;
  // Defaults belongs to the method registered just before it and fills its last parameter, so
  // GetInt with a key alone falls back to 0. The functions are template arguments and cannot
  // capture anything, which is why each one looks up the store itself.
  types.StaticClass("Engine.Preferences")
      .Static<[](Key key, int32_t fallback) { return SharedPreferences().GetInt(key, fallback); }>("GetInt")
      .Defaults(0)
      .Static<[](Key key, float fallback) { return SharedPreferences().GetFloat(key, fallback); }>("GetFloat")
      .Defaults(0.0f)
      .Static<[](Key key, std::string_view fallback) { return SharedPreferences().GetString(key, fallback); }>(
          "GetString")
      .Defaults("")
      .Static<[](Key key, int32_t value) { SharedPreferences().SetInt(key, value); }>("SetInt")
      .Static<[](Key key, float value) { SharedPreferences().SetFloat(key, value); }>("SetFloat")
      .Static<[](Key key, std::string_view value) { SharedPreferences().SetString(key, value); }>("SetString")
      .Static<[](Key key) { return SharedPreferences().HasKey(key); }>("HasKey")
      .Static<[](Key key) { SharedPreferences().DeleteKey(key); }>("DeleteKey")
      .Static<[] { SharedPreferences().DeleteAll(); }>("DeleteAll")
      .Static<[] { SharedPreferences().Save(); }>("Save");
}

}  // namespace Engine
