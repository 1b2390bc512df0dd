#pragma once
// Text files in which developers see how constraints are put in order. The variable "SOLVER_TRACE_ON" switches them on
// with a value that begins with "yes". "SOLVER_TRACE_FILE" is the beginning of their paths, and "yes" in
// "SOLVER_OUT_CONC" keeps what earlier solves wrote.
#include <fstream>
#include <string>

#include "system/component.h"

class OrderTrace {
 public:
  static bool IsOn();
  // The name is that of the file among the temporary ones, the suffix is for a path that somebody chose.
  OrderTrace(const char* name, const char* suffix);

  void Write(const std::string& text) { file << text; }

  static std::string NameOf(const QORBaseUnknown_var& object);  // at most 45 characters

 private:
  std::ofstream file;
};
