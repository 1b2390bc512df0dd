// Opens the parameters of all selected objects that have some to edit. People are told which have none.
#include "PartDesk/interfaces/QORIEditParm.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/selection/QORCSO.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "system/catalogs.h"

class QOREditParmCom : public QORCommand {
 public:
  QOREditParmCom() : QORCommand(nullptr, "QOREditParmCom", QORCommandMode(3)) {
    QORFrmEditor* editor = QORMMUIServices::Editor();
    for (int i = 1; editor && i <= editor->GetCSO()->GetSize(); ++i) {
      auto* path = dynamic_cast<QORPathElement*>((*editor->GetCSO())[i]->GetImpl());
      if (!path) continue;
      if (QORIEditParm_var parameters = qor::Take(path->Search(QORIEditParm::ClassId())))
        parameters->Activate(path);
      else
        TellNone(qor::AliasOf(path->GetLeafElement()));
    }
    RequestDelayedDestruction();
  }

 private:
  static void TellNone(const QORUnicodeString& name) {
    qor::TellUser(QORMsgCatalog::BuildMessage("DrawShapeParmCommand", "None", &name, 1));
  }
};
QOR_COMMAND(QOREditParmCom)
