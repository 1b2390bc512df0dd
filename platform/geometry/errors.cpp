#include "geometry/errors.h"

QOR_ERROR_TABLE(QORGeometryInputError, "QORGeometricObjects",
                QOR_ERROR_TEXT(0x20001, "GeometricInput", "Geometric input", "{s1}"))
QOR_ERROR_TABLE(QORBasicTopInputError, "QORBasicTopologicalOpe",
                QOR_ERROR_TEXT(0x20001, "TopologicalInput", "Topological input", "{s1}"))
QOR_ERROR_TABLE(QOROperatorError, "QORGeometricOperators",
                QOR_ERROR_TEXT(0x20001, "GeometricOperation", "Geometric operation", "{s1}"))
QOR_ERROR_TABLE(QORTopObjInternalError, "QORTopologicalObjects",
                QOR_ERROR_TEXT(0x20001, "ForeignCell", "Topology", "The body does not hold this cell."))

namespace qor {
template <class Error>
[[noreturn]] static void RaiseWith(const char* what, std::source_location at) {
  auto* error = new Error(0x20001);
  error->SetParameters(1, what);
  Raise(error, at);
}

void RaiseInput(const char* what, std::source_location at) { RaiseWith<QORGeometryInputError>(what, at); }

void RaiseOperand(const char* what, std::source_location at) { RaiseWith<QORBasicTopInputError>(what, at); }

void RaiseOperator(const char* what, std::source_location at) { RaiseWith<QOROperatorError>(what, at); }

void RaiseForeignCell(std::source_location at) { Raise(new QORTopObjInternalError(0x20001), at); }
}  // namespace qor
