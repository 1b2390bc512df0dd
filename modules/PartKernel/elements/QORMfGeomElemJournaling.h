#pragma once
// The name under which scripts speak of an element: that of its master or support comes first.
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "naming/QORIJournalingSpec.h"

class QORMfGeomElemJournaling : public qor::Answers<QORMfGeometricalElement, QORIJournalingSpec> {
  QOR_CLASS(QORMfGeomElemJournaling, QORMfGeometricalElement)
  HRESULT GetJournalingName(QORUnicodeString& name) override;
};
