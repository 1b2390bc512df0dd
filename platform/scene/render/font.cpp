#include "scene/render/font.h"

#include <ft2build.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <string>
#include FT_FREETYPE_H

#include "system/places.h"

namespace qor {
// DejaVu Sans Mono, at the size at which its letters are as wide as a cell. Null without its file: a picture is worth
// seeing without its texts too.
static FT_Face OpenFont() {
  constexpr int size = 15;
  const std::string file = ResourceFolder() + "/DejaVuSansMono.ttf";
  FT_Library library;
  FT_Face font;
  if (FT_Init_FreeType(&library) || FT_New_Face(library, file.c_str(), 0, &font)) {
    std::fprintf(stderr, "error: viewers show no texts, as their font is missing: %s\n", file.c_str());
    return nullptr;
  }
  FT_Set_Pixel_Sizes(font, 0, size);
  return font;
}

static Letter Draw(char16_t letter) {
  static const FT_Face font = OpenFont();
  if (!font || FT_Load_Char(font, letter, FT_LOAD_RENDER)) return {};
  const FT_GlyphSlot glyph = font->glyph;
  const FT_Bitmap& picture = glyph->bitmap;
  Letter drawn{glyph->bitmap_left, glyph->bitmap_top, int(picture.width), {}};
  for (unsigned row = 0; row < picture.rows; ++row)
    for (unsigned column = 0; column < picture.width; ++column) {
      int covered = picture.buffer[int(row) * picture.pitch + int(column)];
      // A stroke fills three quarters of its pixels, and would look pale beside lines.
      drawn.covered.push_back(static_cast<unsigned char>(std::min(covered * 4 / 3, 255)));
    }
  return drawn;
}

const Letter& FindLetter(char16_t letter) {
  static auto* letters = new std::map<char16_t, Letter>;
  auto [entry, isNew] = letters->try_emplace(letter);
  if (isNew) entry->second = Draw(letter);
  return entry->second;
}
}  // namespace qor
