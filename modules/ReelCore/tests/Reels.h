#pragma once
// A studio in which the lines that our own writer tells are kept off the screen.
#include <iostream>
#include <sstream>

#include "movies/testing/Studio.h"
#include "scene/images/QORPixelImage.h"

struct Reels : Studio {
  ~Reels() override { std::cout.rdbuf(screen); }

  static QORPixelImage Image(int number, int width = Width, int height = Height,
                             QORPixelImage::Format format = QORPixelImage::RGBA) {
    QORPixelImage image(width, height, QORPixelImage::RGB);
    std::ranges::copy(Scene(number, width, height), image.GetPixels());
    image.ChangeFormat(format);
    return image;
  }

  std::ostringstream told;
  std::streambuf* screen = std::cout.rdbuf(told.rdbuf());
};
