/*
 * Describes the clip, controller, animator and skinning types to the type registry, under the
 * names that files and scripts use, and ties three file endings to their importers. What is left
 * out of a description cannot be reached through it, and a property given without a setter can
 * only be read. Two importers do more than fill in fields: a controller is built from a helper
 * type through its checking constructor, and a skinned mesh is checked once it has been read.
 */
#include "platform/motion/clips/animation.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/clips/skinned_mesh.h"
#include "platform/motion/motion_types.h"
#include "platform/reflect/describe.h"
#include "platform/render/importers.h"
#include "platform/scene/transform.h"

namespace Engine {
namespace {

// A controller's file is its first layer, with the parameters and any further layers.
struct ControllerFile : AnimatorLayer {
  // These two come on top of the inherited Name, States and AnyState, which describe the first
  // layer.
  std::vector<AnimatorParameter> Parameters;
  std::vector<AnimatorLayer> Layers;
};

// Reads into a ControllerFile and not into the controller, which has no default constructor and
// takes its parts complete.
std::shared_ptr<Asset> ImportController(ImportedFile& file) {
  const auto read = std::make_shared<ControllerFile>();
  file.ReadJsonInto(ToValue(read));
  // Copies only the AnimatorLayer part of the file to the front. A file with two entries in Layers
  // thus gives three layers: its own at index 0, and the others at 1 and 2.
  read->Layers.insert(read->Layers.begin(), *read);
  // The constructor raises FormatError for a bad name, so no controller comes of such a file.
  return std::make_shared<AnimatorController>(read->Parameters, read->Layers);
}

std::shared_ptr<Asset> ImportSkinnedMesh(ImportedFile& file) {
  const auto mesh = std::static_pointer_cast<SkinnedMesh>(ImportDescribed<SkinnedMesh>(file));
  // Only now, when all fields are read, can they be checked against each other.
  mesh->Check();
  return mesh;
}

// Where a type has a constructor here, a new instance starts with the defaults of its struct, such
// as "Transform" for a curve's Type.
void RegisterClips(TypeRegistry& types) {
  types.Class<ClipCurve>("Engine.ClipCurve")
      .Constructor<>()
      .Field<&ClipCurve::Path>("Path")
      .Field<&ClipCurve::Type>("Type")
      .Field<&ClipCurve::Property>("Property")
      .Field<&ClipCurve::Keys>("Keys")
      .Field<&ClipCurve::Shape>("Shape");
  types.Class<AnimationEvent>("Engine.AnimationEvent")
      .Constructor<>()
      .Field<&AnimationEvent::Time>("Time")
      .Field<&AnimationEvent::Function>("Function")
      .Field<&AnimationEvent::Argument>("Argument");
  // Curves and events go through their setters and not straight into the fields, so that curves
  // from a file are checked like those from a script. Length has no setter, as the clip works it
  // out.
  types.Class<AnimationClip, Asset>("Engine.AnimationClip")
      .With(Importer{{".clip.json"}, &ImportDescribed<AnimationClip>})
      .Constructor<>()
      .Field<&AnimationClip::Loop>("Loop")
      .Property<&AnimationClip::Curves, &AnimationClip::SetCurves>("Curves")
      .Property<&AnimationClip::Events, &AnimationClip::SetEvents>("Events")
      .Property<&AnimationClip::Length>("Length")
      .Method<&AnimationClip::Copy>("Copy")
      .Method<&AnimationClip::SetCurve>("SetCurve")
      .Method<&AnimationClip::AddEvent>("AddEvent");
  // Has no constructor here: scripts get states from an Animation and do not make their own.
  types.Class<AnimationState>("Engine.AnimationState")
      .Field<&AnimationState::Speed>("Speed")
      .Property<&AnimationState::Name>("Name")
      .Property<&AnimationState::Clip>("Clip")
      .Property<&AnimationState::Length>("Length")
      .Property<&AnimationState::Time, &AnimationState::SetTime>("Time")
      .Property<&AnimationState::NormalizedTime, &AnimationState::SetNormalizedTime>("NormalizedTime");
  // Defaults belongs to the method just before it, so both Play and IsPlaying can be called
  // without a name.
  types.Class<Animation, Component>("Engine.Animation")
      .Field<&Animation::Clip>("Clip")
      .Field<&Animation::PlayAutomatically>("PlayAutomatically")
      .Property<&Animation::Clips, &Animation::SetClips>("Clips")
      .Property<&Animation::States>("States")
      .Method<&Animation::AddClip>("AddClip")
      .Method<&Animation::RemoveClip>("RemoveClip")
      .Method<&Animation::GetClip>("GetClip")
      .Method<&Animation::GetState>("GetState")
      .Method<&Animation::Play>("Play")
      .Defaults("")
      .Method<&Animation::IsPlaying>("IsPlaying")
      .Defaults("")
      .Method<&Animation::Stop>("Stop")
      .Method<&Animation::Sample>("Sample");
}

void RegisterControllers(TypeRegistry& types) {
  types.Enum<ParameterType>("Engine.ParameterType");
  types.Enum<ConditionMode>("Engine.ConditionMode");
  // Described without a constructor or methods, as the base that MakeBehaviour asks each candidate
  // type for. A subclass needs a constructor in its own description, because it is created from
  // its name.
  types.Class<StateBehaviour>("Engine.StateBehaviour");
  types.Class<AnimatorParameter>("Engine.AnimatorParameter")
      .Constructor<>()
      .Field<&AnimatorParameter::Name>("Name")
      .Field<&AnimatorParameter::Type>("Type")
      .Field<&AnimatorParameter::Default>("Default");
  types.Class<AnimatorCondition>("Engine.AnimatorCondition")
      .Constructor<>()
      .Field<&AnimatorCondition::Parameter>("Parameter")
      .Field<&AnimatorCondition::Mode>("Mode")
      .Field<&AnimatorCondition::Threshold>("Threshold");
  // ExitTime is optional, and leaving it out is not the same as 0: without it the transition needs
  // at least one condition.
  types.Class<AnimatorTransition>("Engine.AnimatorTransition")
      .Constructor<>()
      .Field<&AnimatorTransition::To>("To")
      .Field<&AnimatorTransition::When>("When")
      .Field<&AnimatorTransition::ExitTime>("ExitTime")
      .Field<&AnimatorTransition::Duration>("Duration");
  // Only the list of names is described. The instances in `behaviours` are made by the
  // controller's constructor, and a file cannot give them.
  types.Class<AnimatorState>("Engine.AnimatorState")
      .Constructor<>()
      .Field<&AnimatorState::Name>("Name")
      .Field<&AnimatorState::Clip>("Clip")
      .Field<&AnimatorState::Speed>("Speed")
      .Field<&AnimatorState::Transitions>("Transitions")
      .Field<&AnimatorState::Behaviours>("Behaviours");
  types.Class<AnimatorLayer>("Engine.AnimatorLayer")
      .Constructor<>()
      .Field<&AnimatorLayer::Name>("Name")
      .Field<&AnimatorLayer::States>("States")
      .Field<&AnimatorLayer::AnyState>("AnyState");
  // With AnimatorLayer as its base, the file's top level also takes the fields of a layer. It
  // needs no constructor here, since ImportController makes the instance itself.
  types.Class<ControllerFile, AnimatorLayer>("Engine.ControllerFile")
      .Field<&ControllerFile::Parameters>("Parameters")
      .Field<&ControllerFile::Layers>("Layers");
  // Both properties can only be read, which keeps a controller unchanged after loading, even
  // though several animators may share it.
  types.Class<AnimatorController, Asset>("Engine.AnimatorController")
      .With(Importer{{".controller.json"}, &ImportController})
      .Property<&AnimatorController::Parameters>("Parameters")
      .Property<&AnimatorController::AnimationClips>("AnimationClips");
}

void RegisterAnimator(TypeRegistry& types) {
  // LayerName is not described, but IsName still uses it to match "layer.state".
  types.Class<AnimatorStateInfo>("Engine.AnimatorStateInfo")
      .Field<&AnimatorStateInfo::Name>("Name")
      .Field<&AnimatorStateInfo::NormalizedTime>("NormalizedTime")
      .Field<&AnimatorStateInfo::Length>("Length")
      .Field<&AnimatorStateInfo::Loop>("Loop")
      .Method<&AnimatorStateInfo::IsName>("IsName");
  // The defaults repeat those in the class and must be changed along with them; they fill the last
  // parameters, so Play still needs a state and CrossFade a state and a duration. The nullptr
  // stands for no time given, which lets a current state go on. Controller has a setter because a
  // new one must also drop the layers and reset the parameters.
  types.Class<Animator, Component>("Engine.Animator")
      .Property<&Animator::Controller, &Animator::SetController>("Controller")
      .Field<&Animator::Speed>("Speed")
      .Method<&Animator::Play>("Play")
      .Defaults(Animator::kAnyLayer, nullptr)
      .Method<&Animator::CrossFade>("CrossFade")
      .Defaults(Animator::kAnyLayer)
      .Method<&Animator::HasState>("HasState")
      .Method<&Animator::GetCurrentAnimatorStateInfo>("GetCurrentAnimatorStateInfo")
      .Defaults(0)
      .Method<&Animator::IsInTransition>("IsInTransition")
      .Defaults(0)
      .Method<&Animator::SetFloat>("SetFloat")
      .Method<&Animator::SetInteger>("SetInteger")
      .Method<&Animator::SetBool>("SetBool")
      .Method<&Animator::SetTrigger>("SetTrigger")
      .Method<&Animator::ResetTrigger>("ResetTrigger")
      .Method<&Animator::GetFloat>("GetFloat")
      .Method<&Animator::GetInteger>("GetInteger")
      .Method<&Animator::GetBool>("GetBool")
      .Method<&Animator::Rebind>("Rebind")
      .Method<&Animator::Advance>("Advance");
}

void RegisterSkinning(TypeRegistry& types) {
  types.Class<BindPose>("Engine.BindPose")
      .Constructor<>()
      .Field<&BindPose::Position>("Position")
      .Field<&BindPose::EulerAngles>("EulerAngles");
  types.Class<BoneWeight>("Engine.BoneWeight")
      .Constructor<>()
      .Field<&BoneWeight::Bone>("Bone")
      .Field<&BoneWeight::Weight>("Weight");
  types.Class<BlendShape>("Engine.BlendShape")
      .Constructor<>()
      .Field<&BlendShape::Name>("Name")
      .Field<&BlendShape::Offsets>("Offsets");
  // Uses its own importer in place of ImportDescribed, so that a mesh from a file is checked
  // before anybody gets it.
  types.Class<SkinnedMesh, Mesh>("Engine.SkinnedMesh")
      .With(Importer{{".skin.json"}, &ImportSkinnedMesh})
      .Constructor<>()
      .Field<&SkinnedMesh::BindPoses>("BindPoses")
      .Field<&SkinnedMesh::BoneWeights>("BoneWeights")
      .Field<&SkinnedMesh::BlendShapes>("BlendShapes")
      .Property<&SkinnedMesh::BlendShapeCount>("BlendShapeCount");
  types.Class<SkinnedMeshRenderer, Renderer>("Engine.SkinnedMeshRenderer")
      .Field<&SkinnedMeshRenderer::SharedMesh>("SharedMesh")
      .Field<&SkinnedMeshRenderer::Bones>("Bones")
      .Field<&SkinnedMeshRenderer::BlendShapeWeights>("BlendShapeWeights")
      .Method<&SkinnedMeshRenderer::GetBlendShapeWeight>("GetBlendShapeWeight")
      .Method<&SkinnedMeshRenderer::SetBlendShapeWeight>("SetBlendShapeWeight");
}

}  // namespace

// The one function here that other code can call. A new group of types must be added to it, or its
// descriptions are never registered.
void RegisterClipTypes(TypeRegistry& types) {
  RegisterClips(types);
  RegisterControllers(types);
  RegisterAnimator(types);
  RegisterSkinning(types);
}

}  // namespace Engine
