#pragma once
// A sketch in numbers: which element of the picture stands for which feature, and what its constraints ask there.
#include <unordered_map>

#include "neighbours/sketch/feature/QORSktConstraint.h"
#include "neighbours/sketch/feature/Reference.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
class SketchPicture {
 public:
  // As it lies in the reference, with what was brought in at the place of its source.
  SketchPicture(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources);

  bool AskConditions();  // of all constraints that drive the drawing; false: there are none
  void HoldWhatIsFixed();
  bool PartRingsOf(const Clash& clash);  // answers whether there are any to part
  void KeepProfile();  // its outlines go on lying to each other as they do, but for what was drawn anew

  std::vector<QORISpecObject_var> Involved(const Clash& clash);  // constraints
  std::vector<Drawn> ReadDrawing() const;                        // of now, without what was brought in
  bool ComesAsItIs();                         // answers whether all holds as it lies now, and takes that
  void WriteAll(const Picture& start) const;  // what people drew and edges of the solid; it settled from there
  void WriteCorners() const;
  void WriteSources() const;
  void MeasureRest() const;  // by constraints that only measure

  const QORISpecObject_var sketch;
  const std::vector<QORISpecObject_var> drawn;
  const std::vector<Constraint> constraints;
  const Reference reference;
  const QORMathVector2D origin;  // of the reference
  Picture picture;
  std::vector<QORISpecObject_var> features;  // of the elements in the picture

 private:
  // Ends that were drawn on each other are one corner from their first solution on. What only a value brings together
  // is not: another value parts it again. So each end remembers the number of its corner.
  struct Corner {
    int number, place;
  };

  Drawn Look(const QORISpecObject_var& feature) const;
  void Add(const QORISpecObject_var& feature);
  int CornerAt(const QORMathPoint2D& point, int number);
  int PlaceFor(const QORMathPoint2D& point);
  int AddOutside(const QORISpecObject_var& feature);
  int Find(const QORISpecObject_var& feature);
  void Ask(const Constraint& constraint);
  void Hold(int element);
  bool PartRings(const std::vector<int>& ofElements, const std::set<int>* steady);
  std::set<int> FindSteady() const;
  void WriteCorners(int element) const;

  const std::vector<BroughtIn>& sources;
  std::unordered_map<QORBaseUnknown*, int> elements;  // by feature
  std::vector<const Constraint*> asked;               // of each condition but the last ones, which nobody made
  std::vector<Corner> corners;
  int lastCorner = 0;
};
}  // namespace neighbours
