#pragma once
// The line where a round face begins and ends. Nobody sees it, but the kernel spoils roundings that end on it.
#include <TopoDS_Shape.hxx>
#include <vector>

#include "geometry/QORBodyOperations.h"

namespace qor::kernel {
// Whether one of the edges has a corner where such a line ends or lies on another edge.
bool EndAtSeams(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid);

// The same solid with its round faces in pieces, none of which ends at a corner of these edges where the whole does
// not. The caller removes it, or has the journal keep it.
QORBody_var PartedBeside(const std::vector<TopoDS_Shape>& edges, const QORGeoFactory_var&, const QORBody_var&,
                         QORZRKJournalList&);

// Makes one face again of pieces between which the whole body had no edge. The body is given up for the new one.
QORBody_var MergePieces(const QORGeoFactory_var&, const QORBody_var& body, const QORBody_var& whole,
                        QORZRKJournalList&);
}  // namespace qor::kernel
