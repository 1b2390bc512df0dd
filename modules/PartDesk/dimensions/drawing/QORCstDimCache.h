#pragma once
// What one dimension is drawn from. The constraint is asked for each thing once, when a dimension type first needs it.
#include <optional>
#include <vector>

#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "PartKernel/constraints/dimensions/QORDimMath.h"

class QORCstDimType;
class QORGraphicPrimitive;

class QORCstDimCache {
 public:
  // What QORIDimCst::UpdateFlags tells of a constraint.
  enum Flag {
    Dimension = 0x40,
    Inactive = 0x80,
    DrivenByRelation = 0x100,
    Opposite = 0x200,
    Same = 0x400,
    Toleranced = 0x800,
    OfParameter = 0x1000,
    ValueAsShown = 0x4000
  };

  explicit QORCstDimCache(const QORIDimCst_var& constraint);  // with its own style and type, over a record of its own
  QORCstDimCache(const QORIDimCst_var& constraint, const QORIDimDimensionStyle_var& style, QORDimMath& geometry);
  QORCstDimCache(const QORCstDimCache&) = delete;

  const QORIDimCst_var& GetConstraint() const { return constraint; }

  const QORIDimDimensionStyle_var& GetStyle() const { return style; }

  QORCstDimType* GetType() const { return type; }  // borrowed, never null

  QORDimMath& GetGeometry() { return geometry; }

  // Fills the geometry from the elements, for a dimension across them or around a centre.
  QORDimMath& ReadGeometry(bool angular);

  const std::vector<QORBaseUnknown_var>& GetElements();  // those that are there, at most three
  int GetStatus();
  bool GetDimensionFlag();
  int QueryFlags(int mask);
  void KeepFlagsOf(const QORCstDimCache& former);  // what it has asked is not asked again

  bool GetColor(int& red, int& green, int& blue);  // false: it is drawn as inactive
  void HighlightElements();                        // in the preselection of the current editor

 private:
  QORIDimCst_var constraint;
  QORIDimDimensionStyle_var style;
  QORCstDimType* type;
  QORDimMath own;
  QORDimMath& geometry;
  std::optional<int> status;
  std::optional<std::vector<QORBaseUnknown_var>> elements;
  int asked = 0, answered = 0;  // flags
};
