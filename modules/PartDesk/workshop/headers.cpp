#include "PartDesk/workshop/headers.h"

#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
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

// What is selected is mostly a path. Of several objects, the command takes those that suit.
static bool HasSuiting(QORCSO& cso, const QORMuiInterfaceFilter& filter) {
  for (int i = 1; i <= cso.GetSize(); ++i) {
    auto* path = dynamic_cast<QORPathElement*>(cso[i]->GetImpl());
    if (filter.FindInPath(path ? *path : QORPathElement(cso[i]))) return true;
  }
  return false;
}

void QORPrtHeaderCSOInterface::CheckCSO(QORCSO* cso) { Offer(*this, !cso || Suits(*cso)); }

bool QORPrtHeaderCSOInterface::Suits(QORCSO& cso) const {
  if (!cso.GetSize() || (cso.GetSize() > 1 && !multi)) return false;
  if (filter) return HasSuiting(cso, *filter);
  if (cso.GetSize() > 1) return true;
  QORBaseUnknown_var feature = QORMMUICSOAnalyse(&cso).Search(QORISpecObject::ClassId());
  void* face = nullptr;
  if (!feature) return true;
  if (feature->QueryInterface(interfaceId, &face) != S_OK) return false;
  static_cast<QORBaseUnknown*>(face)->Release();
  return true;
}

bool QORPrtCSOHeader::Suits(QORCSO& cso) const {
  QORISpecObject_var worked = qor::Take(QORMMUIServices::UIActivePath().Search(QORIPrtPart::ClassId())),
                     feature = QORMMUICSOAnalyse(&cso).Search(QORISpecObject::ClassId()),
                     part = feature ? qor::PartOf(feature) : nullptr;
  bool isElsewhere = worked && part && !(worked == part);
  return !isElsewhere && QORPrtHeaderCSOInterface::Suits(cso);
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
