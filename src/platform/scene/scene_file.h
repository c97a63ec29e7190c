// Reading scenes and templates; docs/scenes.md gives the format. A fault is a FormatError that names the file, the
// object and the field, and leaves no object behind.
#pragma once

#include <string>

#include "platform/reflect/json_reader.h"
#include "platform/scene/scene_object.h"

namespace Engine {

class ContentLibrary;

// A JsonReader that takes a string for an asset's location, and "@location" for a template.
class ContentReader : public JsonReader {
 public:
  explicit ContentReader(ContentLibrary& content) : content_(content) {}

 protected:
  std::optional<Value> ReadReference(const Json& json, const Type& type) override;

  ContentLibrary& content_;
};

// `scene` is not loaded yet.
void ReadScene(ContentLibrary& content, const std::string& path, Scene& scene);
Ref<SceneObject> ReadTemplate(ContentLibrary& content, const std::string& path);

// By its full name, or by its last name if that tells it from the others; the engine's own have the first claim.
const Type& FindComponentType(std::string_view name);

}  // namespace Engine
