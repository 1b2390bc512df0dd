#include "PartDesk/dimensions/providing/QORDimIconConstraint.h"

#include "PartDesk/dimensions/drawing/QORCstDimRep.h"
#include "PartDesk/dimensions/providing/QORDimIconPaletteCst.h"
#include "scene/QORI3DGeoVisu.h"

QOR_REGISTER(QORDimIconConstraint, Implementation, "RidadudovaZavuzazUI")

QORDimIconConstraint::QORDimIconConstraint(QORDimIconPaletteCst& palette, const QORBaseUnknown_var& object, int row,
                                           int column)
    : palette(palette), plug(palette.As<QORIDimIconPlug>()), object(object), row(row), column(column) {}

QORDimIconConstraint::~QORDimIconConstraint() { palette.Free(*this); }

bool QORDimIconConstraint::IsCollapsed() const { return palette.IsCollapsed(); }

void QORDimIconConstraint::SetCell(int newRow, int newColumn) {
  row = newRow;
  column = newColumn;
}

void QORDimIconConstraint::GetPixelOffset(int& right, int& up) const {
  constexpr int size = QORDimIconPaletteCst::CellSize;
  right = column * size + size / 2;
  up = size / 2 - row * size;
}

void QORDimIconConstraint::GetIconPosition(QORMathPoint& point, int* pixelOffset) {
  palette.GetIconPosition(this, point, pixelOffset);
}

void QORDimIconConstraint::Invalidate() {
  QORI3DGeoVisu_var display = object;
  if (QORCstDimRep* shown = display ? QORCstDimRep::SafeCast(display->GiveRep()) : nullptr) shown->Touch();
}
