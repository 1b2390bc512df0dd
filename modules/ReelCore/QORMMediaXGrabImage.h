#pragma once
// A picture of the screen as bitmaps hold it: rows from the bottom up, either of blue, green and red, filled up with
// zeros to a multiple of four bytes, or of one index into the colour maps for each pixel.
#include <array>
#include <vector>

enum XGrabImageType { ColorMapped = 0, TrueColor = 1 };

class QORMMediaXGrabImage {
 public:
  virtual ~QORMMediaXGrabImage() = default;

  XGrabImageType GetType() const { return type; }

  void SetType(XGrabImageType given) { type = given; }

  void GetSize(int& w, int& h) const {
    w = width;
    h = height;
  }

  int GetWidth() const { return width; }

  int GetHeight() const { return height; }

  void SetSize(int w, int h) {
    width = w;
    height = h;
  }

  int GetData(unsigned char*& bytes);                    // answers their number
  void SetData(const unsigned char* bytes, int length);  // copies them; a length of 0 changes nothing

  // Three maps of 256 bytes. 1 when the picture is mapped.
  int GetColorMap(unsigned char** red, unsigned char** green, unsigned char** blue);
  void SetColorMap(const unsigned char* red, const unsigned char* green, const unsigned char* blue);

 private:
  XGrabImageType type = TrueColor;
  std::vector<unsigned char> data;
  int width = -1, height = -1;
  std::array<std::array<unsigned char, 256>, 3> maps{};
};
