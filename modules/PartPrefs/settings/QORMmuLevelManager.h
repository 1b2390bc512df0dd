#pragma once

// Switches of optional behaviour, 1 when on. Most are on when the environment has a variable, with whatever value; it
// is read at the first call and holds for the life of the program.

class QORMmuLevelManager {
 public:
  static int OPENFEATURE_JWR3();  // open features can be inserted
  static int REORDER_CHILDREN();
  static int REROUTE_AVAL();  // always on
  static int AXIS_SYSTEM();
  static int COLLAPSE_GRAPH();
  static int PARENTCHILDREN_MULTIDOC();
  static int ISOLATE_GEOM();
  static int JWR4();
};
