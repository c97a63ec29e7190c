/*
 * Registers the timeline's nodes, systems and scopes under their script names, after pulling in
 * the motion types.
 */
#include "animation/timeline/timeline_types.h"

#include "animation/timeline/tl_system.h"
#include "platform/motion/motion_types.h"
#include "platform/reflect/describe.h"

namespace Timeline {

void RegisterTimelineTypes(Engine::TypeRegistry& types) {
  types.Include(Engine::RegisterMotionTypes);
  // No constructor or factory is registered for TlNode, so this entry only lets scripts drive and
  // query a node they already hold.
  types.Class<TlNode>("Timeline.TlNode")
      .Property<&TlNode::IsOver>("IsOver")
      .Property<&TlNode::IsSkip>("IsSkip")
      .Method<&TlNode::Step>("Step")
      .Method<&TlNode::Skip>("Skip")
      .Method<&TlNode::Stop>("Stop");
  types.Class<TlSystem>("Timeline.TlSystem")
      .Factory<&TlSystem::Create>()
      .StaticProperty<&TlSystem::DefaultSystem>("DefaultSystem")
      .Method<&TlSystem::IsEmpty>("IsEmpty")
      .Method<&TlSystem::Add>("Add")
      .Method<&TlSystem::Del>("Del")
      .Method<&TlSystem::Clear>("Clear")
      .Method<&TlSystem::Update>("Update");
  // The system argument defaults to null, so a script may create a scope without naming one.
  types.Class<TlScope>("Timeline.TlScope")
      .Constructor<std::shared_ptr<TlSystem>>()
      .Defaults(nullptr)
      .Method<&TlScope::IsEmpty>("IsEmpty")
      .Method<&TlScope::RunTimeline>("RunTimeline")
      .Method<&TlScope::Register>("Register")
      .Method<&TlScope::Unregister>("Unregister")
      .Method<&TlScope::Dispose>("Dispose");
}

}  // namespace Timeline
