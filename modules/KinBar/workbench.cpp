// The workbench in which people join products to mechanisms.
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdWorkbench.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/workshops/QORIPrdWorkshopConfiguration.h"
#include "features/documents/QORDocument.h"
#include "products/services.h"

// A part has no components to join, and shows no mechanisms.
class QORSiKiHeader : public QORCommandHeaderWithCSO {
  QOR_CLASS(QORSiKiHeader, QORCommandHeaderWithCSO)
  static constexpr bool CreatedByName = false;
  using QORCommandHeaderWithCSO::QORCommandHeaderWithCSO;

  QORCommandHeader* Clone() override { return new QORSiKiHeader(*this); }

  void CheckCSO(QORCSO*) override {
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    QORIProduct_var root = editor ? VMKGiveDocRootProduct(QORBaseUnknown_var(editor->GetDocument())) : nullptr;
    root && !root->ContentOf(0) ? BecomeAvailable() : BecomeUnavailable();
  }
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
