// What happens before and right after the first scene loads. Each hook writes a time stamp; the one before the scene
// also brings the host up: the settings, the kit's services, the start-up flow and the farm's facade.
#pragma once

namespace Match3 {

class StartupHooks {
 public:
  // Hands them to the Application, and joins the layers that cannot see each other.
  static void Install();

  static void SubsystemRegistration();
  static void AfterAssembliesLoaded();
  static void BeforeSplashScreen();
  static void BeforeSceneLoad();
  static void AfterSceneLoad();
};

}  // namespace Match3
