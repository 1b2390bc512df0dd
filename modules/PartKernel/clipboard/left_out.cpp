#include "PartKernel/clipboard/left_out.h"

LeftOut& GetLeftOut() {
  static LeftOut leftOut = [](auto&&...) {};
  return leftOut;
}
