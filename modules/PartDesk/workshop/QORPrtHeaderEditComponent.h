#pragma once
// Stands in a menu for what can be edited of a feature: one item for each component.
#include "commands/headers/QORCmdStarterRep.h"
#include "commands/headers/QORCommandHeader.h"
#include "features/QORISpecObject.h"

class QORPrtHeaderEditComponent : public QORCommandHeader {
 public:
  using QORCommandHeader::QORCommandHeader;

  void SetFeature(const QORISpecObject_var& given) { feature = given; }

  QORString GetResourceFile(int level) override;
  QORString GetFW() override;
  void CreateMenuRep(QORCmdStarter* starter, QORDialog* dialog) override;
  void DestroyMenuRep(QORCmdStarter* starter) override;

 private:
  QORISpecObject_var feature;
};

class QORPrtEditComponentRep : public QORCmdStarterRep {
 public:
  QORPrtEditComponentRep(QORCmdStarter* starter, QORDialog* dialog, QORCommandHeader* header,
                         const QORISpecObject_var& feature);
  ~QORPrtEditComponentRep() override;
  void Build() override;

 private:
  void OnItem(QORCommand*, QORNotification*, void* position);

  QORListValQORBaseUnknown_var components;
  std::vector<qor::Weak<QORCommand>> items;
};
