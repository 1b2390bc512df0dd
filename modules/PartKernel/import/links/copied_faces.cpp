#include "PartKernel/import/links/copied_faces.h"

FaceCopied& GetFaceCopied() {
  static FaceCopied copied = [](auto&...) {};
  return copied;
}

SolidCopied& GetSolidCopied() {
  static SolidCopied copied = [](auto&...) {};
  return copied;
}
