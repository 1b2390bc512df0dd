#include "PartKernel/selection/QORWireFVertexImpl.h"

QOR_REGISTER(QORWireFVertexImpl, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORWireFVertexImpl, QORIWireFVertex)

QORWireFVertexImpl::QORWireFVertexImpl(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                                       const QORListPtrQORBrpObject& nodes)
    : Answers(cell, selector, scope, nodes, ElementType::WireVertex) {}
