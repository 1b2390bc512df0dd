#include "geometry/kernel/stream.h"

#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_ListOfCurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <BinTools.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Iterator.hxx>
#include <algorithm>
#include <sstream>
#include <tuple>
#include <unordered_set>

#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/loaded_shapes.h"
#include "geometry/kernel/own_surfaces.h"
#include "system/numbers.h"

using namespace qor::kernel;

// Geometry without a cell travels in a cell of its own.
static TopoDS_Shape Carry(const Handle(Geom_Surface) & surface) {
  TopoDS_Face face;
  BRep_Builder().MakeFace(face, surface, Precision::Confusion());
  return face;
}

static TopoDS_Shape Carry(const Handle(Geom_Curve) & curve) {
  TopoDS_Edge edge;
  BRep_Builder().MakeEdge(edge, curve, Precision::Confusion());
  return edge;
}

static TopoDS_Shape Carry(const Handle(Geom2d_Curve) & curve, const Handle(Geom_Surface) & surface) {
  TopoDS_Edge edge;
  BRep_Builder builder;
  builder.MakeEdge(edge);
  builder.UpdateEdge(edge, curve, surface, TopLoc_Location(), Precision::Confusion());
  return edge;
}

static bool IsOf(const TopoDS_Shape& shape, TopAbs_ShapeEnum type) {
  return !shape.IsNull() && shape.ShapeType() == type;
}

static void WritePoint(Record& record, const QORMathPoint& point) {
  record.kind = Kind::Point;
  record.values = {point.GetX(), point.GetY(), point.GetZ()};
}

void QORZRKPoint::Write(Record& record) const { WritePoint(record, point); }

void QORZRKPointOnCurve::Write(Record& record) const {
  record.kind = Kind::PointOnCurve;
  record.links = {TagOf(carrier)};
  record.values = {double(place.isRatio()), place.GetRatio(), place.GetFirst(), place.GetLast()};
}

void QORZRKPointOnSurface::Write(Record& record) const {
  record.kind = Kind::PointOnSurface;
  record.links = {TagOf(carrier)};
  record.values = {place.u, place.v};
}

void QORZRKCurve::Write(Record& record) const {
  record.kind = Kind::Curve;
  record.shape = Carry(curve);
  record.values = {range.low, range.high};
}

void QORZRKPCurve::Write(Record& record) const {
  record.kind = Kind::PCurve;
  record.shape = Carry(curve, qor::kernel::SurfaceOf(carrier));
  record.links = {TagOf(carrier)};
  record.values = {range.low, range.high};
}

void QORZRKSurface::Write(Record& record) const {
  record.kind = Kind::Surface;
  record.shape = Carry(surface);
}

void QORZRKNonLinearTransfoSurface::Write(Record& record) const {
  QORZRKSurface::Write(record);
  record.links = {base->number};
  record.values = deformation.GetCoef();
}

void QORZRKNonLinearTransfoPCurve::Write(Record& record) const {
  QORZRKPCurve::Write(record);
  record.links.push_back(base->number);
  for (double coef : deformation.GetCoef()) record.values.push_back(coef);
}

void QORZRKVertex::Write(Record& record) const {
  record.kind = Kind::Vertex;
  record.shape = shape;
  record.links = {point->number};
  for (auto& made : point->points) record.links.push_back(TagOf(made));
}

void QORZRKEdge::Write(Record& record) const {
  record.kind = Kind::Edge;
  record.shape = shape;
  record.links = {carrier->number};
}

void QORZRKFace::Write(Record& record) const {
  record.kind = Kind::Face;
  record.shape = shape;
  record.links = {carrier->number};
}

void QORZRKVolume::Write(Record& record) const {
  record.kind = Kind::Volume;
  record.shape = shape;
}

void QORZRKDomain::Write(Record& record) const {
  if (open) return;
  record.kind = Kind::Domain;
  record.values = {double(dimension)};
  for (auto& member : members) {
    record.links.push_back(member.cell->number);
    record.values.push_back(member.orientation);
  }
}

void QORZRKBody::Write(Record& record) const {
  if (open) return;
  record.kind = Kind::Body;
  record.shape = shape;
  for (auto& domain : domains) record.links.push_back(domain->number);
}

namespace {
[[noreturn]] void RaiseDamaged() { RaiseOperator("Damaged geometry"); }

// Nothing in a file is believed: neither that a record has the shape that it needs, nor that its tag is free.
bool HasItsShape(const Record& record) {
  switch (record.kind) {
    case Kind::Surface:
    case Kind::Face:
      return IsOf(record.shape, TopAbs_FACE);
    case Kind::Curve:
    case Kind::PCurve:
    case Kind::Edge:
      return IsOf(record.shape, TopAbs_EDGE);
    case Kind::Vertex:
      return IsOf(record.shape, TopAbs_VERTEX);
    case Kind::Volume:
      return IsOf(record.shape, TopAbs_SOLID);
    case Kind::Body:
      return !record.shape.IsNull();
    default:
      return true;
  }
}

class Reader {
 public:
  Reader(QORZRKContainer& container, int lastTag) : container(container), lastTag(lastTag) {}

  void Read(const std::vector<Record>& records) {
    for (auto& record : records) {
      auto* object = HasItsShape(record) ? Make(record) : nullptr;
      if (!object) RaiseDamaged();
      Number(*object, record.tag);
      object->kept = record.kept;
    }
    for (auto& record : records)  // points that vertices were made from come after the vertices
      if (record.kind == Kind::Vertex)
        for (std::size_t i = 1; i < record.links.size(); ++i)
          if (auto point = HandleOn<QORPoint>(record.links[i])) Find<QORZRKVertex>(record.tag)->point->Include(point);
  }

 private:
  void Number(QORZRKObject& object, int tag) {
    auto* bearer = container.FindKnown(tag);
    if (tag < 1 || tag > lastTag || (bearer && bearer != &object)) RaiseDamaged();
    container.Renumber(object, tag);
  }

  template <class T>
  T* Find(int tag) const {
    return dynamic_cast<T*>(container.FindKnown(tag));
  }

  template <class I>
  qor::Var<I> HandleOn(int tag) const {
    return qor::Var<I>(Find<QORZRKObject>(tag));
  }

  static bool StandsOnShape(Kind kind) {
    for (Kind one : {Kind::Surface, Kind::Curve, Kind::Vertex, Kind::Edge, Kind::Face, Kind::Volume})
      if (kind == one) return true;
    return false;
  }

  QORZRKObject* Make(const Record& record) {
    if (record.shape.IsNull() && StandsOnShape(record.kind)) return nullptr;
    auto& values = record.values;
    switch (record.kind) {
      case Kind::Surface:
        return MakeSurface(record);
      case Kind::Curve:
        return MakeCurve(record);
      case Kind::Vertex:
        return MakeCell<QORZRKVertex>(record, [](auto& vertex) { return +vertex.point; });
      case Kind::Edge:
        return MakeCell<QORZRKEdge>(record, [](auto& edge) { return +edge.carrier; });
      case Kind::Face:
        return MakeCell<QORZRKFace>(record, [](auto& face) { return +face.carrier; });
      case Kind::Volume:
        return container.CellOn(record.shape);
      case Kind::Domain:
        return MakeDomain(record);
      case Kind::Body:
        return MakeBody(record);
      case Kind::Point:
        return container.Add(new QORZRKPoint({values.at(0), values.at(1), values.at(2)}));
      case Kind::PointOnCurve:
        return MakePointOnCurve(record);
      case Kind::PointOnSurface:
        return MakePointOnSurface(record);
      case Kind::PCurve:
        return MakePCurve(record);
      default:
        return nullptr;
    }
  }

  template <class Cell, class Carrier>
  QORZRKObject* MakeCell(const Record& record, Carrier carrier) {
    auto* cell = dynamic_cast<Cell*>(container.CellOn(record.shape));
    if (cell) Number(*carrier(*cell), record.links.at(0));
    return cell;
  }

  // Those that others were bent from have the lower tags.
  QORZRKObject* MakeSurface(const Record& record) {
    Handle(Geom_Surface) surface = BRep_Tool::Surface(TopoDS::Face(record.shape));
    if (record.links.empty()) return container.SurfaceOn(surface);
    auto* base = Find<QORZRKSurface>(record.links[0]);
    if (!base) return nullptr;
    return container.AddSurface(
        new QORZRKNonLinearTransfoSurface(surface, base, QORMathNonLinearTransformation(record.values)));
  }

  QORZRKObject* MakeCurve(const Record& record) {
    double first, last;
    Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(record.shape), first, last);
    return container.Add(NewCurve(curve, {record.values.at(0), record.values.at(1)}));
  }

  QORZRKObject* MakeDomain(const Record& record) {
    std::vector<QORZRKDomain::Member> members;
    for (std::size_t i = 0; i < record.links.size(); ++i) {
      auto* cell = Find<QORZRKCell>(record.links[i]);
      if (!cell) return nullptr;
      members.push_back({cell, int(record.values.at(i + 1))});
    }
    return container.Add(new QORZRKDomain(int(record.values.at(0)), std::move(members)));
  }

  QORZRKObject* MakeBody(const Record& record) {
    auto* body = container.Add(new QORZRKBody);
    for (int link : record.links) {
      auto* domain = Find<QORZRKDomain>(link);
      if (!domain) return nullptr;
      body->domains.push_back(domain);
    }
    body->Complete(record.shape);
    return body;
  }

  QORZRKObject* MakePointOnCurve(const Record& record) {
    auto& values = record.values;
    QORCrvParam place(values.at(2));
    if (values.at(0)) place = {values.at(1), values.at(2), values.at(3)};
    auto curve = HandleOn<QORCurve>(record.links.at(0));
    return curve ? container.Add(new QORZRKPointOnCurve(curve, place)) : nullptr;
  }

  QORZRKObject* MakePointOnSurface(const Record& record) {
    auto surface = HandleOn<QORSurface>(record.links.at(0));
    QORSurParam place(record.values.at(0), record.values.at(1));
    return surface ? container.Add(new QORZRKPointOnSurface(surface, place)) : nullptr;
  }

  QORZRKObject* MakePCurve(const Record& record) {
    auto surface = HandleOn<QORSurface>(record.links.at(0));
    auto& images = static_cast<BRep_TEdge&>(*TopoDS::Edge(record.shape).TShape()).Curves();
    if (!surface || images.IsEmpty()) return nullptr;
    Handle(Geom2d_Curve) curve = images.First()->PCurve();
    QORCrvLimits range(record.values.at(0), record.values.at(1));
    if (record.links.size() == 1) return container.Add(NewPCurve(surface, curve, range));
    auto* base = Find<QORZRKPCurve>(record.links[1]);
    if (!base) return nullptr;
    QORMathNonLinearTransformation2D deformation(std::vector(record.values.begin() + 2, record.values.end()));
    return container.Add(new QORZRKNonLinearTransfoPCurve(surface, curve, base, deformation));
  }

  QORZRKContainer& container;
  const int lastTag;  // those above it are given while we read
};

constexpr char Mark[] = "ZRKGeom 1\n";

template <class Number>
void Put(std::ostream& stream, Number number) {
  stream.write(reinterpret_cast<const char*>(&number), sizeof number);
}

template <class Number>
void Put(std::ostream& stream, const std::vector<Number>& numbers) {
  Put(stream, int(numbers.size()));
  for (Number number : numbers) Put(stream, number);
}

template <class Number>
Number Get(std::istream& stream) {
  Number number{};
  if (!stream.read(reinterpret_cast<char*>(&number), sizeof number)) RaiseDamaged();
  return number;
}

template <class Number>
std::vector<Number> GetList(std::istream& stream) {
  std::vector<Number> numbers;
  for (int left = Get<int>(stream); left > 0; --left) numbers.push_back(Get<Number>(stream));
  return numbers;
}
}  // namespace

void qor::kernel::MakeObjects(QORZRKContainer& container, int lastTag, const std::vector<Record>& records) {
  Reader(container, lastTag).Read(records);
}

// The curve of an edge comes back with the edge. Only one that outlived its edge, because points lie on it, has to be
// saved by itself.
static void LeaveOutCurvesOfEdges(std::vector<Record>& records) {
  std::unordered_set<int> ofEdges;
  for (auto& record : records)
    if (record.kind == Kind::Edge) ofEdges.insert(record.links[0]);
  std::erase_if(records, [&](auto& record) { return record.kind == Kind::Curve && ofEdges.contains(record.tag); });
}

// The mark, the records without their shapes, then one compound of all shapes in the order of the records.
HRESULT QORZRKContainer::Stream(QORStreamArea*& area) {
  std::vector<Record> records;
  records.reserve(living.size());
  for (auto& [tag, object] : living) {
    Record record;
    record.tag = tag;
    record.kept = object->kept;
    object->Write(record);
    if (record.kind != Kind::None) records.push_back(std::move(record));
  }
  LeaveOutCurvesOfEdges(records);
  std::sort(records.begin(), records.end(),
            [](auto& a, auto& b) { return std::tie(a.kind, a.tag) < std::tie(b.kind, b.tag); });

  qor::EnglishStream<std::ostringstream> stream;
  BRep_Builder builder;
  TopoDS_Compound shapes;
  builder.MakeCompound(shapes);
  stream << Mark;
  Put(stream, lastTag);
  Put(stream, int(records.size()));
  for (auto& record : records) {
    Put(stream, int(record.kind));
    Put(stream, record.tag);
    Put(stream, int(record.kept));
    Put(stream, int(!record.shape.IsNull()));
    Put(stream, record.links);
    Put(stream, record.values);
    if (!record.shape.IsNull()) builder.Add(shapes, record.shape);
  }
  QORError* error =
      qor::Guard([&] { Run([&] { BinTools::Write(shapes, stream, false, false, BinTools_FormatVersion_CURRENT); }); });
  if (error) {
    Flush(error);
    return E_FAIL;
  }
  area = new QORStreamArea(std::move(stream).str());
  return S_OK;
}

// Older files hold faces without a surface of their own. What one answered is in the file, too, and bears its number.
static void GiveOwnSurfaces(std::vector<Record>& records) {
  std::unordered_map<int, Handle(Geom_Surface)> surfaces;
  BRepTools_ReShape change;
  bool isChanged = false;
  for (auto& record : records) {
    if (!IsOf(record.shape, TopAbs_FACE)) continue;
    const TopoDS_Face& face = TopoDS::Face(record.shape);
    if (record.kind == Kind::Surface) surfaces[record.tag] = BRep_Tool::Surface(face);
    if (record.kind != Kind::Face || HasOwnSurface(face)) continue;
    const auto own = surfaces.find(record.links.at(0));
    if (own == surfaces.end()) RaiseDamaged();
    change.Replace(face, PutOn(own->second, face));
    isChanged = true;
  }
  if (!isChanged) return;
  for (auto& record : records) record.shape = change.Apply(record.shape, TopAbs_FACE);
}

static std::vector<Record> ReadRecords(std::istringstream& stream) {
  std::vector<Record> records;
  std::vector<bool> shaped;
  for (int left = Get<int>(stream); left > 0; --left) {
    Record& record = records.emplace_back();
    record.kind = Kind(Get<int>(stream));
    record.tag = Get<int>(stream);
    record.kept = Get<int>(stream);
    shaped.push_back(Get<int>(stream));
    record.links = GetList<int>(stream);
    record.values = GetList<double>(stream);
  }
  TopoDS_Shape shapes = ReadShapes(stream.view().substr(std::size_t(stream.tellg())));
  TopoDS_Iterator shape(shapes);
  for (std::size_t i = 0; i < records.size(); ++i) {
    if (!shaped[i]) continue;
    if (!shape.More()) RaiseDamaged();
    records[i].shape = shape.Value();
    shape.Next();
  }
  GiveOwnSurfaces(records);
  return records;
}

// Takes the place of what the container held.
HRESULT QORZRKContainer::UnStream(QORStreamArea* area) {
  if (!area) return S_OK;
  std::istringstream stream(std::string(area->GetBlock(), area->GetLength()));
  std::string mark(sizeof Mark - 1, ' ');
  stream.read(mark.data(), mark.size());
  if (mark != Mark) return E_FAIL;
  Clear();
  QORError* error = qor::Guard([&] {
    Run([&] {
      lastTag = Get<int>(stream);
      int last = lastTag;
      constexpr int RoomForNew = 1 << 30;
      if (last < 0 || last > RoomForNew) RaiseDamaged();
      MakeObjects(*this, last, ReadRecords(stream));
      lastTag = last;
      for (auto& [tag, object] : living) lastTag = std::max(lastTag, tag);
    });
  });
  if (error) {
    Flush(error);
    Clear();
    return E_FAIL;
  }
  return S_OK;
}
