// Bodies that features have of their own: on selected cells of another body, or on one point, curve or surface.
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/brep/body_errors.h"
#include "PartKernel/errors/mf_assert.h"
#include "geometry/QORCell.h"
#include "geometry/QORCurve.h"
#include "geometry/QORSurface.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/operators/QORGeoToTopOperator.h"

// The side on which the material of the source body lies; 0 when that cannot be told: neighbours then agree by
// themselves.
static int SideOfMaterial(const QORCell_var& face, const QORBody_var& source) {
  QORListVal<QORBoundedCell> volumes = face->bounded(source);
  return volumes.Size() == 1 && volumes[1].side != QORBoundedCell::BothSides ? volumes[1].side : 0;
}

static QORBody_var BuildBody(const QORGeoFactory_var& factory, const QORBody_var& source,
                             const QORMfTopoServices::Cells& cells, const QORRawCollint& given) {
  enum { Edge = 1, Face = 2 };

  QORBody_var body;
  if (!cells.Size()) return body;
  QORCell_var first = cells[1];
  MfAssert(first, "!!firstCell");
  int dimension = first->GetDimension();
  QORListPtrQORCell kept;
  QORRawCollint orientations;
  for (int i = 1; i <= cells.Size(); ++i) {
    QORCell_var cell = cells[i];
    if (!cell) continue;
    MfAssert(cell->GetDimension() == dimension, "initialCell->GetDimension() == dimension");
    kept.Append(cell);
    orientations.Append(source && dimension == Face              ? SideOfMaterial(cell, source)
                        : dimension == Edge && i <= given.Size() ? given[i]
                                                                 : 0);
  }
  QORTopBodyTools::BuildBody(factory, kept, orientations, body);
  return body;
}

QORBody_var QORMfTopoServices::CreateInternalBody(const QORGeoFactory_var& factory, const QORBody_var& source,
                                                  const Cells& cells, const QORRawCollint& orientations,
                                                  int& labelCode) {
  labelCode = 0;  // the cells given are always the ones built
  QORBody_var body;
  QORError* error = qor::Guard([&] { body = BuildBody(factory, source, cells, orientations); });
  if (!error) return body;
  TellBodyError("erreur dans BuildBody Topologique", error);
  qor::Raise(error);
}

QORBody_var QORMfTopoServices::CreateInternalBody(const QORGeoFactory_var& factory, const QORBody_var& source,
                                                  const Cells& cells) {
  int labelCode;
  return CreateInternalBody(factory, source, cells, {}, labelCode);
}

QORBody_var QORMfTopoServices::CreateInternalBody(const QORGeoFactory_var& factory, const QORGeometry_var& geometry) {
  MfAssert(factory, "!!geoFactory");
  MfAssert(geometry, "!!geometry");
  QORBody_var body;
  if (QORSurface_var surface = geometry)
    body = QORSkinOperator(factory, surface).GetResult();
  else if (QORCurve_var curve = geometry)
    body = QORWireOperator(factory, curve).GetResult();
  else if (QORPoint_var point = geometry)
    body = QORVertexOperator(factory, point).GetResult();
  MfAssert(body, "!!body");
  body->freeze();
  return body;
}
