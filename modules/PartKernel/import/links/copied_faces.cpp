#include "PartKernel/import/links/copied_faces.h"

FaceCopied& GetFaceCopied() {
  static FaceCopied copied = [](auto&...) {};
  return copied;
}
