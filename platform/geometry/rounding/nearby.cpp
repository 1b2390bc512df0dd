#include "geometry/rounding/nearby.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepBndLib.hxx>
#include <BRep_Tool.hxx>
#include <BndLib.hxx>
#include <TopExp.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <optional>

#include "geometry/kernel/kernel.h"
#include "geometry/kernel/original.h"
#include "geometry/operators/continuations.h"
#include "geometry/operators/mass.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/reach.h"

namespace qor::kernel {
// Here the operator looks round before it decides. A cutter may run on beyond the ends of an edge, on an arc all round.
static Bnd_Box RoomAround(const QORListValQORCell_var& edges, double size) {
  Bnd_Box room;
  for (auto& edge : edges) {
    const TopoDS_Shape shape = ShapeOf(edge);
    BRepBndLib::Add(shape, room, false);
    if (const BRepAdaptor_Curve curve(TopoDS::Edge(shape)); curve.GetType() == GeomAbs_Circle)
      BndLib::Add(curve.Circle(), 0, room);
  }
  room.Enlarge(3 * size);
  return room;
}

// All that differs between both. Of a straight edge that became shorter or longer, that is its new end. Flat faces,
// cylinders and cones reach no further than their borders.
static Bnd_Box SpanBetween(const TopoDS_Shape& before, const TopoDS_Shape& after) {
  TopTools_MapOfShape parts[2];
  TopExp::MapShapes(before, parts[0]);
  TopExp::MapShapes(after, parts[1]);
  Bnd_Box span;
  for (int i : {0, 1})
    for (TopTools_MapIteratorOfMapOfShape part(parts[i]); part.More(); part.Next()) {
      const TopoDS_Shape& shape = part.Value();
      if (parts[1 - i].Contains(shape)) continue;
      const auto type = shape.ShapeType();
      if (type == TopAbs_VERTEX ||
          (type == TopAbs_EDGE && !BRep_Tool::Degenerated(TopoDS::Edge(shape)) &&
           BRepAdaptor_Curve(TopoDS::Edge(shape)).GetType() != GeomAbs_Line) ||
          (type == TopAbs_FACE && BRepAdaptor_Surface(TopoDS::Face(shape), false).GetType() > GeomAbs_Cone))
        BRepBndLib::Add(shape, span, false);
    }
  return span;
}

static bool Contains(const Bnd_Box& room, const Bnd_Box& span) {
  return span.IsVoid() || (!room.IsOut(span.CornerMin()) && !room.IsOut(span.CornerMax()));
}

// Some edges are dressed by a boolean operation, which merges all that is in pieces, wherever that lies.
static bool MayMergeElsewhere(QORZRKBody& body) { return HasContinuations(body) && HasPieces(body.shape); }

// Speaks of the faces as they are in the whole body.
static void Rename(QORZRKJournalList& journal, const QORGeoFactory_var& factory,
                   const TopTools_DataMapOfShapeShape& whole) {
  auto rename = [&](QORListValQORGeometry_var& cells) {
    QORListValQORGeometry_var renamed;
    for (auto& cell : cells) {
      auto* own = Behind<QORZRKCell>(cell);
      const TopoDS_Shape* face = own ? whole.Seek(own->shape) : nullptr;
      renamed.Append(face ? QORGeometry_var(CellOf(factory, *face)) : cell);
    }
    cells = renamed;
  };
  for (auto& item : journal.items) {
    rename(item.before);
    rename(item.after);
  }
}

// Empty when it changes more than what is near.
static QORBody_var DressPart(const QORGeoFactory_var& factory, const QORBody_var& body, const Reach& reach,
                             const Bnd_Box& room, QORZRKJournalList& journal, const DressBody& dress) {
  QORZRKJournalList passing;  // removes both in the end
  const QORBody_var part = MakeBody(factory, reach.Shape());
  passing.keep(part);
  OperandOf(part).volume = VolumeOf(OperandOf(body));
  const QORBody_var dressed = dress(part, &journal);
  passing.keep(dressed);
  TopoDS_Shape shape = OperandOf(dressed).shape;
  if (!Contains(room, SpanBetween(reach.Shape(), shape))) return {};
  const TopTools_DataMapOfShapeShape whole = reach.PutBack(shape);
  const QORBody_var result = MakeResult(factory, shape);
  OperandOf(result).volume = OperandOf(dressed).volume;
  if (!HasContinuations(OperandOf(body)) && !HasContinuations(OperandOf(dressed)))
    OperandOf(result).hasContinuations = false;
  Rename(journal, factory, whole);
  return result;
}

QORBody_var DressNearby(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                        double size, QORZRKJournalList* given, const DressBody& dress) {
  QORZRKJournalList journal;
  QORBody_var result;
  std::optional<Original> original;
  Flush(Guard([&] {
    result = Run([&] {
      const Bnd_Box room = RoomAround(edges, size);
      const Reach reach(OperandOf(body), room);
      if (reach.IsAll() || MayMergeElsewhere(OperandOf(body))) return QORBody_var();
      original.emplace(reach.Shape());
      return DressPart(factory, body, reach, room, journal, dress);
    });
  }));
  if (!result && original) original->Restore();
  if (!result) return dress(body, given);
  if (auto* wanted = JournalOr(given)) wanted->InsertJournal(&journal);
  return result;
}
}  // namespace qor::kernel
