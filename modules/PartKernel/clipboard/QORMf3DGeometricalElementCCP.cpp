#include "PartKernel/clipboard/QORMf3DGeometricalElementCCP.h"

QOR_REGISTER(QORMf3DGeometricalElementCCP, DataExtension, "RidadudovaZavuzaz", "GeometricalElement3D")
QOR_ANSWERS(QORMf3DGeometricalElementCCP, QORICutAndPastable)

int QORMf3DGeometricalElementCCP::BoundaryExtract(QORListValQORBaseUnknown_var& boundary,
                                                  const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  if (!format || !format->IsNamed("QORPrtResult")) return QORMfCCP::BoundaryExtract(boundary, objects, format);
  boundary.RemoveAll();
  return 0;
}
