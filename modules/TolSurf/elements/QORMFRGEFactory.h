#pragma once
// Makes classified surfaces in the container that it extends.
#include "PartFacets/interfaces/QORIRGE.h"
#include "PartKernel/interfaces/QORIRGEFactory.h"
#include "features/QORISpecObject.h"

QOR_DECLARE(QORIHSXFactory)

class QORMFRGEFactory : public qor::Answers<qor::Object, QORIRGEFactory> {
  QOR_CLASS(QORMFRGEFactory, QORBaseUnknown)
  QORMFRGEFactory();

  // One that owns new points, lines and planes.
  HRESULT CreateRGE(QORMathRGE& math, QORIRGE_var& rge) override;
  // Takes several as one. A single one is answered itself.
  HRESULT CreateRGE(QORListValQORBaseUnknown_var& rges, QORIRGE_var& rge) override;
  HRESULT CreateRGE(QORIRGE_var& rge1, QORIRGE_var& rge2, QORIRGE_var& rge12) override;
  // For a selected face, which it takes over, or for a geometric feature. One that has its surface gets no other.
  HRESULT CreateRGE(QORBaseUnknown_var& geometry, QORIRGE_var& rge) override;

  // From elements of which some may be empty; it owns them or refers to them.
  HRESULT CreateRGE(QORPoint_var& point, QORLine_var& line, QORPlane_var& plane, QORIRGE_var& rge, int owned);

 private:
  QORIHSXFactory_var GetShapeFactory();
};
