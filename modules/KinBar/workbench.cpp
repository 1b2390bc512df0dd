// The workbench in which people join products to mechanisms.
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdWorkbench.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/workshops/QORIPrdWorkshopConfiguration.h"

class QORSiKiHeader : public QORCommandHeader {
  QOR_CLASS(QORSiKiHeader, QORCommandHeader)
  static constexpr bool CreatedByName = false;
  using QORCommandHeader::QORCommandHeader;

  QORCommandHeader* Clone() override { return new QORSiKiHeader(*this); }
};
QOR_REGISTER(QORSiKiHeader, Implementation, "KinBar")

class QORSiKiWorkbench : public qor::Answers<qor::Object, QORIPrdWorkshopConfiguration> {
  QOR_CLASS(QORSiKiWorkbench, QORBaseUnknown)

  void CreateCommands() override {
    for (auto [identifier, command] : commands) new QORSiKiHeader(identifier, "LinkageSim", command);
  }

  // What stands in the workbench itself is in its menu.
  QORCmdWorkbench* CreateWorkbench() override {
    auto* workbench = new QORCmdWorkbench("KinCfg");
    auto* bar = new QORCmdContainer("Mechanisms");
    bar->AddView(1, 3);
    for (QORCmdContainer* container : {bar, static_cast<QORCmdContainer*>(workbench)})
      for (auto [identifier, command] : commands) container->AddChild(new QORCmdStarter(identifier));
    workbench->AddChild(bar);
    return workbench;
  }

 private:
  static constexpr std::pair<const char*, const char*> commands[] = {
      {"CreateMechanism", "QORSiMechanismBuilder"}, {"CreateFixPart", "QORSiFixPartBuilder"},
      {"NewRevolute", "QORSiJointRevoluteBuilder"}, {"NewPrismatic", "QORSiJointPrismaticBuilder"},
      {"NewActuator", "QORSiJointActuatorBuilder"}, {"NewSpherical", "QORSiJointSphericalBuilder"},
      {"NewPlanar", "QORSiJointPlanarBuilder"},     {"NewRigid", "QORSiJointRigidBuilder"}};
};
QOR_REGISTER(QORSiKiWorkbench, DataExtension, "KinBar", "QORApplicationFrame")
QOR_ANSWERS(QORSiKiWorkbench, QORIPrdWorkshopConfiguration)
