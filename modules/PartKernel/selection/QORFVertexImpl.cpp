#include "PartKernel/selection/QORFVertexImpl.h"

#include "geometry/QORVertex.h"

QOR_REGISTER(QORFVertexImpl, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORFVertexImpl, QORIFVertex)

QORFVertexImpl::QORFVertexImpl(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                               const QORListPtrQORBrpObject& nodes)
    : Answers(cell, selector, scope, nodes, ElementType::Vertex) {}

QORListPtrQORVertex QORFVertexImpl::ListVertices() { return ListAs<QORVertex>(ResolveCells()); }

QORListPtrQORIBRepAccess QORFVertexImpl::ListRSurs() { return ListAs<QORIBRepAccess>(ResolveNodeAccesses()); }
