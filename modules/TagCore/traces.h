#pragma once
// What markers and hyperlinks tell developers, from coarse to fine. A line is composed only while its channel is on:
//   details(" listeMarkers = ", 3);
#include <sstream>

#include "system/traces.h"

class MarkerTrace : public QORTrace {
 public:
  MarkerTrace(const char* name, const char* description, int level)
      : QORTrace(name, description, 0, "STDERR", 1024), level(level) {}

  template <class... Piece>
  void operator()(const Piece&... pieces) {
    if (!IsActive()) return;
    std::ostringstream line;
    (line << ... << pieces) << '\n';
    traput(GetHandle(), level, line.str().c_str());
  }

 private:
  int level;
};

inline MarkerTrace markerLives("URLObjectUI0", "URLObjectUI FW level 0: constructors and destructors ", 0);
inline MarkerTrace markerMethods("URLObjectUI1", "URLObjectUI FW level 1: Enter and Exit Methods ", 1);
inline MarkerTrace markerDetails("URLObjectUI2", "URLObjectUI FW level 2: More detailed", 2);
