#pragma once
// Shape features that really build solids: blocks, upright cylinders and spheres, added to the body or cut out of it,
// and chamfers. The report names their faces.
#include "PartKernel/testing/models.h"

// A part with an empty main body.
class BodyModel : public PartModel {
 public:
  BodyModel();

  // At the end of the main body. Six numbers are two corners of a block; five the foot, the radius and the height of a
  // cylinder; four the centre and the radius of a sphere; two the position of an edge in the body so far and the length
  // of its chamfer. A radius below 0 spoils the form, a cut that leaves nothing the body.
  QORISpecObject_var Add(const char* name, const std::vector<double>& form) { return Make(name, form, "PrtAdd"); }

  QORISpecObject_var Cut(const char* name, const std::vector<double>& form) { return Make(name, form, "PrtRemove"); }

  QORISpecObject_var Make(const char* name, const std::vector<double>& form, const char* polarity,
                          const QORISpecObject_var& body = nullptr);
  using PartModel::Make;

  QORISpecObject_var part, body;
};

void SetForm(const QORISpecObject_var& shape, const std::vector<double>& form);
double VolumeOf(const QORISpecObject_var& feature);  // of its result, 0 without one
