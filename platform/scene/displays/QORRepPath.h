#pragma once
// Representations from the outermost to the one that is meant, perhaps only some sub-elements of it. A cursor walks it.
#include <optional>
#include <set>

#include "NumKit/QORMathPoint.h"
#include "scene/representations/QORRep.h"

class QORViewpoint;

class QORRepPath : public qor::Object {
  QOR_CLASS(QORRepPath, QORBaseUnknown)

  explicit QORRepPath(QORViewpoint* viewpoint = nullptr) : viewpoint(viewpoint) {}

  // Goes below the last one. If it is the last one already, its sub-element joins those named before. 0: all of it.
  void AddRep(QORRep* rep, int subElement = 0);
  void RemoveRep(QORRep* rep);
  void Clear();
  void CompleteToRoot();  // puts what holds the first one before it, as the viewpoint shows it

  int GetSize() const { return int(reps.size()); }

  QORRep* GetLeafRep() const { return reps.empty() ? nullptr : (QORRep*)reps.back(); }

  // The cursor then stands before the first one or behind the last one. Borrowed; null at the end.
  void InitToTopRep() { cursor = -1; }

  void InitToLeafRep() { cursor = GetSize(); }

  QORRep* NextChildRep();
  QORRep* NextFatherRep();

  const std::set<int>& GetSubElements() const { return subElements; }  // of the last one; empty: all of it

  int GetSubElement() const { return subElements.empty() ? 0 : *subElements.begin(); }

  void SetSubElement(int number);

  QORViewpoint* GetViewpoint() const { return viewpoint; }

  void SetContext(int given) { context = given; }  // 1: built for a person at work

  int GetContext() const { return context; }

  void SetFurtive(int given) { furtive = given; }  // drawn over the finished picture

  int IsFurtive() const { return furtive; }

  void SetPoint(const QORMathPoint& where) { point = where; }

  const std::optional<QORMathPoint>& GetPoint() const { return point; }  // where it was picked, if it was

 private:
  QORRep* At(int position) const {
    return position >= 0 && position < GetSize() ? (QORRep*)reps[std::size_t(position)] : nullptr;
  }

  std::vector<QORRep_var> reps;
  std::set<int> subElements;
  int cursor = -1, context = 0, furtive = 0;
  std::optional<QORMathPoint> point;
  QORViewpoint* viewpoint;
};
QOR_DECLARE(QORRepPath)
