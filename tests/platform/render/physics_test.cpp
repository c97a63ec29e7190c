/*
 * Places colliders and bodies in a scene, then either queries them directly or steps frames and
 * looks at what happened. Recorder is the listener: it sits on an object as a component and keeps
 * the contacts reported to it for the test to read afterwards. Expected values follow from plain
 * geometry and mechanics, using colliders of the default size, one unit across.
 */
#include "platform/render/physics/physics_2d.h"
#include "platform/render/physics/rigidbody_2d.h"
#include "platform/render/render_types.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Recorder : public Component, public ContactListener2D {
 public:
  void OnCollisionEnter2D(const std::shared_ptr<Collision2D>& collision) override { collisions.push_back(*collision); }
  void OnTriggerEnter2D(Ref<Collider2D> other) override {
    triggers.push_back(other->Name());
    // The name is stored first, since this destroys the other object while its contact is still
    // being reported.
    if (consumes) DestroyImmediate(other->GetObject());
  }

  std::vector<Collision2D> collisions;
  std::vector<std::string> triggers;
  bool consumes = false;
};

class Physics : public Testing::SceneTest {
 protected:
  Physics() : SceneTest({RegisterRenderTypes}) {}

  template <class T>
  static Ref<T> Place(std::string name, Vector3 position) {
    const Ref<T> component = Make<T>(std::move(name));
    component->GetTransform().SetPosition(position);
    return component;
  }

  // Joins the names in the order found, so one string checks both the set and the order.
  static std::string NamesAt(Vector2 point, int32_t mask = Physics2D::kAllLayers) {
    std::string names;
    for (Ref<Collider2D> collider : Physics2D::OverlapPointAll(point, mask)) names += collider->Name();
    return names;
  }
};

TEST_F(Physics, PointsFindShapesAsTheyAreTransformedNearestFirst) {
  const auto box = Place<BoxCollider2D>("b", {0, 0, 1});
  box->Size = {4, 1};
  box->GetTransform().SetEulerAngles({0, 0, 45});
  const auto circle = Place<CircleCollider2D>("c", {});
  circle->Offset = {0.5f, 0.5f};
  // Scale applies to the offset and radius alike: the centre moves to (1, 1) and the radius
  // becomes 1.
  circle->GetTransform().SetLocalScale({2, 2, 1});
  circle->GetObject().SetLayer(3);
  const auto polygon = Place<PolygonCollider2D>("p", {10, 0, 0});
  polygon->SetPoints({{0, 0}, {0, 3}, {1, 3}, {1, 1}, {2, 1}, {2, 3}, {3, 3}, {3, 0}});
  // Mirrored, the U runs from x 10 down to 7. Point (8.5, 2) is (1.5, 2) in its own space, inside
  // the notch, and so misses.
  polygon->GetTransform().SetLocalScale({-1, 1, 1});

  // At (1, 1) the circle comes first because it is at z 0 and the box at z 1. Point (1.8, 1.8) is
  // 2.55 along the box's diagonal, past its half length of 2, and 1.13 from the circle's centre.
  const std::pair<Vector2, std::string> cases[] = {{{1, 1}, "cb"},     {{-1, -1}, "b"},    {{1.9f, 1}, "c"},
                                                   {{1.8f, 1.8f}, ""}, {{1, -1}, ""},      {{9.5f, 2}, "p"},
                                                   {{8.5f, 2}, ""},    {{8.5f, 0.5f}, "p"}};
  for (const auto& [point, names] : cases) EXPECT_EQ(NamesAt(point), names) << point.ToString();
  // Mask 1 admits layer 0 alone, which drops the circle on layer 3.
  EXPECT_EQ(NamesAt({1, 1}, 1), "b");
  // A box scaled to nothing and a disabled circle must both stop being found.
  box->GetTransform().SetLocalScale({});
  circle->SetEnabled(false);
  EXPECT_EQ(NamesAt({1, 1}), "");
}

TEST_F(Physics, RaysReportWhereTheyEnter) {
  Place<BoxCollider2D>("box", {5, 0, 0});
  Place<CircleCollider2D>("circle", {2, 0.3f, 0});
  Place<BoxCollider2D>("behind", {-2, 0, 0});
  // The direction's length of 3 must not scale the distances. The circle is entered at 2 -
  // sqrt(0.25 - 0.09) = 1.6, and the box at 5 - 0.5 = 4.5.
  const auto hits = Physics2D::RaycastAll({}, {3, 0});
  ASSERT_EQ(hits.size(), 2u);
  EXPECT_NEAR(hits[0].Distance, 1.6f, 1e-5f);
  EXPECT_EQ(hits[1].Point, (Vector2{4.5f, 0}));
  // The nearest hit is at 1.6, just beyond this limit.
  EXPECT_FALSE(Physics2D::Raycast({}, {1, 0}, 1.5f).Collider);
}

TEST_F(Physics, AFallingBodyEntersTheGroundOnceAndRestsOnIt) {
  const auto ground = Place<BoxCollider2D>("ground", {0, -0.5f, 0});
  ground->Size = {20, 1};
  const auto heard = ground->GetObject().AddComponent<Recorder>();
  // The ground's top is at 0 and the crate's underside at 5.405 - 0.5 = 4.905.
  const auto body = Place<BoxCollider2D>("crate", {3, 5.405f, 0})->GetObject().AddComponent<Rigidbody2D>();
  StepFrames(180);
  EXPECT_NEAR(body->Position().y, 0.5f, 0.011f);
  // The crate goes on touching the ground for many frames, yet entering is reported once.
  ASSERT_EQ(heard->collisions.size(), 1u);
  const Collision2D& collision = heard->collisions[0];
  EXPECT_EQ(collision.SceneObject->Name(), "crate");
  // The ground is listening, so the contact is told from its side: the other object is the crate,
  // and the normal points down.
  EXPECT_EQ(collision.Normal, Vector2::Down());
  EXPECT_NEAR(collision.Point.x, 3, 1e-3f);
  // A fall of 4.905 units takes one second.
  EXPECT_NEAR(collision.RelativeVelocity.y, -9.81f, 0.25f);

  // The distance is 4 / (2 * 0.4 * 9.81) = 0.51, added to the start at 3.
  body->Velocity = {2, 0};
  StepFrames(120);
  // Friction stops it after v² / (2 μ g).
  EXPECT_NEAR(body->Position().x, 3.51f, 0.03f);
}

TEST_F(Physics, ElasticBodiesOfEqualMassTradeTheirVelocities) {
  Physics2D::SetGravity({});
  const auto cue = Place<CircleCollider2D>("cue", {})->GetObject().AddComponent<Rigidbody2D>();
  const auto ball = Place<CircleCollider2D>("ball", {2, 0, 0})->GetObject().AddComponent<Rigidbody2D>();
  // Only one of the two gets the bouncy material, and that has to be enough for a full bounce.
  ball->SharedMaterial = std::make_shared<PhysicsMaterial2D>();
  ball->SharedMaterial->Bounciness = 1;
  // An impulse of 4 on a mass of 1 gives a speed of 4, which the ball must take over entirely.
  cue->AddForce({4, 0}, ForceMode2D::Impulse);
  StepFrames(30);
  EXPECT_NEAR(cue->Velocity.x, 0, 1e-4f);
  EXPECT_NEAR(ball->Velocity.x, 4, 1e-4f);
}

TEST_F(Physics, TriggersNeedABodyAndFireOnEachEntry) {
  const auto player = Make<Recorder>("player");
  // The shape is on a child, while the listener and later the body are on the parent, which must
  // hear of the child's contacts.
  Make<CircleCollider2D>("hand", player->GetTransform());
  Place<BoxCollider2D>("coin", {})->IsTrigger = true;
  StepFrames(3);
  EXPECT_THAT(player->triggers, IsEmpty());

  player->GetObject().AddComponent<Rigidbody2D>()->BodyType = RigidbodyType2D::Kinematic;
  // The overlap lasts through these frames but counts as a single entry.
  StepFrames(5);
  EXPECT_THAT(player->triggers, ElementsAre("coin"));
  // The boxes around the two still overlap here, but the shapes do not.
  player->GetTransform().SetPosition({0.9f, 0.9f, 0});
  // The coin's corner (0.5, 0.5) is 0.57 from the circle's centre, more than its radius of 0.5.
  // The overlap has to end here for the return to count as a new entry.
  StepFrames(3);
  player->consumes = true;
  player->GetTransform().SetPosition({});
  StepFrames(3);
  EXPECT_THAT(player->triggers, ElementsAre("coin", "coin"));
  EXPECT_THAT(player->collisions, IsEmpty());
}

}  // namespace
}  // namespace Engine
