#include "PartDesk/dimensions/providing/QORDimIconPaletteCst.h"

#include <memory>

#include "PartDesk/dimensions/placing/element_geometry.h"
#include "PartDesk/dimensions/providing/QORDimIconConstraint.h"
#include "PartDesk/dimensions/providing/view_projection.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/errors/mf_assert.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecEvents.h"
#include "features/notices/notices.h"
#include "products/QORIConnector.h"
#include "products/QORIProduct.h"
#include "scene/displays/QORExtIVisu.h"

QOR_REGISTER(QORDimIconPaletteCst, DataExtension, "RidadudovaZavuzazUI", "MFiconsPlug")
QOR_ANSWERS(QORDimIconPaletteCst, QORIDimIconPlug)
QOR_ANSWERS(QORDimIconPaletteCst, QORIMMUIRestore)

// The icons are drawn by their constraints.
class QORDimIconPaletteVisu : public QORExtIVisu {
  QOR_CLASS(QORDimIconPaletteVisu, QORExtIVisu)

  QORRep* BuildRep() override { return nullptr; }
};
QOR_REGISTER(QORDimIconPaletteVisu, DataExtension, "RidadudovaZavuzazUI", "MFiconsPlug")
QOR_DISPLAYS(QORDimIconPaletteVisu, QORI3DGeoVisu)

// --- The element ---

QORDimIconPaletteCst::QORDimIconPaletteCst() { ReadElement(); }

void QORDimIconPaletteCst::ReadElement() {
  QORISpecAttrAccess_var access = GetImpl();
  QORISpecObject_var now = access->GetSpecObject(QORKeySetMechMod::GetKeyMFiconsPlugelt(access));
  if (now == element) return;
  if (element) RemoveSubscriberCallbacks(qor::Unknown(this), element);
  element = now;
  QORISpecEvents_var events = element;
  if (events) AddCallback(this, element, events->GetDestructionEventName(), &QORDimIconPaletteCst::OnDeletion);
}

void QORDimIconPaletteCst::OnDeletion(const char*, void*, QORNotification*, void*, long) {
  QORISpecObject_var plug = GetImpl();
  if (QORISpecObject_var father = plug ? plug->GetFather() : nullptr) father->Remove(plug);
}

// --- Its place ---

static constexpr int storedCoordinates = 6;

// The offset, then the position.
void QORDimIconPaletteCst::ReadPlace() {
  if (std::exchange(offsetRead, true)) return;
  QORISpecAttrAccess_var access = GetImpl();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyMFiconsPlugcoords(access);
  offset = {};
  if (access->Size(key) != storedCoordinates) return;
  auto at = [&](int number) { return access->GetDouble(key, number); };
  offset = QORMathVector(at(1), at(2), at(3));
  position = QORMathPoint(at(4), at(5), at(6));
}

int QORDimIconPaletteCst::Restore() {
  offsetRead = placed = false;
  Refresh();
  return 0;
}

void QORDimIconPaletteCst::WritePlace() const {
  QORISpecAttrAccess_var access = GetImpl();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyMFiconsPlugcoords(access);
  while (access->Size(key) > storedCoordinates) access->RemovePosition(key, access->Size(key));
  double numbers[storedCoordinates];
  offset.GetCoord(numbers);
  position.GetCoord(numbers + 3);
  for (int i = 0; i < storedCoordinates; ++i) access->SetDouble(key, numbers[i], i + 1);
}

static bool IsSame(const QORMathTransformation& a, const QORMathTransformation& b) {
  constexpr double slack = 1e-7;
  double first[12], second[12];
  a.GetCoef(first, 12);
  b.GetCoef(second, 12);
  return std::equal(first, first + 12, second, [](double x, double y) { return std::abs(x - y) <= slack; });
}

// Dimensions between products stay where they are while nothing moves.
static bool StandsStill(const QORBaseUnknown_var& element) {
  QORISpecObject_var connector = element;
  QORIProduct_var product = element->GetImpl()->IsAKindOf("CONNECTOR") ? connector->GetFather() : nullptr;
  return product && !product->ReferenceOf()->IsBeingDragged();
}

void QORDimIconPaletteCst::FindPosition() {
  ReadElement();
  ReadPlace();
  if (!element) return;
  QORIConnector_var connector = element;
  if (connector) {
    std::unique_ptr<QORMathTransformation> now(connector->GiveContext());
    MfAssert(now.get(), "mat != NULL");
    if (placed && StandsStill(element) && IsSame(*now, place)) return;
    place = *now;
    placed = true;
  }
  qor::ElementGeometry geometry = qor::ReadElement(element);
  position = geometry.centre + place * offset;
  if (connector && geometry.kind != qor::ElementGeometry::Displayed) return;
  position = qor::ProjectOnDisplay(element, position).value_or(position);
}

void QORDimIconPaletteCst::GetPosition(QORMathPoint& point) {
  FindPosition();
  point = position;
}

void QORDimIconPaletteCst::MoveTo(const QORMathPoint& point) {
  FindPosition();
  std::optional<QORMathPoint> seen = qor::ProjectOnDisplay(element, point);
  if (!seen) return;
  position = *seen;
  offset = place.Inverse() * (position - qor::ReadElement(element).centre);
  WritePlace();
  Refresh();
}

// --- Its cells ---

void QORDimIconPaletteCst::SetCollapsed(bool newCollapsed) {
  if (collapsed == newCollapsed) return;
  collapsed = newCollapsed;
  Refresh();
}

// The constraints draw themselves anew, and may take other cells while they do so.
void QORDimIconPaletteCst::Refresh() {
  QORModify change(GetImpl(), QORModify::ClassId());
  if (QORIModelEvents_var events = GetImpl()) events->Dispatch(change);
  std::vector<qor::Var<QORDimIconConstraint>> entries;
  for (auto& row : grid)
    for (QORDimIconConstraint* entry : row)
      if (entry) entries.emplace_back(entry);
  for (auto& entry : entries) entry->Invalidate();
}

// Displays may hold the icon of a deleted constraint for some time.
static bool IsFree(const QORDimIconConstraint* entry) { return !entry || !entry->GetObject(); }

int QORDimIconPaletteCst::GetGrid(int& rows, int& columns, int& height, int& width) {
  rows = columns = 0;
  for (int row = 0; row < Rows; ++row)
    for (int column = 0; column < Columns; ++column)
      if (!IsFree(grid[row][column])) {
        rows = std::max(rows, row + 1);
        columns = std::max(columns, column + 1);
      }
  height = (rows + 1) * CellSize;
  width = (columns + 1) * CellSize;
  return height;
}

void QORDimIconPaletteCst::GetIconPosition(QORDimIconConstraint* entry, QORMathPoint& point, int* pixelOffset) {
  GetPosition(point);
  if (entry && pixelOffset) entry->GetPixelOffset(pixelOffset[0], pixelOffset[1]);
}

// The first free cell, unless the constraint has one before it.
QORDimIconConstraint* QORDimIconPaletteCst::AddIcon(const QORBaseUnknown_var& object) {
  for (int row = 0; row < Rows; ++row)
    for (int column = 0; column < Columns; ++column) {
      QORDimIconConstraint*& entry = grid[row][column];
      if (IsFree(entry)) return entry = new QORDimIconConstraint(*this, object, row, column);
      if (!(entry->GetObject() == object)) continue;
      entry->AddRef();
      return entry;
    }
  MfAssert(false, "0");
  return nullptr;
}

void QORDimIconPaletteCst::Free(QORDimIconConstraint& entry) {
  for (auto& row : grid) std::replace(row, row + Columns, &entry, static_cast<QORDimIconConstraint*>(nullptr));
}
