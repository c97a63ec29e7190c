/*
 * Turns text into positioned pictures and pictures into coverage bitmaps, with HarfBuzz and
 * FreeType reading the same font bytes. Shape groups the glyphs HarfBuzz returns by character and
 * has PictureOf number each group: a lone glyph keeps its own number, a group of several gets one
 * from kFirstCluster up. Rasterise takes such a number back, so a cluster's picture means
 * something only to the face that shaped it. Shape's results are free of size; pixels come in only
 * with Rasterise.
 */
#include "platform/render/fonts/font_face.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <algorithm>

#include <hb.h>

#include "platform/base/errors.h"

namespace Engine {
namespace {

// Glyph numbers have 16 bits; the pictures from here on are clusters of several glyphs.
constexpr uint32_t kFirstCluster = 0x10000;
// In 16.16 fixed point: x gains 0x3600 / 0x10000, about 0.21, of y, which leans upright strokes
// some 12 degrees to the right.
constexpr FT_Matrix kSlant = {0x10000, 0x3600, 0, 0x10000};

// Shared by the faces, so that it outlives the last of them whatever the order of destruction at exit.
std::shared_ptr<FT_LibraryRec_> FreeType() {
  // If starting fails, the exception leaves the static unset and the next call tries again.
  static const std::shared_ptr<FT_LibraryRec_> shared = [] {
    FT_Library library = nullptr;
    if (FT_Init_FreeType(&library) != 0) throw InvalidOperationError("FreeType could not be started");
    return std::shared_ptr<FT_LibraryRec_>(library, FT_Done_FreeType);
  }();
  return shared;
}

template <class T, auto Destroy>
using Owned = std::unique_ptr<T, decltype([](T* handle) { Destroy(handle); })>;

// The result spans both boxes: left 0, width 5 and left 3, width 6 give left 0, width 9. An empty
// part is passed over, or its zero box would stretch the result to the pen.
GlyphBitmap Overlay(GlyphBitmap under, GlyphBitmap over) {
  if (under.coverage.empty()) return over;
  if (over.coverage.empty()) return under;
  GlyphBitmap both{std::min(under.left, over.left), std::min(under.bottom, over.bottom)};
  both.width = std::max(under.left + under.width, over.left + over.width) - both.left;
  both.height = std::max(under.bottom + under.height, over.bottom + over.height) - both.bottom;
  both.coverage.resize(static_cast<size_t>(both.width) * both.height);
  for (const GlyphBitmap* part : {&under, &over}) {
    for (int32_t y = 0; y < part->height; ++y) {
      uint8_t* row = &both.coverage[(y + part->bottom - both.bottom) * both.width + part->left - both.left];
      // The maximum, not the sum, so overlapping parts cannot overflow a byte.
      for (int32_t x = 0; x < part->width; ++x) row[x] = std::max(row[x], part->coverage[y * part->width + x]);
    }
  }
  return both;
}

GlyphBitmap RenderGlyph(FT_Face face, uint32_t glyph, FT_Vector shift, RasterStyle style) {
  // Without embedded bitmaps there is always an outline for the steps below. Hinting happens in
  // this call, so the shift that follows is not rounded away.
  if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
  FT_GlyphSlot slot = face->glyph;
  // In 1/64 pixel: size 28 gives 64, one whole pixel, and size 14 gives half of one.
  if (style.embolden) FT_Outline_Embolden(&slot->outline, style.pixel_size * 64 / 28);
  FT_Outline_Translate(&slot->outline, shift.x, shift.y);
  // Slanting comes after the shift, so a mark placed above its letter also moves right with the
  // lean.
  if (style.slant) FT_Outline_Transform(&slot->outline, &kSlant);
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || slot->bitmap.width == 0) return {};

  const auto width = static_cast<int32_t>(slot->bitmap.width);
  const auto height = static_cast<int32_t>(slot->bitmap.rows);
  // `bitmap_top` is the height of the top edge over the baseline: top 10 with 12 rows gives bottom
  // -2.
  GlyphBitmap bitmap{slot->bitmap_left, slot->bitmap_top - height, width, height};
  // FreeType's rows run from the top, so they are copied last to first; `pitch` may exceed the
  // width, and the padding is left out.
  for (int32_t y = height - 1; y >= 0; --y) {
    const uint8_t* row = slot->bitmap.buffer + y * slot->bitmap.pitch;
    bitmap.coverage.insert(bitmap.coverage.end(), row, row + width);
  }
  return bitmap;
}

}  // namespace

struct FontFace::Handles {
  // Takes over the blob, whose bytes FreeType reads too.
  Handles(hb_blob_t* file, const std::string& file_name) : blob(file) {
    unsigned size = 0;
    const char* data = hb_blob_get_data(file, &size);
    FT_Face opened = nullptr;
    // Index 0 takes the first font of a collection, here and for HarfBuzz below, so that glyph
    // numbers agree. Failure shows as a null `opened`.
    FT_New_Memory_Face(library.get(), reinterpret_cast<const FT_Byte*>(data), static_cast<FT_Long>(size), 0, &opened);
    outlines.reset(opened);
    if (!opened || !FT_IS_SCALABLE(opened) || opened->units_per_EM == 0) {
      throw FormatError(file_name + " is not a TrueType or OpenType font");
    }
    const Owned<hb_face_t, hb_face_destroy> tables(hb_face_create(file, 0));
    // The font holds its own reference to the face, so `tables` may go. With no scale set,
    // HarfBuzz measures in font units, as Ems expects.
    shaper.reset(hb_font_create(tables.get()));
  }

  float Ems(int32_t units) const { return static_cast<float>(units) / outlines->units_per_EM; }

  // Members are destroyed in reverse order, so the FreeType face closes before the blob it reads
  // and the library it belongs to.
  std::shared_ptr<FT_LibraryRec_> library = FreeType();
  Owned<hb_blob_t, hb_blob_destroy> blob;
  Owned<FT_FaceRec_, FT_Done_Face> outlines;
  Owned<hb_font_t, hb_font_destroy> shaper;
  Owned<hb_buffer_t, hb_buffer_destroy> buffer{hb_buffer_create()};
};

FontFace::FontFace(std::unique_ptr<Handles> handles) : handles_(std::move(handles)) {
  static uint32_t last_id = 0;
  id_ = ++last_id;
}

FontFace::~FontFace() = default;

std::unique_ptr<FontFace> FontFace::FromBytes(std::string_view bytes) {
  // Copies the bytes, so the caller's need not outlive this call.
  hb_blob_t* blob = hb_blob_create(bytes.data(), bytes.size(), HB_MEMORY_MODE_DUPLICATE, nullptr, nullptr);
  return std::unique_ptr<FontFace>(new FontFace(std::make_unique<Handles>(blob, "the file")));
}

// A file that cannot be read yields an empty blob, and so ends in the same FormatError as a
// malformed one.
std::unique_ptr<FontFace> FontFace::FromFile(const std::string& path) {
  // Mapped, not read: a CJK font is megabytes, of which a screen needs a few pages.
  hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
  return std::unique_ptr<FontFace>(new FontFace(std::make_unique<Handles>(blob, path)));
}

bool FontFace::HasCharacter(char32_t code) const {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(handles_->shaper.get(), code, &glyph);
}

float FontFace::Ascent() const { return handles_->Ems(handles_->outlines->ascender); }

// FreeType gives the descender as negative below the baseline.
float FontFace::Descent() const { return -handles_->Ems(handles_->outlines->descender); }

// Writes `out` only where a cluster begins. The caller must pass fresh entries, as a character
// swallowed by a ligature keeps what its entry held.
void FontFace::Shape(std::u32string_view text, size_t start, bool right_to_left, std::span<ShapedCharacter> out) {
  // Optional ligatures would give "fi" one quad and one caret stop.
  static constexpr hb_feature_t kFeatures[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                               {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END}};
  hb_buffer_t* buffer = handles_->buffer.get();
  hb_buffer_clear_contents(buffer);
  // Keeps a base letter and its marks apart where the font allows, so each character gets its own
  // entry.
  hb_buffer_set_cluster_level(buffer, HB_BUFFER_CLUSTER_LEVEL_MONOTONE_CHARACTERS);
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), static_cast<int>(text.size()), start,
                      static_cast<int>(out.size()));
  hb_buffer_set_direction(buffer, right_to_left ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  // Fills in only what is unset, script and language; the direction given above stands.
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(handles_->shaper.get(), buffer, kFeatures, std::size(kFeatures));

  unsigned count = 0;
  const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
  Cluster cluster;
  for (unsigned first = 0, next = 0; first < count; first = next) {
    const hb_glyph_position_t& origin = places[first];
    int32_t pen = 0;
    cluster.clear();
    // Cluster numbers only rise, or only fall from right to left, so glyphs of one character are
    // neighbours.
    for (; next < count && glyphs[next].cluster == glyphs[first].cluster; ++next) {
      // Relative to the first glyph, which thus sits at (0, 0), so equal groups share one picture
      // wherever they stand. After a base with advance 600, a mark with offset (-250, 100) lands
      // at (350, 100).
      cluster.push_back({glyphs[next].codepoint, pen + places[next].x_offset - origin.x_offset,
                         places[next].y_offset - origin.y_offset});
      pen += places[next].x_advance;
    }
    // Cluster numbers index the whole text, hence the subtraction.
    out[glyphs[first].cluster - start] = {PictureOf(cluster), handles_->Ems(pen), handles_->Ems(origin.x_offset),
                                          handles_->Ems(origin.y_offset)};
  }
}

uint32_t FontFace::PictureOf(const Cluster& cluster) {
  if (cluster.size() == 1) return cluster[0].glyph;
  // The first cluster gets 65536, the next 65537. clusters_ only grows, and only together with the
  // map, so a number less kFirstCluster remains its index.
  const auto [entry, added] = cluster_pictures_.try_emplace(cluster, kFirstCluster + clusters_.size());
  if (added) clusters_.push_back(cluster);
  return entry->second;
}

GlyphBitmap FontFace::Rasterise(uint32_t picture, RasterStyle style) {
  FT_Face face = handles_->outlines.get();
  // Set on every call, because one face serves all sizes.
  if (FT_Set_Pixel_Sizes(face, 0, style.pixel_size) != 0) return {};
  // In 1/64 pixel: phase 1 of 4 is 16, a quarter of a pixel.
  const FT_Pos phase = style.phase * 64 / RasterStyle::kPhases;
  if (picture < kFirstCluster) return RenderGlyph(face, picture, {phase, 0}, style);

  GlyphBitmap whole;
  // Serves both axes, since width 0 above means the same as the height. With 2048 units per em at
  // size 16, an x of 1024 becomes 512, or 8 pixels.
  const FT_Fixed scale = face->size->metrics.x_scale;
  // at() throws for a number PictureOf never gave out, kNoPicture included.
  for (const PlacedGlyph& part : clusters_.at(picture - kFirstCluster)) {
    const FT_Vector shift = {phase + FT_MulFix(part.x, scale), FT_MulFix(part.y, scale)};
    whole = Overlay(std::move(whole), RenderGlyph(face, part.glyph, shift, style));
  }
  return whole;
}

}  // namespace Engine
