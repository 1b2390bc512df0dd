#include "PartKernel/elements/QORMfGeom.h"

#include <memory>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "features/QORIConnectable.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORGeometryTmp.h"
#include "naming/QORReportErrors.h"

QOR_REGISTER(QORMfGeom, DataExtension, "RidadudovaZavuzaz", "GeometricalData")
QOR_ANSWERS(QORMfGeom, QORIMfGeom)
QOR_ANSWERS(QORMfGeom, QORIMechanicalFeature)
QOR_ANSWERS(QORMfGeom, QORIConnector)

void QORMfGeom::SearchByName(const QORUnicodeString& name, QORListValQORISpecObject_var& found) {
  if (GetName() == name) found.Append(GetImpl());
}

// --- Geometry ---

// Null for a selection that is lost.
static std::unique_ptr<QORListValQORBaseUnknown_var> ResultsOf(const QORISpecObject_var& feature) {
  std::unique_ptr<QORListValQORBaseUnknown_var> results;
  QORError* error = qor::Guard([&] { results.reset(feature->GetImplementationValue("QORBaseUnknown")); });
  if (error && !error->IsAKindOf(QORReportConnexityError::ClassName())) qor::Raise(error);
  Flush(error);
  return results;
}

void QORMfGeom::GetQORGeometry(QORListValQORBaseUnknown_var* geometries) {
  MfAssert(geometries, "geometries");
  auto results = ResultsOf(GetImpl());
  if (!results) return;
  auto need = [](const QORBaseUnknown_var& found, const QORUnicodeString& text) {
    if (!found) qor::Raise(new QORMfErrInternalError(text));
  };
  bool isSelection = bool(QORIMfBRep_var(GetImpl()));
  for (const QORBaseUnknown_var& result : *results) {
    QORGeometry_var geometry = result;
    if (isSelection) {
      QORCell_var cell = result;
      need(cell, GetName() + " not a valid BRep feature ");
      geometry = QORMfTopoServices::GetCellGeometry(cell);
      need(geometry, "Invalid geometry associated to BRep feature  " + GetName());
    }
    need(geometry, "Invalid geometry associated to feature  " + GetName());
    geometries->Append(geometry);
  }
}

QORGeometry_var QORMfGeom::GetQORGeometry() {
  QORListValQORBaseUnknown_var geometries;
  QORIMfGeom_var(GetImpl())->GetQORGeometry(&geometries);
  return geometries.First();
}

// --- As a connector ---

QORIConnectable_var QORMfGeom::GiveAssociatedConnectable() { return GetFather(); }

QORUnicodeString QORMfGeom::GiveConnectorType() { return GetType(); }

QORMathTransformation* QORMfGeom::GiveContext() { return new QORMathTransformation; }

QORListValQORBaseUnknown_var QORMfGeom::Evaluate(const char* interfaceName, QORMathTransformation* place) {
  if (!place) qor::Raise(new QORMfErrInternalError("Matrice is Null"));
  QORIMfGeom_var element = GetImpl();
  QORGeometry_var geometry = element ? element->GetQORGeometry() : nullptr;
  // Asked through the feature, the geometry still knows whose it is.
  if (QORGeometry_var own = GetImpl()) geometry = own;
  if (!geometry || QORBody_var(geometry)) return {};
  QORBaseUnknown_var shown = qor::Take(GetInstance(geometry, *place));
  QORBaseUnknown_var answered = shown ? qor::Take(shown->QueryInterface(interfaceName)) : nullptr;
  return answered ? QORListValQORBaseUnknown_var{answered} : QORListValQORBaseUnknown_var();
}

// Asking for the geometry lets the feature answer as it.
QORILinkableObject_var QORMfGeom::GiveReferenceObject() {
  GetQORGeometry();
  return GetImpl();
}
