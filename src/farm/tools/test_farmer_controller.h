// For trying out a spline: sends one farmer along it as soon as the scene is there.
#pragma once

#include "farm/farmers/pelk_farmer_controller.h"

namespace Match3 {

class TestFarmerController : public Engine::Component {
 public:
  Engine::Ref<Mainland::PelkFarmerController> farmerController;
  Engine::Ref<Engine::SplineContainer> splineContainer;

 protected:
  void OnCreate() override {
    farmerController->SetFarmerPath(splineContainer);
    farmerController->StartWalkAround();
  }
};

}  // namespace Match3
