/*
 * Pins down the conventions of the rotation, matrix, colour, random and date types with values
 * that can be worked out by hand. Rotations and matrices are judged by where they send a point,
 * through a matcher that forgives float rounding. The clock is read through its static functions
 * while a local ManualClock supplies the time, so the results do not depend on the machine.
 */
#include "platform/base/maths.h"

#include <gmock/gmock.h>

#include "platform/base/clock.h"
#include "platform/base/random.h"

namespace Engine {
namespace {

MATCHER_P3(IsNear, x, y, z, "") {
  *result_listener << arg.ToString("F5");
  return Vector3::Distance(arg, {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}) < 1e-3f;
}

TEST(Quaternion, TurnsLeftHandedAboutZThenXThenY) {
  EXPECT_THAT(Quaternion::Euler(0, 90, 0) * Vector3::Forward(), IsNear(1, 0, 0));
  EXPECT_THAT(Quaternion::Euler(90, 0, 0) * Vector3::Forward(), IsNear(0, -1, 0));
  // Shows the order: z takes right to up, then x takes up to forward. With x first, right would
  // stay put and z would end it at (0, 1, 0).
  EXPECT_THAT(Quaternion::Euler(90, 0, 90) * Vector3::Right(), IsNear(0, 0, 1));
  EXPECT_THAT(Quaternion::Euler(90, 90, 0) * Vector3::Up(), IsNear(1, 0, 0));
}

TEST(Quaternion, GivesBackItsAngles) {
  EXPECT_THAT(Quaternion::Euler(10, 200, -30).EulerAngles(), IsNear(10, 200, 330));
  EXPECT_THAT(Quaternion::Euler(0, 0, 360).EulerAngles(), IsNear(0, 0, 0));
  // At x = 90 the y and z turns share one axis, so only their difference survives: 50 - 20 = 30,
  // reported as y with z at 0.
  EXPECT_THAT(Quaternion::Euler(90, 50, 20).EulerAngles(), IsNear(90, 30, 0));
  // The short way from 350 to 30 is 40 degrees, so halfway is 370, which reads as 10.
  EXPECT_THAT(Quaternion::Slerp(Quaternion::Euler(0, 0, 350), Quaternion::Euler(0, 0, 30), 0.5f).EulerAngles(),
              IsNear(0, 0, 10));
}

TEST(Quaternion, AimsEvenAlongAwkwardDirections) {
  EXPECT_THAT(Quaternion::LookRotation({2, 0, 0}).EulerAngles(), IsNear(0, 90, 0));
  EXPECT_THAT(Quaternion::LookRotation(Vector3::Up()) * Vector3::Forward(), IsNear(0, 1, 0));
  EXPECT_THAT(Quaternion::FromToRotation(Vector3::Up(), Vector3::Down()) * Vector3::Up(), IsNear(0, -1, 0));
  EXPECT_EQ(Quaternion::LookRotation({}), Quaternion());
}

TEST(Matrix4, ComposesInvertsAndProjects) {
  const Matrix4 local = Matrix4::Trs({10, 0, 0}, Quaternion::Euler(0, 0, 90), {2, 3, 1});
  // Scale gives (2, 3, 0), the quarter turn (-3, 2, 0), the move (7, 2, 0).
  EXPECT_THAT(local.MultiplyPoint({1, 1, 0}), IsNear(7, 2, 0));
  EXPECT_THAT((Matrix4::Scale({2, 2, 2}) * local).MultiplyPoint({1, 1, 0}), IsNear(14, 4, 0));
  EXPECT_THAT(local.Inverse().MultiplyPoint({7, 2, 0}), IsNear(1, 1, 0));
  EXPECT_THAT(Matrix4::Scale({0, 1, 1}).Inverse().MultiplyPoint({1, 1, 1}), IsNear(0, 0, 0));
  const Matrix4 flat = Matrix4::Trs({10, 0, 5}, {}, {2, 4, 0});
  // A z scale of 0 must not spoil the other axes: (14 - 10) / 2 = 2 and 4 / 4 = 1.
  EXPECT_THAT(flat.Inverse().MultiplyPoint({14, 4, 5}), IsNear(2, 1, 0));
  EXPECT_THAT(Matrix4::Ortho(0, 4, 0, 2, 1, 9).MultiplyPoint({4, 0, 9}), IsNear(1, -1, 1));
}

TEST(Color, ReadsHtml) {
  EXPECT_EQ(Color::TryParseHtml("#f80")->ToHex(), "FF8800FF");
  EXPECT_EQ(Color::TryParseHtml("#01020304")->ToHex(), "01020304");
  EXPECT_EQ(Color::TryParseHtml("Red"), Color::FromHsv(0, 1, 1));
  for (const char* bad : {"", "#", "#12345", "#ggg", "ff0000"}) EXPECT_FALSE(Color::TryParseHtml(bad)) << bad;
}

TEST(Color, RoundsToBytesWithHalvesToEven) {
  // The products with 255 are 76.5, 178.5 and 127.5, which go to the even neighbour; the alpha of
  // 2 is clamped.
  EXPECT_EQ(Color32::From({0.3f, 0.7f, 0.5f, 2}), (Color32{76, 178, 128, 255}));
  for (int32_t byte = 0; byte < 256; ++byte) {
    EXPECT_EQ(Color32::From(Color32{static_cast<uint8_t>(byte)}.ToColor()).r, byte);
  }
}

TEST(Random, RepeatsForASeedAndStaysInRange) {
  Random random(0);
  EXPECT_EQ(random.NextBits(), 0xE220A8397B1DCDAF);
  std::set<int32_t> seen;
  // The first bound can be drawn and the second cannot, even when they are reversed: (12, 10)
  // gives 12 or 11. Equal bounds give that bound.
  for (int i = 0; i < 200; ++i) seen.insert({random.Range(-1, 2), random.Range(12, 10), random.Range(5, 5)});
  EXPECT_THAT(seen, testing::ElementsAre(-1, 0, 1, 5, 11, 12));
  EXPECT_LT(random.Range(INT32_MIN, INT32_MAX), INT32_MAX);
}

TEST(Clock, FollowsAManualClockInItsZone) {
  ManualClock clock;
  clock.SetUnixMilliseconds(1'709'164'799'000);
  clock.SetUtcOffsetSeconds(-12600);
  clock.Advance(1.25);
  EXPECT_EQ(Clock::RealSeconds(), 1.25);
  // The 1.25 seconds carry the clock over midnight into the leap day, while the zone three and a
  // half hours behind is still on the 28th.
  EXPECT_EQ(Clock::UtcNow().ToString("yyyy-MM-ddTHH:mm:ss.fff'Z'"), "2024-02-29T00:00:00.250Z");
  EXPECT_EQ(Clock::Now().ToString("yy/M/d h:mm tt zzz"), "24/2/28 8:30 PM -03:30");
}

TEST(DateTime, ParsesAndKeepsToItsRange) {
  EXPECT_EQ(DateTime::TryParse("2026-05-01T08:00:00.5+08:00")->UnixMilliseconds(), 1'777'593'600'500);
  EXPECT_FALSE(DateTime::TryParse("2023-02-29"));
  // Must round down, not towards zero, or the last millisecond before 1970 would show as 00:00:00.
  EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).ToString(), "1969-12-31 23:59:59");
  EXPECT_THROW(DateTime::FromUnixSeconds(INT64_MAX), OutOfRangeError);
}

}  // namespace
}  // namespace Engine
