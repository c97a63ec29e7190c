/*
 * Gathers what one push of a level sends: the bytes of its file, the values derived from them, and
 * two JPEG pictures. The Load methods fill the object and the accessors then hand out what is
 * stored, so loading has to come first. The level is parsed from the same bytes that are kept for
 * sending. Pictures are encoded once and kept in memory, and the copies on disk are only a
 * by-product.
 */
#include "editor/remote/server/level_upload_object.h"

#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_repository.h"
#include "editor/model/tables/tables.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/render/texture.h"

namespace Match3Editor {

using namespace Engine;

namespace {

std::vector<int32_t> ElementIdsOf(const LevelMeta& level) {
  // Gathers the distinct cell values over all named layers and pages first, so that each value is
  // looked up once however many cells hold it.
  OrderedSet<int32_t> values;
  for (const std::string& layer : Tables::LayerNameList()) {
    for (const auto& page : level.pages) {
      const Grid<int32_t>* grid = page->layerData.TryGet(layer);
      if (grid) grid->ForEachFilled([&](int32_t, int32_t, int32_t value) { values.Add(value); });
    }
  }
  std::vector<int32_t> ids;
  for (const int32_t value : values) {
    // Zero and negative values are skipped. A cell value is not the id itself: it leads to a
    // position in Items(), whose record holds the id.
    if (value > 0) ids.push_back(Deref(At(level.Items(), level.ItemPosition(value)), "an element's record").id);
  }
  return ids;
}

std::vector<int32_t> BornPointsOf(const LevelMeta& level) {
  OrderedSet<int32_t> values;
  for (const auto& page : level.pages) {
    for (const IntArray& point : page->otherData.GetOr("spawnPoint")) {
      // Only the third number of a point counts, and only above zero: 5, 0, 5 and 2 give 5 and 2,
      // once each.
      if (At(point, 2) > 0) values.Add(point[2]);
    }
  }
  return {values.begin(), values.end()};
}

void KeepCopy(std::string_view path, std::string_view jpg) {
  try {
    if (!path.empty()) Files::Write(path, jpg, {.durable = false});
  } catch (const IoError& error) {
    Log::Warning(error.Message());
  }
}

}  // namespace

void ETServer::LevelUploadObject::LoadLevelMeta() {
  // A missing file becomes empty bytes, so it ends in the same error as a file without a level.
  data_ = LevelRepository::ReadBinary(level_id_).value_or("");
  const LevelPtr level = data_.empty() ? nullptr : FlatBuffersHelp::Deserialize(data_);
  if (!level) throw FormatError("Its file is missing or holds no level.");
  steps_ = level->config->move;
  element_ids_ = ElementIdsOf(*level);
  born_points_ = BornPointsOf(*level);
}

void ETServer::LevelUploadObject::LoadEditPreview(std::string_view save_to) {
  if (edit_jpg_.empty()) edit_jpg_ = Deref(captures_.edit_view(), "the grid's picture").EncodeToJPG(kJpegQuality);
  KeepCopy(save_to, edit_jpg_);
}

void ETServer::LevelUploadObject::LoadGamePreview(std::string_view save_to) {
  if (game_jpg_.empty()) {
    game_jpg_ = Deref(captures_.game_view_at_once(level_id_), "the game's picture").EncodeToJPG(kJpegQuality);
  }
  KeepCopy(save_to, game_jpg_);
}

// `save_to` is a string here and not a view, since it is used after the wait. The coroutine also
// uses the object's members then, so the caller must keep the object alive until the task ends.
Task<> ETServer::LevelUploadObject::LoadGamePreviewAsync(std::string save_to) {
  if (game_jpg_.empty()) {
    const Picture picture = co_await captures_.game_view(level_id_);
    game_jpg_ = Deref(picture, "the game's picture").EncodeToJPG(kJpegQuality);
  }
  KeepCopy(save_to, game_jpg_);
}

std::string ETServer::LevelUploadObject::EditPreviewB64() const { return Text::ToBase64(edit_jpg_); }

std::string ETServer::LevelUploadObject::GamePreviewB64() const { return Text::ToBase64(game_jpg_); }

}  // namespace Match3Editor
