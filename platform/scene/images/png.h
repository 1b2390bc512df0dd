#pragma once
#include <vector>

class QORPixelImage;

namespace qor {
QORPixelImage* ReadPng(const std::vector<unsigned char>& file);    // null: it is none
std::vector<unsigned char> EncodePng(const QORPixelImage& image);  // empty: it cannot be written as one
}  // namespace qor
