#pragma once
// The video parameters of an image track. Nothing checks their values.
#include <cstdint>

#include "system/component.h"
#include "system/text.h"

// Numbers that are only handed on.
enum QORMovieImageOrientation : std::int32_t {};

enum QORMovieImageCompScheme : std::int32_t {};

enum QORMovieImagePacking : std::int32_t {};

// The record in which default parameters travel.
struct QORM_PARAMS {
  std::int32_t width, height;
  double rate;
  QORMovieImagePacking packing;
  QORMovieImageCompScheme compScheme;
  QORMovieImageOrientation orientation;
  std::int32_t valid;  // 1: to be applied
};

static_assert(sizeof(QORM_PARAMS) == 32);

class FrameGrabParameters : public qor::Object {
 public:
  void GetSize(int& w, int& h) const {
    w = width;
    h = height;
  }

  void SetSize(int w, int h) {
    width = w;
    height = h;
  }

  float GetRate() const { return rate; }  // frames in a second

  void SetRate(float given) { rate = given; }

  const QORUnicodeString& GetMovieIdent() const { return movieIdent; }

  void SetMovieIdent(const QORUnicodeString& given) { movieIdent = given; }

  QORMovieImagePacking GetImagePacking() const { return packing; }

  void SetImagePacking(QORMovieImagePacking given) { packing = given; }

  QORMovieImageCompScheme GetImageCompScheme() const { return compScheme; }

  void SetImageCompScheme(QORMovieImageCompScheme given) { compScheme = given; }

  QORMovieImageOrientation GetImageOrientation() const { return orientation; }

  void SetImageOrientation(QORMovieImageOrientation given) { orientation = given; }

 private:
  float rate = 15;
  int width = 100, height = 50;
  QORUnicodeString movieIdent = "NONE";
  QORMovieImageOrientation orientation{0};
  QORMovieImageCompScheme compScheme{4};
  QORMovieImagePacking packing{0};
};
