/*
 * Turns the corners of the visible characters just before their mesh is uploaded, and scales them
 * by depth to give the perspective. OnEnable and OnDisable add and remove the hook as a pair. A
 * new angle marks the vertices dirty, so that the next rebuild applies it.
 */
#include "ui/text/text_ex_perspective.h"

namespace LumoKit::UI {

using namespace Engine;

void TextExPerspective::SetRotationAngle(float degrees) {
  if (Mathf::Abs(m_RotationAngle - degrees) < 0.0001f) return;
  m_RotationAngle = Mathf::Clamp(degrees, -kLargestAngle, kLargestAngle);
  SetVerticesDirty();
}

void TextExPerspective::OnEnable() {
  // First, as the line spacing rule may build the mesh at once.
  BeforeUpload.Add(Bind<&TextExPerspective::ApplyPerspective>(this));
  TextEx::OnEnable();
}

void TextExPerspective::OnDisable() {
  BeforeUpload.Remove(Bind<&TextExPerspective::ApplyPerspective>(this));
  TextEx::OnDisable();
}

void TextExPerspective::ApplyPerspective(TextInfo& info) {
  const Quaternion turn = Quaternion::AngleAxis(m_RotationAngle, Vector3::Up());
  const Vector2 size = Box().Size();
  // The inner 1 keeps an empty box from dividing by zero. In a box of 200 by 50, a corner turned
  // to z = -50 is scaled by 1 - 50 / 200 = 0.75.
  const float per_depth = 1 / Mathf::Max(1, Mathf::Max(Mathf::Abs(size.x), Mathf::Abs(size.y)));
  for (const CharacterInfo& character : info.Characters) {
    if (!character.IsVisible) continue;
    MeshBuilder& mesh = At(info.Meshes, character.MaterialIndex);
    for (int32_t corner = 0; corner < 4; ++corner) {
      Vector3& position = mesh.At(character.VertexIndex + corner).position;
      const Vector3 turned = turn * position;
      position = ToVector3(turned.XY() * (1 + turned.z * per_depth));
    }
  }
}

}  // namespace LumoKit::UI
