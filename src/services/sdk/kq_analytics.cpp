/*
 * Forwards analytics calls to the SDK by name, after checking the text that a call cannot do
 * without. Making the KQThinkingGame object also queues one report of the graphics device, built
 * from the driver's version string and its extensions.
 */
#include "services/sdk/kq_analytics.h"

#include <algorithm>

#include "platform/render/graphics_device.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/sdk_json.h"

namespace brisvanegame {

using Engine::GraphicsDevice;

namespace {

struct GraphicsApi {
  std::string_view driver_says;
  const char* device_type;
  const char* version;
  int32_t shader_level;
};

// The first that fits. A run that draws nothing has no driver, and comes to the last.
constexpr GraphicsApi kGraphicsApis[] = {{"OpenGL ES 3.0", "OpenGLES3", "OpenGLES3_0", 35},
                                         {"OpenGL ES 3.1", "OpenGLES3", "OpenGLES3_1", 45},
                                         {"OpenGL ES 3.2", "OpenGLES3", "OpenGLES3_2", 50},
                                         {"OpenGL ES 3", "OpenGLES3", "OpenGLES3_Unknown", 35},
                                         {"", "Null", "Other", 0}};

Engine::Json GraphicsProperties() {
  const std::string version = GraphicsDevice::Version();
  // The rows are tried in order, and the exact versions must stay above the plain OpenGL ES 3: a
  // driver that says OpenGL ES 3.2 fits both, and gets level 50 because that row comes first.
  const GraphicsApi& api = *std::ranges::find_if(
      kGraphicsApis, [&](const GraphicsApi& one) { return version.starts_with(one.driver_says); });
  return {{"kq__graphics_shader_level", api.shader_level},
          {"kq__graphics_device_type", api.device_type},
          {"kq__graphics_api_version", api.version},
          {"kq__graphics_ASTC_4x4", GraphicsDevice::HasExtension("GL_KHR_texture_compression_astc_ldr")},
          {"kq__graphics_ASTC_HDR_4x4", GraphicsDevice::HasExtension("GL_KHR_texture_compression_astc_hdr")},
          {"kq__graphics_supports_ray_tracing", false}};  // OpenGL ES has none.
}

}  // namespace

KQThinkingGame::KQThinkingGame() {
  // The lambda captures nothing and finds the object through Instance() when the queue runs it, so
  // the constructor itself neither sends anything nor asks the driver.
  MainThreadEnqueue([] { Instance().UserSet(KQUserTraceType::USER_SETONCE, Engine::DumpJson(GraphicsProperties())); });
}

void KQThinkingGame::TraceEvent(const SdkText& event_name, const SdkText& params_json) {
  // Only the name is required; the parameters go on as they come.
  if (RequireText(event_name, "eventName")) Forward("TraceEvent", NativeArguments(event_name, params_json));
}

void KQThinkingGame::UserSet(KQUserTraceType type, const SdkText& params_json) {
  if (RequireText(params_json, "paramsJson")) Forward("UserSet", NativeArguments(type, params_json));
}

SdkText KQThinkingGame::GetDistinctId() const {
  return FromNative<SdkText>(Forward("GetDistinctId", NativeArguments()));
}

void KQAdjust::trackEvent(const SdkText& event_token) {
  // Must come before the log line, which dereferences the token.
  if (!RequireText(event_token, "eventToken", "trackEvent ")) return;
  SdkLog(KQLogLevel::Debug, "trackEvent " + *event_token);
  Forward("trackEvent", NativeArguments(event_token));
}

}  // namespace brisvanegame
