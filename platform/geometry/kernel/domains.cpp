#include "NumKit/QORMathBox.h"
#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

QOR_REGISTER(QORZRKDomain, Implementation, "QORTopologicalObjects")
QOR_ANSWERS(QORZRKDomain, QORDomain)

static int IsWire(QORBaseUnknown* domain, const GUID*) { return dynamic_cast<QORZRKDomain*>(domain)->dimension == 1; }
QOR_ANSWERS_IF(QORZRKDomain, QORWire, IsWire)

QORZRKDomain::QORZRKDomain(int dimension, std::vector<Member> members)
    : dimension(short(dimension)), members(std::move(members)) {
  for (auto& member : this->members) orientations.emplace(member.cell, member.orientation);
}

QORCell_var QORZRKDomain::cell(int position, int* orientation) {
  if (position < 1 || position > cellCount()) return {};
  auto& member = members[position - 1];
  if (orientation) *orientation = member.orientation;
  return HandleOf<QORCell>(+member.cell);
}

int QORZRKDomain::orientationOf(const QORCell_var& cell) {
  auto found = orientations.find(Behind<QORZRKCell>(cell));
  if (found == orientations.end()) RaiseForeignCell();
  return found->second;
}

// Whether the cell is a member or bounds one. In a body the way leads upwards, which is short from every cell.
bool QORZRKDomain::Reaches(const QORZRKCell* cell) const {
  if (orientations.count(cell)) return true;
  for (auto& use : body->UsesOf(cell))
    if (Reaches(use.by)) return true;
  return false;
}

static bool Bounds(const QORZRKCell* cell, const QORZRKCell* other) {
  if (cell == other) return true;
  for (auto& border : other->borders)
    if (Bounds(cell, border.cell)) return true;
  return false;
}

int QORZRKDomain::contains(const QORCell_var& handle) {
  auto* cell = Behind<QORZRKCell>(handle);
  if (!cell) return 0;
  if (body) return body->Holds(cell) && Reaches(cell);
  return std::any_of(members.begin(), members.end(), [&](auto& member) { return Bounds(cell, member.cell); });
}

QORCellTable QORZRKDomain::cells(int wanted) {
  std::vector<QORCell_var> found;
  if (wanted == dimension) {
    for (auto& member : members) found.push_back(HandleOf<QORCell>(+member.cell));
  } else if (body && wanted >= 0 && wanted < dimension) {
    for (auto& cell : body->Table()[wanted])
      if (Reaches(cell)) found.push_back(HandleOf<QORCell>(+cell));
  }
  return QORCellTable(std::move(found));
}

void QORZRKDomain::addCell(const QORCell_var& handle, int orientation) {
  auto* cell = Behind<QORZRKCell>(handle);
  if (!open || !cell || cell->GetDimension() != dimension) RaiseInput("The domain does not take this cell");
  members.push_back({cell, orientation});
  orientations.emplace(cell, orientation);
  ++cell->users;
}

std::vector<QORZRKObject*> QORZRKDomain::Uses() const {
  std::vector<QORZRKObject*> used;
  for (auto& member : members) used.push_back(member.cell);
  return used;
}

QORMathBox QORZRKDomain::box() {
  QORMathBox box;
  for (auto& member : members) box.AddInside(member.cell->box());
  return box;
}
