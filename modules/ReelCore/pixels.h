#pragma once
// Converters between layouts of pixels, named by the order of their bytes. BGR rows are filled up with zeros to a
// multiple of four bytes. Rows keep their order, and a width or height of 0 or less converts nothing.

// Into a new buffer, which the caller frees with delete[]; null when there is no memory for it.
unsigned char* RGBA2BGR(const unsigned char* pixels, int width, int height);   // as large as the given one
unsigned char* BGR2RGBA(const unsigned char* pixels, int width, int height);   // alpha 0
unsigned char* BGR2RGB(const unsigned char* pixels, int width, int height);    // rows not filled up
unsigned char* RGBA2ABGR(const unsigned char* pixels, int width, int height);  // alpha 255

// Into another buffer of the caller, with room for the padded rows.
unsigned char* RGBA2BGRbis(const unsigned char* pixels, int width, int height, unsigned char* rows);

// In the given buffer, which they answer.
unsigned char* RGBA2ABGRbis(unsigned char* pixels, int width, int height);  // alpha 0
unsigned char* ABGR2RGBA(unsigned char* pixels, int width, int height);
unsigned char* ABGR2RGB(unsigned char* pixels, int width, int height);  // rows filled up like those of BGR
