#pragma once
// For developers who want to look at geometry outside of the program.
#include "geometry/QORGeoFactory.h"
#include "geometry/QORIZRKObject.h"
class QORUnicodeString;

class QORZRKDebug {
 public:
  static void PutColor(const QORIZRKObject_var& object, int red, int green, int blue);

  // The file is what a document stores of the container; a line for each colour follows: "colour tag red green blue".
  // Answers 0 when it cannot be written.
  static int WriteContainer(const QORGeoFactory_var& container, const QORUnicodeString& fileName);
};
