// Makes one empty mechanism.
#include "LinkageSim/checks/SimuTrace.h"
#include "commands/dialogs/QORDialogState.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/workshops/factory.h"
#include "neighbours/kinematics/mechanisms.h"

class QORSiMechanismBuilder : public QORStateCommand {
  QOR_CLASS(QORSiMechanismBuilder, QORStateCommand)

  QORSiMechanismBuilder() : QORStateCommand(NewMechCommandInit()) {}

  void BuildGraph() override {
    SimuTrace trace("QORSiMechanismBuilder", "BuildGraph");
    SelectAlone(nullptr);
    AddTransition(GetInitialState("Creating Mechanism"), nullptr, nullptr, Action(&QORSiMechanismBuilder::Create));
  }

  virtual unsigned char Create(void*) {
    SimuTrace trace("QORSiMechanismBuilder", "Create");
    CreateOneMechanism();
    return 1;
  }

 private:
  static QORCommandMode NewMechCommandInit() {
    InitKinContainers();
    return QORCommandExclusive;
  }
};
QOR_REGISTER(QORSiMechanismBuilder, Implementation, "Mechanisms")
QOR_COMMAND(QORSiMechanismBuilder)
