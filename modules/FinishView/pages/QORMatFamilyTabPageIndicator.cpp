#include "FinishView/pages/QORMatFamilyTabPageIndicator.h"

#include "FinishView/pages/QORMatFamilyTabPage.h"
#include "FinishView/shared/picked_material.h"

QOR_REGISTER(QORMatFamilyTabPageIndicator, Implementation, "MaterialUI")

QORMatFamilyTabPageIndicator::QORMatFamilyTabPageIndicator(QORMatFamilyTabPage* page, const QORString& name,
                                                           QOR2DViewpoint* viewpoint, bool inWindow)
    : QOR2DIndicator(page, name, viewpoint, 1, 1), page(page), inWindow(inWindow) {}

QORBaseUnknown* QORMatFamilyTabPageIndicator::SendCommandSpecificObject(const char* className,
                                                                        QORNotification* notification) {
  QORBaseUnknown* found = QOR2DIndicator::SendCommandSpecificObject(className, notification);
  if (found || !(QORString(className) == QORPathElement::ClassName())) return found;
  QORPathElement_var path = materials::PathTo(qor::Take(page->GetFamily()));
  path->AddRef();
  return path;
}
