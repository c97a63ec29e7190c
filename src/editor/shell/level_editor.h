// The root of the scene "Match3Editor". It brings the editor up, and hands over to the game's scripts and back.
//
// Editing starts once, when both the assets are there and the scene has started. A hand-over only switches this object
// off, so the bus and the open level are as they were on return.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "editor/shell/error_watch.h"
#include "editor/shell/view_binder.h"
#include "platform/base/list.h"
#include "platform/scene/task.h"

namespace Engine {
class Camera;
class TextAsset;
class TextGraphic;
}  // namespace Engine

namespace Match3Editor {

class ToastView;

inline constexpr int32_t kNoStepOffset = -1000;

class LevelEditor final : public Engine::Component {
 public:
  // Empty while there is no editor. All that follows but OnReturnEditor is then a NullReferenceError.
  static Engine::Ref<LevelEditor> Instance();

  static void OnTestLevel(int32_t level_id, bool maximum_prop = false, bool super_color_ball = false,
                          bool super_bomb = false, int32_t step_offset = kNoStepOffset,
                          Engine::List<float> progress = {});
  // Whether the scripts could restore the level.
  static bool OnTestLevel_Recover(int32_t level_id);
  static void OnCaptureLevel(int32_t level_id);
  static void OnCaptureEnded();
  // Loads the editor's scene beside the game's if need be.
  static void OnReturnEditor();
  static void OnReturnGame();

  // Asks if the open level, or a dialog for its rules, has unsaved edits.
  static Engine::Task<bool> MayDropEdits();

  // For a view that is made after the start.
  void BindView(Engine::Component& view, std::string mediator_name = {}) const;
  // A red toast. An error that nobody catches gets one by itself.
  void ShowError(std::string_view text, float seconds);

  // A component's described methods of these two names are added by themselves.
  Engine::Event<> OnEditorInitialize;
  Engine::Event<> OnEditorLevelChanged;

  Engine::Ref<Engine::Camera> mainCamera;
  Engine::Ref<ToastView> toastView;
  Engine::Ref<Engine::TextGraphic> textLevelName;
  Engine::Ref<Engine::Transform> elementTemplates;
  Engine::Ref<Engine::Transform> windowRoot;
  std::vector<std::shared_ptr<Engine::TextAsset>> bytesAssets;
  bool isQor = false;

 private:
  class Link;

  void OnCreate() override;
  void OnEnable() override { errors_.emplace(); }
  void Start() override;
  void Update() override;
  void OnDisable() override { errors_.reset(); }
  void OnDestroy() override;

  void SetUpBus();
  void BindScene();
  void OnAssetsReady(bool success);
  void InitializeEditor();
  void HandOver();
  // False when there is nothing to ask, and the program may simply end.
  bool AskBeforeClosing();
  Engine::Task<> CloseIfAllowed();
  template <class... Args>
  static void CallScripts(std::string_view action, Args... args);

  std::optional<ViewBinder> binder_;
  std::optional<ErrorWatch> errors_;  // None while the game has the screen.
  bool asset_initialized_ = false;
  bool editor_started_ = false;
  Engine::Task<std::string> question_;  // Whether to drop the edits, for all that ask.
};

}  // namespace Match3Editor
