#pragma once
// An image of pixels with three or four bytes each: red, green, blue, opacity. Rows run from the bottom up, without
// padding.
#include <memory>
#include <string>
#include <vector>

class QORPixelImage {
 public:
  enum Format { RGB = 3, RGBA = 4 };  // bytes of a pixel

  QORPixelImage(int width, int height, Format format = RGBA);  // all bytes 0
  // Over the caller's bytes, which it neither copies nor frees.
  QORPixelImage(int width, int height, Format format, unsigned char* foreign);
  QORPixelImage(const QORPixelImage&);  // with bytes of its own
  QORPixelImage& operator=(const QORPixelImage&) = delete;

  // BMP, PNG or JPEG. Null when the file is no image that can be read.
  static QORPixelImage* CreateFromFile(const char* path, int readOnly = 1);
  int WriteToFile(const char* path) const;  // ".bmp" or ".png"; 1 when done

  QORPixelImage* Duplicate() const { return new QORPixelImage(*this); }

  void ChangeFormat(Format);  // from then on over bytes of its own; new pixels are opaque
  QORPixelImage* Zoom(int width, int height) const;
  QORPixelImage* Extract(int x, int y, int width, int height) const;  // what lies outside stays empty

  int GetWidth() const { return width; }

  int GetHeight() const { return height; }

  void GetSize(int& w, int& h) const {
    w = width;
    h = height;
  }

  Format GetFormat() const { return format; }

  int GetBytesPerPixel() const { return format; }

  unsigned char* GetPixels() { return bytes; }

  const unsigned char* GetPixels() const { return bytes; }

  unsigned char* GetPixel(int x, int y) { return bytes + (std::size_t(y) * width + x) * format; }

  const unsigned char* GetPixel(int x, int y) const { return bytes + (std::size_t(y) * width + x) * format; }

  // Of one pixel in the model units of the plane it is shown in.
  void SetPixelSize(float x, float y) {
    pixelWidth = x;
    pixelHeight = y;
  }

  float GetPixelWidth() const { return pixelWidth; }

  float GetPixelHeight() const { return pixelHeight; }

 private:
  int width, height;
  Format format;
  std::vector<unsigned char> own;
  unsigned char* bytes;
  float pixelWidth = 1, pixelHeight = 1;
};

// 1 when done. A quality outside of 1 to 100 means the usual one; the last argument has no effect.
int WriteJPEGPixelImage(const QORPixelImage* image, const char* path, int quality, int);
