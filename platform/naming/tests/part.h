#pragma once
// A part whose features are told by hand: what they made from what.
#include <gtest/gtest.h>

#include <memory>

#include "naming/QORBrpGraph.h"
#include "naming/QORProcReport.h"
#include "naming/QORReportSelect.h"
#include "space.h"

struct Made {
  int type;  // 21 creation, 23 modification
  std::vector<std::string> before, after;
  int info = -1;
};

class Part {
 public:
  Part() : graph(new QORBrpGraph(space.Context())) {}

  // Lines r1 to r4 between four points, in feature number.
  void Sketch(int number, const std::string& points, const char* names = "r");
  // The lines of a sketch drawn up to four more points: front, right, back, left, then lower and upper face.
  void Prism(int number, int sketch, const std::string& points);
  void Store(int number, const std::vector<int>& operands, const std::vector<std::string>& faces,
             const std::vector<Made>& journal);

  // A copy of a result, whose points are the capitals of its letters; type -1 records a mirrored body.
  void Copy(int source, int number, int type, Part* to = nullptr);
  static std::string Capitals(std::string text);

  // The cells that a label names in the result of a feature, as texts side by side, or "lost".
  std::string Find(int feature, const std::string& label);
  std::string TextOf(const QORBaseUnknown_var& cell);
  // Each cell, selected in every way that fits it and found by its label, comes back: alone when it was meant alone.
  void ExpectRoundTrips(int feature);

  std::string Write() const;
  void Read(const std::string& block);  // into a new graph

  Space space;
  std::unique_ptr<QORBrpGraph> graph;
};
