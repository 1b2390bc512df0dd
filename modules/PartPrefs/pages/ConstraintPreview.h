#pragma once
// A small drawing with one constraint of each kind, as the present settings show them.
#include <array>

#include "scene/QOR3DBagRep.h"
#include "scene/QORNavigation3DViewer.h"

class ConstraintPreview {
 public:
  explicit ConstraintPreview(QORDialog* parent);

  void Refresh();

  QORViewer* GetViewer() const { return viewer; }

 private:
  void BuildSamples();

  QORNavigation3DViewer* viewer;  // the parent deletes it
  QOR3DBagRep_var dimensions;
  std::array<qor::Var<QOR3DRep>, 7> samples;
};
