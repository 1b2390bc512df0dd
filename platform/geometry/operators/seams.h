#pragma once
// The line where a round face begins and ends. Nobody sees it, but the kernel spoils roundings that end on it.
#include <TopoDS_Face.hxx>
#include <TopoDS_Shape.hxx>
#include <vector>

#include "geometry/QORBodyOperations.h"

namespace qor::kernel {
bool AreWithin(double distance, const TopoDS_Shape&, const TopoDS_Shape&);

// Whether one of the edges ends within this distance of such a line.
bool EndAtSeams(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double distance);

// The same solid with its round faces in pieces, none of which ends on these edges or runs beside one within this
// distance. The caller removes it, or has the journal keep it.
QORBody_var PartedBeside(const std::vector<TopoDS_Shape>& edges, double width, const QORGeoFactory_var&,
                         const QORBody_var&, QORZRKJournalList&);

// The same round face on a surface of its own: other bodies know the edges by the surface of the face. Null when it is
// flat.
TopoDS_Face OnOwnSurface(const TopoDS_Face&);

// The same with each hole within a turn from where its outer border begins; null when they all are.
TopoDS_Face WithHolesInside(const TopoDS_Face&);

// Makes one face again of pieces between which the whole body had no edge. The body is given up for the new one.
QORBody_var MergePieces(const QORGeoFactory_var&, const QORBody_var& body, const QORBody_var& whole,
                        QORZRKJournalList&);
}  // namespace qor::kernel
