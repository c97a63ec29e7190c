// The modules of the platform SDK that only scripts ask anything of. Their operations are in script_operations.cpp.
#pragma once

#include "services/sdk/sdk_facade.h"

namespace brisvanegame {

// Gives a module a public SetDelegate that returns the module's own type, so that calls can be
// chained. Self must be the class that derives from this template, since the cast below relies on
// it.
template <class Self, Engine::SdkModule kModule>
class ScriptFacade : public Facade<Self, kModule> {
 public:
  Self& SetDelegate(std::shared_ptr<ISdkDelegate> delegate) {
    // The base depends on the template's parameters, so without `this->` the name would not be
    // found.
    this->RequireDelegate(std::move(delegate));
    return static_cast<Self&>(*this);
  }
};

class KQFacebook final : public ScriptFacade<KQFacebook, Engine::SdkModule::Social> {};
class KQSurvey final : public ScriptFacade<KQSurvey, Engine::SdkModule::Survey> {};
class KQAppRate final : public ScriptFacade<KQAppRate, Engine::SdkModule::AppRate> {};

class KQRemoteConfig final : public ScriptFacade<KQRemoteConfig, Engine::SdkModule::RemoteConfig> {
 public:
  enum class KQConfigSourceType { SourceRemote, SourceDefault, SourceStatic };
};
LUMO_ENUM_NAMES(KQRemoteConfig::KQConfigSourceType, SourceRemote, SourceDefault, SourceStatic)

class KQAdvertising final : public ScriptFacade<KQAdvertising, Engine::SdkModule::Advertising> {
 public:
  // The values are written out because 1 is not used: left to count by themselves, KQAdmob would
  // become 1 and KQMax 3.
  enum class KQAdvertisingType { KQHuawei = 0, KQAdmob = 2, KQTopon = 3, KQMax = 4 };
  enum class KQAdvertisingDuty { RewardAd, InterstitialAd, OpenAd };
};
LUMO_ENUM_NAMES(KQAdvertising::KQAdvertisingType, KQHuawei, KQAdmob, KQTopon, KQMax)
LUMO_ENUM_NAMES(KQAdvertising::KQAdvertisingDuty, RewardAd, InterstitialAd, OpenAd)

}  // namespace brisvanegame
