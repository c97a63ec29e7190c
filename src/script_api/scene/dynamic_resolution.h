// Lowers the render scale at once when the graphics processor misses the frame's budget, or is about to, and raises it
// slowly while there is room; it stays between 0.5 and 1. The switch, the target and the scale are shared by all
// instances. Each instance shows the figures in a corner of the screen.
#pragma once

#include "platform/scene/component.h"

namespace Match3 {

class DynamicResolution : public Engine::Component {
 public:
  // Both do nothing where frames cannot be timed.
  static void Enable();
  static void Disable();
  static bool IsEnabled();
  static bool IsSupportedOnPlatform();
  static double GetTargetFramerate();
  static void SetTargetFramerate(double target);
  static void ResetScale();

  void GetFrameStats();
  void SetNewScale();

 protected:
  void Start() override;
  void OnDestroy() override;

 private:
  void Update() override;
  void LateUpdate() override;
  void ChangeScale(float by);

  bool skipped_first_frame_ = false;
  // In milliseconds.
  double gpu_frame_time_ = 0;
  double cpu_frame_time_ = 0;
  double gpu_time_delta_ = 0;
  uint32_t raise_counter_ = 0;
};

}  // namespace Match3
