// The parts that a character wears. Their skinned meshes are bound, by the names of their bones, to one skeleton.
#pragma once

#include <map>
#include <string>

#include "platform/base/list.h"
#include "platform/base/ref.h"

namespace Engine {
class SceneObject;
class SkinnedMeshRenderer;
class Transform;
}  // namespace Engine

namespace Match3::Mainland {

struct PelkFigurePart {
  // These three are for the scripts.
  int32_t Id = 0;
  int32_t Mask = 0;
  std::string Path;
  // A part with the key of a worn one is that one. The instance is named after it.
  std::string Key;
  // Counts for a skeleton only.
  float Scale = 1;
  // The template.
  Engine::Ref<Engine::SceneObject> Obj;
};

using PartList = Engine::List<std::shared_ptr<PelkFigurePart>>;

class Wardrobe {
 public:
  // Takes its active transforms as the bones; of two with one name the first counts.
  void UseSkeleton(const Engine::SceneObject& skeleton);
  // A bone that the skeleton lacks is an error line, and stays unbound.
  void Bind(Engine::SkinnedMeshRenderer& mesh) const;
  void BindWornParts() const;

  // Keeps the worn parts that are listed, makes the others under `parent`, and destroys the rest. It gives the new
  // instances. A new part without a template is an error before anything changes.
  std::vector<Engine::Ref<Engine::SceneObject>> Change(const PartList& parts, Engine::Ref<Engine::Transform> parent);

 private:
  void BindAll(Engine::Ref<Engine::SceneObject> part) const;

  std::map<std::string, Engine::Ref<Engine::Transform>> bones_;
  std::map<std::string, Engine::Ref<Engine::SceneObject>> parts_;
};

}  // namespace Match3::Mainland
