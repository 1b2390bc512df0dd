#pragma once
// Bodies made by hand, without a kernel. Points are letters, an edge is two of them, a face one or more loops: the box
//
//      d---c        "abcd" its lower face, "efgh" its upper one, "abfe" in front
//     /   /|
//    a---b g        Equal descriptions are one cell, as cells that an operation leaves alone stay the same objects.
#include <map>
#include <string>
#include <vector>

#include "NumKit/QORMathPoint.h"
#include "features/QORINamingContext.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"

class Space {
 public:
  Space();
  QORCell_var operator()(const std::string& cell);          // "a", "ab", "abcd", or "abcd efgh" with a hole
  QORBody_var Body(const std::vector<std::string>& cells);  // with all that bounds these cells
  QORINamingContext_var Context() const;                    // finds all of them by their tags
  std::map<char, QORMathPoint> points;                      // where they lie, if it matters

  const std::map<std::string, QORCell_var>& All() const { return cells; }

  void Renew() { cells.clear(); }  // from now on all cells are new ones

  std::map<std::string, QORCell_var> cells;  // those made so far: cleared, all cells are new ones

 private:
  QORBaseUnknown_var container;
};
