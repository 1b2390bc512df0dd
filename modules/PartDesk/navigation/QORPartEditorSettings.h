#pragma once

// How the specification tree and the graphs of a part are shown.

class QORPartEditorSettings {
 public:
  static const int Structure, Historical, ParentChild, Debug, Relationnal;

  static int ReadMode();         // Historical, else 0
  static int ReadPEMode();       // Historical, Relationnal, else 0
  static int Read(int setting);  // 1: the graph stands upright, 2 to 5: settings of the tree
};
