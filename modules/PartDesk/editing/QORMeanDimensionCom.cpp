// Sets the toleranced dimensions of the part that is worked in to the middle of their tolerances; the next time it sets
// them back. It never updates the part.
#include "PartDesk/editing/QORMeanDimension.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/workshops/QORIUIActivate.h"
#include "commands/workshops/factory.h"
#include "features/QORIRedrawEvent.h"
#include "panels/QORDlgNotify.h"
#include "panels/main_window.h"

class QORMeanDimensionCom : public QORStateCommand {
 public:
  QORMeanDimensionCom() : QORStateCommand("QORMeanDimensionCom") {}

  void BuildGraph() override {
    AddTransition(GetInitialState(), nullptr, nullptr, Action(&QORMeanDimensionCom::Resize));
  }

 private:
  void Resize(void*);
  void ComputeMean();
  void ComputeNominal();
  void RefreshRelations();

  QORMeanDimension dimensions;
};
QOR_COMMAND(QORMeanDimensionCom)

static void ShowMeanDimensionMessage(const QORUnicodeString& text, unsigned long style) {
  qor::ShowBox(" ", style, text, "Mean Dimension");
}

void QORMeanDimensionCom::Resize(void*) {
  QORISpecObject_var part = qor::Take(QORMMUIServices::UIActivePath().Search(QORIUIActivate::ClassId()));
  if (!part) return;
  if (dimensions.SetPart(part) != S_OK)
    return ShowMeanDimensionMessage("Impossible initialization.", QORDlgNotify::Error);
  int exists = 0;
  if (dimensions.ExistDesignTable(exists) != S_OK && exists)
    return ShowMeanDimensionMessage("Internal error while searching previous mean dimension table.",
                                    QORDlgNotify::Error);
  if (exists)
    ComputeNominal();
  else
    ComputeMean();
}

void QORMeanDimensionCom::RefreshRelations() {
  QORISpecObject_var set;
  if (dimensions.GetRelationSet(set) != S_OK) return;
  if (QORIRedrawEvent_var shown = set) shown->Redraw();
}

void QORMeanDimensionCom::ComputeMean() {
  int count = 0;
  QORListValQORICkeParm_var blocking;
  if (dimensions.ResizeAtMean(count, blocking, 0.5) != S_OK) {
    ExecuteUndoAtEnd();  // else formulas stay off, and no table tells which
    return ShowMeanDimensionMessage("Internal error in mean dimensions computation.", QORDlgNotify::Error);
  }
  if (blocking.Size())
    return ShowMeanDimensionMessage(
        QORUnicodeString("Parameter ") + blocking[1]->ShownName() +
            " cannot be modified because it is set by a relation \n"
            "that cannot be deactivated or because this relation activity is involved in another relation.\n"
            "The parameter can be modified only if this relation can be deactivated.",
        QORDlgNotify::Error);
  if (!count) return ShowMeanDimensionMessage("No toleranced parameter found.", QORDlgNotify::Information);
  RefreshRelations();
  dimensions.DumpDesignTable("Mean dimensions");
  ShowMeanDimensionMessage("Mean dimensions successfully computed. Please update the part.", QORDlgNotify::Information);
}

void QORMeanDimensionCom::ComputeNominal() {
  dimensions.DumpDesignTable("Previous mean dimensions");
  ShowMeanDimensionMessage("Previous mean dimensions was computed.\nThe part will be resized to nominal dimensions.",
                           QORDlgNotify::Information);
  if (dimensions.ResizeAtNominal() != S_OK)
    return ShowMeanDimensionMessage("Internal error in nominal dimensions computation.", QORDlgNotify::Error);
  RefreshRelations();
  ShowMeanDimensionMessage("Nominal dimensions successfully computed. Please update the part.",
                           QORDlgNotify::Information);
}
