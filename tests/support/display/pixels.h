// Looking at what is drawn. Positions are screen pixels from the lower left corner.
//
//   const Screenshot shot;
//   EXPECT_THAT(shot.At({10, 20}), IsColor(Color::Red()));
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include <gmock/gmock.h>

#include "platform/render/sprite.h"

namespace Testing {

// The screen as the scene stands when this is made.
class Screenshot {
 public:
  Screenshot();

  Engine::Color32 At(Engine::Vector2 position) const;
  int32_t Count(Engine::Color color, Engine::Rect area = {0, 0, 1e9f, 1e9f}) const;
  // The picture as one letter for each square of `cell` pixels, top row first, by the colour at its middle:
  // "." for black, one of "RGBYCMW" for the other pure colours, "?" for any other.
  std::vector<std::string> Letters(int32_t cell) const;
  // For a person to look at: writes screenshots/NAME.png in the build folder, and returns the path.
  std::string Save(std::string_view name) const;

 private:
  std::shared_ptr<Engine::Texture2D> picture_;
};

// Each channel may be off by `tolerance` of 255.
testing::Matcher<Engine::Color32> IsColor(Engine::Color color, int32_t tolerance = 2);

// An unfiltered picture with one pixel for each letter, as Screenshot::Letters writes them; a space is transparent.
std::shared_ptr<Engine::Texture2D> PictureOf(const std::vector<std::string>& rows);
// The same as a sprite of one unit a pixel.
std::shared_ptr<Engine::Sprite> SpriteOf(const std::vector<std::string>& rows, Engine::Vector4 border = {});

}  // namespace Testing
