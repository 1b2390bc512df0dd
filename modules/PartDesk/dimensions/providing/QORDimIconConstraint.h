#pragma once
// The cell that one constraint has in the icon palette of an element. Whoever draws the icon holds it; the last release
// frees the cell.
#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIDimIconPlug.h"

class QORDimIconPaletteCst;

class QORDimIconConstraint : public qor::Object {
  QOR_CLASS(QORDimIconConstraint, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  QORDimIconConstraint(QORDimIconPaletteCst& palette, const QORBaseUnknown_var& object, int row, int column);
  ~QORDimIconConstraint() override;

  const QORBaseUnknown_var& GetObject() const { return object; }  // the constraint

  bool IsCollapsed() const;  // the whole palette: no icon is drawn

  void SetCell(int newRow, int newColumn);

  void GetPixelOffset(int& right, int& up) const;

  // The place of the palette, and of the cell in it: pixels to the right and up.
  void GetIconPosition(QORMathPoint& point, int* pixelOffset);

  void Invalidate();  // its constraint is drawn anew

 private:
  QORDimIconPaletteCst& palette;
  QORIDimIconPlug_var plug;  // the feature of the palette stays as long as this
  QORBaseUnknown_var object;
  int row, column;
};
