/*
 * Feeds the table reader cut, flipped, foreign and hostile bytes and expects a FormatError or a
 * usable record, nothing in between. Reread is the common path: it reads into a fresh object,
 * writes that object out again and gives the new bytes, so two readings can be compared as
 * strings. The inputs come mostly from flatc samples that are then damaged, and one test builds
 * its buffer by hand to share a string.
 */
#include <random>

#include <gmock/gmock.h>

#include "formats/level/level.h"
#include "formats/messages/mail_accessors.h"
#include "formats/messages/team.h"
#include "formats/save/user_data.h"
#include "platform/base/errors.h"
#include "tests/formats/flatc.h"

namespace gen::fbs {
namespace {

namespace Flatc = Testing::Flatc;
using Engine::FormatError;
using Formats::Deserialize;
using Formats::Serialize;

std::string FullBuffer(const Formats::TableLayout& layout) {
  return Flatc::ToBinary(layout.name, Flatc::FullSample(layout.name, 1));
}

// What the bytes hold, written anew; none if they are refused. They are read from a block of exactly their size, so
// that the sanitizer sees any read beyond them.
std::optional<std::string> Reread(const Formats::TableLayout& layout, std::string_view bytes) {
  const std::vector<char> exact(bytes.begin(), bytes.end());
  const auto object = layout.create();
  try {
    DeserializeInto(layout, {exact.data(), exact.size()}, object.get());
  } catch (const FormatError&) {
    // Refusal means FormatError alone; another exception leaves this function and fails the test
    // that called it.
    return std::nullopt;
  }
  return Serialize(layout, object.get());
}

const Formats::TableLayout* const kLargeTables[] = {&UserDataT::kLayout, &LevelMetaStructureT::kLayout,
                                                    &TeamRespT::kLayout};

TEST(Verify, EveryTruncationIsRefusedUnlessOnlyPaddingIsLost) {
  for (const auto* layout : kLargeTables) {
    const std::string bytes = FullBuffer(*layout);
    const auto whole = Reread(*layout, bytes);
    // Without a readable whole, refusing each cut would satisfy the loop below and prove nothing.
    ASSERT_TRUE(whole);
    for (size_t size = 0; size < bytes.size(); ++size) {
      const auto read = Reread(*layout, std::string_view(bytes).substr(0, size));
      ASSERT_TRUE(!read || read == whole) << layout->name << " cut to " << size;
    }
  }
}

TEST(Verify, WildBytesAreRefusedOrGiveARecordThatCanBeWrittenAndRead) {
  // The fixed seed makes a failing round come back on the next run.
  std::mt19937 random(1);
  for (const auto* layout : kLargeTables) {
    const std::string whole = FullBuffer(*layout);
    int refused = 0;
    for (int round = 0; round < 300; ++round) {
      std::string bytes = whole;
      // Flips one bit at each of two random places. The % binds tighter than the shift, so the
      // mask is one of the eight single bits. Both flips may hit the same bit and cancel out,
      // which the checks below allow.
      for (int i = 0; i < 2; ++i) bytes[random() % bytes.size()] ^= static_cast<char>(1 << random() % 8);
      const auto read = Reread(*layout, bytes);
      // A record that was accepted must reach a fixed form: writing it, reading that and writing
      // again gives the same bytes.
      if (read) ASSERT_EQ(Reread(*layout, *read), read) << layout->name << " in round " << round;
      refused += !read;
    }
    EXPECT_GT(refused, 0);
  }
}

TEST(Verify, WhatIsNoPlainBufferIsRefused) {
  // Its last four bytes are the length of an empty vector, which is where a size prefix points.
  const std::string level = Flatc::ToBinary("LevelMetaStructure", R"({"level": 7, "items": []})"_json);
  // The length goes into the lowest of four little-endian bytes, which holds as long as the buffer
  // is shorter than 256 bytes. Were it 40 long, the prefix read as an offset would lead to byte 40
  // of 44, where the last four begin.
  const std::string size_prefix{static_cast<char>(level.size()), 0, 0, 0};
  for (const std::string& bytes : {std::string(), std::string(64, '\0'), std::string(64, '\xFF'),
                                   std::string("<html>502 Bad Gateway</html>"), size_prefix + level}) {
    EXPECT_THROW(LevelMetaStructureT::DeserializeFromBinary(bytes), FormatError) << testing::PrintToString(bytes);
  }
}

TEST(Verify, TrailingBytesAndTheStartAddressDoNotMatter) {
  const std::string bytes = FullBuffer(UserDataT::kLayout);
  const std::string expected = Serialize(*Deserialize<UserDataT>(bytes));
  // Eight shifts in a row put the buffer at each remainder modulo 8 once, so no alignment can be
  // taken for granted.
  for (size_t shift = 0; shift < 8; ++shift) {
    const std::string padded = std::string(shift, '?') + bytes + "and more";
    EXPECT_EQ(Serialize(*Deserialize<UserDataT>(std::string_view(padded).substr(shift))), expected);
  }
}

TEST(Verify, DamageIsNamedAndLeavesTheObjectAsItWas) {
  std::string bytes = Flatc::ToBinary("UserData", R"({"level": 2, "dance": {"guide": "marker"}})"_json);
  // A string's length is stored in the four bytes before its text, lowest byte first. For "marker"
  // that is 6, and a 1 in the third byte makes it 65536 + 6 = 65542, far past the end of the
  // buffer.
  bytes[bytes.find("marker") - 2] = 1;  // Within the string's length.
  UserDataT save;
  save.Level = 1;
  EXPECT_THAT([&] { Formats::DeserializeInto(bytes, save); },
              testing::ThrowsMessage<FormatError>(testing::HasSubstr("damaged at Dance.Guide")));
  // The buffer holds level 2, so a reader that filled the object as it went could have left 2
  // here.
  EXPECT_EQ(save.Level, 1);
}

TEST(Verify, SharedStringsAreReadButCannotExpandToGigabytes) {
  const auto sharing = [](size_t times) {
    Formats::Builder builder;
    // The text is stored once and its offset repeated. Fifty ids stand for 5 million characters
    // and are accepted; five hundred stand for 50 million in a buffer scarcely larger, and are
    // refused.
    const std::vector ids(times, builder.CreateString(std::string(100'000, 'x')));
    builder.Finish(MailReq::CreateMailReq(builder, MailReq::CreateIdsVector(builder, ids)));
    return Formats::FinishedBytes(builder);
  };
  EXPECT_EQ(Deserialize<MailReqT>(sharing(50))->Ids->size(), 50);
  EXPECT_THROW(Deserialize<MailReqT>(sharing(500)), FormatError);
}

}  // namespace
}  // namespace gen::fbs
