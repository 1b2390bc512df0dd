#pragma once

// Whether coarser levels stand for what looks small: 1 yes, 0 no.

class QORVisuController {
 public:
  static void SetLODUsageMode(int mode);
};

void QORVisSetLODMode(int mode);  // the same switch
