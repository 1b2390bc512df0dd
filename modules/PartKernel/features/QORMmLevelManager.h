#pragma once

// Switches of the environment, read once for the process: 1 when the variable of that name is set.
class QORMmLevelManager {
 public:
  static int OPENFEATURE_JWR3();
  static int NoAutoVisu();
};
