#include "movies/jpeg.h"

#include <csetjmp>
#include <cstdio>

// It needs the declarations above.
#include <jpeglib.h>

namespace qor {
namespace {
constexpr int UsualQuality = 90;

struct Rows {
  J_COLOR_SPACE colors;
  int components;
  std::size_t size;
};

Rows RowsOf(PixelLayout layout, int width) {
  if (layout == PixelLayout::PaddedBGR) return {JCS_EXT_BGR, 3, PaddedRowSize(width)};
  if (layout == PixelLayout::RGBA) return {JCS_EXT_RGBA, 4, 4 * std::size_t(width)};
  return {JCS_EXT_RGB, 3, 3 * std::size_t(width)};
}

// The library would end the process at an error, and make up pixels after a warning. Both leave Try at once instead, so
// the work keeps nothing of its own that needs a destructor.
struct Errors : jpeg_error_mgr {
  Errors() {
    jpeg_std_error(this);
    error_exit = [](j_common_ptr state) { std::longjmp(static_cast<Errors*>(state->err)->way, 1); };
    emit_message = [](j_common_ptr state, int level) {
      if (level < 0) state->err->error_exit(state);
    };
  }

  template <class Work>
  bool Try(Work work) {
    if (setjmp(way)) return false;
    return work();
  }

  std::jmp_buf way;
};

struct Output : jpeg_destination_mgr {
  Output() {
    init_destination = [](j_compress_ptr state) { Of(state).Grow(); };
    empty_output_buffer = [](j_compress_ptr state) -> boolean {
      Of(state).Grow();
      return TRUE;
    };
    term_destination = [](j_compress_ptr state) {
      Of(state).bytes.resize(Of(state).bytes.size() - state->dest->free_in_buffer);
    };
  }

  static Output& Of(j_compress_ptr state) { return *static_cast<Output*>(state->dest); }

  void Grow() {
    std::size_t full = bytes.size();
    bytes.resize(2 * full + 4096);
    next_output_byte = &bytes[full];
    free_in_buffer = bytes.size() - full;
  }

  Bytes bytes;
};
}  // namespace

Bytes EncodeJpeg(const unsigned char* pixels, int width, int height, PixelLayout layout, int quality) {
  if (!pixels || !IsPictureSize(width, height)) return {};
  Rows rows = RowsOf(layout, width);
  Errors errors;
  Output output;
  jpeg_compress_struct state{};
  state.err = &errors;
  bool done = errors.Try([&] {
    jpeg_create_compress(&state);
    state.dest = &output;
    state.image_width = JDIMENSION(width);
    state.image_height = JDIMENSION(height);
    state.in_color_space = rows.colors;
    state.input_components = rows.components;
    jpeg_set_defaults(&state);
    jpeg_set_quality(&state, quality >= 1 && quality <= 100 ? quality : UsualQuality, TRUE);
    jpeg_start_compress(&state, TRUE);
    for (int y = height - 1; y >= 0; --y) {
      auto* row = const_cast<unsigned char*>(pixels) + rows.size * std::size_t(y);
      jpeg_write_scanlines(&state, &row, 1);
    }
    jpeg_finish_compress(&state);
    return true;
  });
  jpeg_destroy_compress(&state);
  return done ? std::move(output.bytes) : Bytes();
}

std::optional<Picture> DecodeJpeg(std::span<const unsigned char> bytes, PixelLayout layout) {
  Picture picture;
  Errors errors;
  jpeg_decompress_struct state{};
  state.err = &errors;
  bool done = errors.Try([&] {
    jpeg_create_decompress(&state);
    jpeg_mem_src(&state, bytes.data(), bytes.size());
    jpeg_read_header(&state, TRUE);
    picture.width = int(state.image_width);
    picture.height = int(state.image_height);
    // 64 pixels take at least a bit: a few bytes that claim a huge picture get no memory for it.
    if (!IsPictureSize(picture.width, picture.height) ||
        std::size_t(picture.width * picture.height) > 64 * 8 * bytes.size())
      return false;
    Rows rows = RowsOf(layout, picture.width);
    state.out_color_space = rows.colors;
    jpeg_start_decompress(&state);
    picture.pixels.resize(rows.size * std::size_t(picture.height));
    for (int y = picture.height - 1; y >= 0; --y) {
      unsigned char* row = &picture.pixels[rows.size * std::size_t(y)];
      jpeg_read_scanlines(&state, &row, 1);
    }
    jpeg_finish_decompress(&state);
    return true;
  });
  jpeg_destroy_decompress(&state);
  if (!done) return std::nullopt;
  return picture;
}
}  // namespace qor
