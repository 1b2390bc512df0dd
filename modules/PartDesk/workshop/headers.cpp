#include "PartDesk/workshop/headers.h"

#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartKernel/interfaces/QORICstElement.h"
#include "commands/selection/QORCSO.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DWFGeometry.h"

QOR_REGISTER(QORPrtDefaultHeader, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORPrtHeaderCSOInterface, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORPrtCSOHeader, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORPrtBidonHeaderCSOInterface, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORPrtHeaderWithCSO, Implementation, "RidadudovaZavuzazUI")

static void Offer(QORCommandHeader& header, bool available) {
  available ? header.BecomeAvailable() : header.BecomeUnavailable();
}

// What is selected is mostly a path.
static QORPathElement PathOfFirst(QORCSO& cso) {
  auto* path = dynamic_cast<QORPathElement*>(cso[1]->GetImpl());
  return path ? *path : QORPathElement(cso[1]);
}

void QORPrtHeaderCSOInterface::CheckCSO(QORCSO* cso) { Offer(*this, !cso || Suits(*cso)); }

bool QORPrtHeaderCSOInterface::Suits(QORCSO& cso) const {
  if (cso.GetSize() != 1) return cso.GetSize() > 1 && multi;
  if (filter) return filter->FindInPath(PathOfFirst(cso)) != nullptr;
  QORBaseUnknown_var feature = QORMMUICSOAnalyse(&cso).Search(QORISpecObject::ClassId());
  void* face = nullptr;
  if (!feature) return true;
  if (feature->QueryInterface(interfaceId, &face) != S_OK) return false;
  static_cast<QORBaseUnknown*>(face)->Release();
  return true;
}

QORString QORPrtBidonHeaderCSOInterface::GetResourceFile(int level) {
  return level > 0 ? QORCommandHeader::GetResourceFile(level) : QORString(QORPrtHeaderCSOInterface::ClassName());
}

void QORPrtHeaderWithCSO::CheckCSO(QORCSO* cso) { Offer(*this, cso && Count(*cso) >= minimum); }

int QORPrtHeaderWithCSO::Count(QORCSO& cso) const { return cso.GetSize(); }

int QORPrtCstHeaderWithCSO::Count(QORCSO& cso) const {
  if (cso.GetSize() != 1 || mode != ChecksOne) return cso.GetSize();
  QORICstElement_var element = cso.Search(1, QORICstElement::ClassName());
  if (!element || QORI2DWFGeometry_var(element)) return 0;
  return element->ValidElement() > MeasuredOnly;
}
