#pragma once
// Empty space on the page of a family stands for the family.
#include "scene/QOR2DIndicator.h"

class QORMatFamilyTabPage;

class QORMatFamilyTabPageIndicator : public QOR2DIndicator {
  QOR_CLASS(QORMatFamilyTabPageIndicator, QOR2DIndicator)
  static constexpr bool CreatedByName = false;

  QORMatFamilyTabPageIndicator(QORMatFamilyTabPage* page, const QORString& name, QOR2DViewpoint* viewpoint,
                               bool inWindow);
  QORBaseUnknown* SendCommandSpecificObject(const char* className, QORNotification*) override;

  bool OnlyNamesSpace() const override { return inWindow; }

 private:
  QORMatFamilyTabPage* page;
  bool inWindow;
};
