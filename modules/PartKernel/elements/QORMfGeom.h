#pragma once
// Features that carry geometry: access to it, and how constraints between products see it.
#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfGeom.h"
#include "products/QORIConnector.h"

class QORMfGeom : public qor::Answers<QORMfMechanicalFeature, QORIMfGeom, QORIConnector> {
  QOR_CLASS(QORMfGeom, QORMfMechanicalFeature)
  void SearchByName(const QORUnicodeString& name, QORListValQORISpecObject_var& found) override;  // only itself

  // The results that are geometry; of a B-Rep feature what its cells lie on. A lost selection has none.
  void GetQORGeometry(QORListValQORBaseUnknown_var* geometries) override;
  QORGeometry_var GetQORGeometry() override;  // the first

  QORIConnectable_var GiveAssociatedConnectable() override;  // the father

  void SetConnectorElement(const QORILinkableObject_var&) override {}

  QORUnicodeString GiveConnectorType() override;

  QORListValQORBaseUnknown_var* ListConnections() override { return nullptr; }

  QORListValQORBaseUnknown_var* ListFamilies() override { return nullptr; }

  QORMathTransformation* GiveContext() override;
  QORListValQORBaseUnknown_var Evaluate(const char* interfaceName, QORMathTransformation* place) override;
  QORILinkableObject_var GiveReferenceObject() override;
};
