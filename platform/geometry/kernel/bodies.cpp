#include "geometry/kernel/bodies.h"

#include <BRepLib.hxx>
#include <BRep_Builder.hxx>
#include <NCollection_IncAllocator.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Shell.hxx>
#include <TopoDS_Wire.hxx>
#include <unordered_set>

#include "NumKit/QORMathBox.h"
#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

QOR_REGISTER(QORZRKBody, Implementation, "QORTopologicalObjects")
QOR_ANSWERS(QORZRKBody, QORBody)

QORZRKBody::~QORZRKBody() {
  for (auto& face : table[2]) static_cast<QORZRKFace*>(+face)->carrier->Uncover(*this);
  for (auto& domain : domains) domain->body = nullptr;
}

// Whether there are cells on all of it already. Those on whole solids, faces and edges have seen to what bounds them.
static bool HasCells(const QORZRKContainer& container, const TopoDS_Shape& shape) {
  auto type = shape.ShapeType();
  if (type != TopAbs_COMPOUND && type != TopAbs_COMPSOLID && type != TopAbs_SHELL && type != TopAbs_WIRE) {
    auto* cell = container.FindCell(shape);
    return cell && cell->alive;
  }
  for (TopoDS_Iterator part(shape); part.More(); part.Next())
    if (!HasCells(container, part.Value())) return false;
  return true;
}

void QORZRKBody::Complete(const TopoDS_Shape& with) {
  shape = with;
  if (domains.empty() || !HasCells(*container, shape)) {
    Senses senses;
    FillTable(senses);
    if (domains.empty()) FindDomains(senses);
    CoverSurfaces();
  } else {
    container->hasUnlistedBodies = true;
  }
  for (auto& domain : domains) {
    domain->body = this;
    domain->open = false;
    ++domain->users;
  }
  open = false;
}

void QORZRKBody::List() const {
  if (open || isListed || !container) return;
  Senses senses;
  FillTable(senses);
  CoverSurfaces();
}

const QORZRKBody::Cells& QORZRKBody::Table() const {
  List();
  return table;
}

bool qor::kernel::Has(const Shapes& shapes, const TopoDS_Shape& shape) {
  return std::ranges::any_of(shapes, [&](auto& one) { return one.IsSame(shape); });
}

qor::kernel::Shapes qor::kernel::PartsOf(const TopoDS_Shape& shape, TopAbs_ShapeEnum kind, TopAbs_ShapeEnum outside) {
  Shapes parts;
  TopTools_MapOfShape met;
  for (TopExp_Explorer walk(shape, kind, outside); walk.More(); walk.Next())
    if (met.Add(walk.Current())) parts.push_back(walk.Current());
  return parts;
}

TopoDS_Shape qor::kernel::Together(const Shapes& parts) {
  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeCompound(all);
  for (auto& part : parts) builder.Add(all, part);
  return all;
}

static int SenseOf(const TopoDS_Shape& shape) { return shape.Orientation() == TopAbs_REVERSED ? -1 : 1; }

namespace {
// As PartsOf lists them, but of all kinds in one walk.
struct AllParts {
  explicit AllParts(const TopoDS_Shape& shape) { Add(shape, TopAbs_SHAPE); }

  void Add(const TopoDS_Shape& part, TopAbs_ShapeEnum whole) {
    const auto kind = part.ShapeType();
    if (kind == TopAbs_VERTEX && whole != TopAbs_EDGE) freeVertices.push_back(part);
    if (!met.Add(part)) return;  // nor is there anything new in it
    of[kind].push_back(part);
    for (TopoDS_Iterator next(part); next.More(); next.Next()) Add(next.Value(), kind);
  }

  std::array<std::vector<TopoDS_Shape>, TopAbs_SHAPE> of;
  std::vector<TopoDS_Shape> freeVertices;  // in no edge, or not only there
  TopTools_MapOfShape met{1, new NCollection_IncAllocator};
};
}  // namespace

// The kernel closes surfaces with seams and poles with degenerate edges. These are no cells, nor are vertices that only
// such edges or one closed edge touch.
void QORZRKBody::FillTable(Senses& senses) const {
  isListed = true;
  auto cellOn = [&](const TopoDS_Shape& part) { return open ? container->CellOn(part) : container->FindCell(part); };
  const AllParts parts(shape);
  for (auto& solid : parts.of[TopAbs_SOLID]) table[3].push_back(cellOn(solid));

  std::unordered_set<const QORZRKCell*> bordering;  // edges of faces without seams, and free edges
  for (auto& face : parts.of[TopAbs_FACE]) {
    auto* cell = cellOn(face);
    table[2].push_back(cell);
    senses.emplace(cell, SenseOf(face));
    for (auto& border : cell->borders) bordering.insert(border.cell);
  }

  // An open edge counts 2 at its ends, a closed one 1: alone it is too little.
  std::unordered_map<const QORZRKCell*, int> touching;
  for (auto& edge : PartsOf(shape, TopAbs_EDGE, TopAbs_FACE)) {
    BRepLib::BuildCurve3d(TopoDS::Edge(edge));
    bordering.insert(cellOn(edge));
  }
  for (auto& edge : parts.of[TopAbs_EDGE]) {
    auto* cell = container->FindCell(edge);
    if (!bordering.count(cell)) continue;
    table[1].push_back(cell);
    senses.emplace(cell, SenseOf(edge));
    auto* ends = static_cast<QORZRKEdge*>(cell)->ends;
    bool closed = ends[0] == ends[1];
    touching[ends[0]] += closed ? 1 : 2;
    if (!closed) touching[ends[1]] += 2;
  }

  for (auto& vertex : parts.freeVertices) touching[cellOn(vertex)] += 2;
  for (auto& vertex : parts.of[TopAbs_VERTEX])
    if (auto* cell = container->FindCell(vertex); touching[cell] >= 2) table[0].push_back(cell);
}

void QORZRKBody::ListUses() const {
  List();
  auto hold = [&](const QORZRKCell* cell) { uses.push_back({cell, nullptr, 0}); };
  for (auto& cells : table)
    for (auto& cell : cells) hold(cell);
  for (auto& edge : table[1]) {
    auto* ends = static_cast<QORZRKEdge*>(+edge)->ends;
    if (ends[0] == ends[1]) hold(ends[0]);  // perhaps in no table, but its edge answers it
    uses.push_back({ends[0], edge, 1});
    uses.push_back({ends[1], edge, -1});
  }
  for (int dimension : {2, 3})
    for (auto& cell : table[dimension])
      for (auto& border : cell->borders) uses.push_back({border.cell, cell, border.side});
  // Holders first, then in the order of the tables.
  std::stable_sort(uses.begin(), uses.end(), [](const Use& a, const Use& b) {
    return a.cell != b.cell ? std::less<>()(a.cell, b.cell) : !a.by && b.by;
  });
}

std::span<const QORZRKBody::Use> QORZRKBody::EntriesOf(const QORZRKCell* cell) const {
  if (uses.empty()) ListUses();
  return std::ranges::equal_range(uses, cell, std::less<>(), &Use::cell);
}

bool QORZRKBody::Holds(const QORZRKCell* cell) const { return !EntriesOf(cell).empty(); }

std::span<const QORZRKBody::Use> QORZRKBody::UsesOf(const QORZRKCell* cell) const {
  auto entries = EntriesOf(cell);
  if (entries.empty()) RaiseForeignCell();
  auto isHolder = [](const Use& use) { return !use.by; };
  return entries.subspan(std::size_t(std::ranges::find_if_not(entries, isHolder) - entries.begin()));
}

void QORZRKBody::CoverSurfaces() const {
  for (auto& cell : table[2]) {
    auto* face = static_cast<QORZRKFace*>(+cell);
    if (!dynamic_cast<QORZRKCylinder*>(+face->carrier) && !dynamic_cast<QORZRKCone*>(+face->carrier)) continue;
    auto& covers = face->carrier->covers;
    QORSurLimits limits = face->limits();
    if (!covers.empty() && !covers.back().body) covers.clear();
    auto isUpToThis = [&](auto& cover) { return cover.body->number <= number; };  // most bodies are the newest
    auto end = std::find_if(covers.rbegin(), covers.rend(), isUpToThis).base();
    if (end == covers.begin() || end[-1].body != this)
      end = covers.insert(end, {this, limits.low.v, limits.high.v}) + 1;
    end[-1].low = std::min(end[-1].low, limits.low.v);
    end[-1].high = std::max(end[-1].high, limits.high.v);
  }
}

QORDomain_var QORZRKBody::domain(int position) {
  return position >= 1 && position <= GetNbDomains() ? HandleOf<QORDomain>(+domains[position - 1]) : QORDomain_var();
}

QORCellTable QORZRKBody::cells(int dimension) {
  std::vector<QORCell_var> found;
  for (int d : {2, 1, 0, 3})
    if (dimension == d || dimension == -1)
      for (auto& cell : Table()[d]) found.push_back(HandleOf<QORCell>(+cell));
  return QORCellTable(std::move(found));
}

int QORZRKBody::dimension(int* valid) {
  int common = domains.empty() ? -1 : domains[0]->dimension;
  for (auto& domain : domains)
    if (domain->dimension != common) common = -1;
  if (valid) *valid = common >= 0;
  return common;
}

void QORZRKBody::regroup(const QORListValQORCell_var& cells, QORListValQORCell_var& ordered, QORRawCollint& ends) {
  std::unordered_set<const QORZRKCell*> done;
  for (auto& domain : domains) {
    int before = ordered.Size();
    for (auto& cell : cells)
      if (domain->contains(cell) && done.insert(Behind<QORZRKCell>(cell)).second) ordered.Append(cell);
    if (ordered.Size() > before) ends.Append(ordered.Size());
  }
}

std::vector<QORZRKObject*> QORZRKBody::Uses() const { return {domains.begin(), domains.end()}; }

QORMathBox QORZRKBody::box() { return BoxOf(shape); }

int QORZRKBody::check() { return shape.IsNull() ? 0 : CountErrors(shape); }

QORListValQORGeometry_var QORZRKBody::geometries() {
  QORListValQORGeometry_var all;
  std::unordered_set<QORBaseUnknown*> done;
  for (int dimension : {2, 1, 0})
    for (auto& cell : Table()[dimension])
      if (QORGeometry_var geometry = cell->geometry(); done.insert(geometry->GetImpl()).second) all.Append(geometry);
  return all;
}

void QORZRKBody::addDomain(const QORDomain_var& handle) {
  auto* domain = Behind<QORZRKDomain>(handle);
  if (!open || !domain || !domain->open) RaiseInput("The body does not take this domain");
  domains.push_back(domain);
}

static TopoDS_Shape ShapeOf(const QORZRKDomain& domain) {
  BRep_Builder builder;
  TopoDS_Shape shape;
  if (domain.dimension == 1)
    builder.MakeWire(static_cast<TopoDS_Wire&>(shape));
  else if (domain.dimension == 2)
    builder.MakeShell(static_cast<TopoDS_Shell&>(shape));
  else
    builder.MakeCompound(static_cast<TopoDS_Compound&>(shape));
  for (auto& member : domain.members)
    builder.Add(shape, member.cell->shape.Oriented(member.orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD));
  return shape;
}

void QORZRKBody::complete() {
  if (!open) return;
  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeCompound(all);
  for (auto& domain : domains) builder.Add(all, ::ShapeOf(*domain));
  Complete(all);
}

void QORZRKBody::freeze(int, const char*) { complete(); }
