#pragma once
#include <vector>

class QORPixelImage;

namespace qor {
QORPixelImage* ReadPng(const std::vector<unsigned char>& file);  // null: it is none
bool WritePng(const QORPixelImage& image, const char* path);
}  // namespace qor
