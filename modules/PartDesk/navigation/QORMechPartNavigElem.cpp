// The node of a part in the tree.
#include "PartDesk/services/QORMMUIServices.h"
#include "tree/QORNodeExtension.h"

// A node that is locked stands for a part of which only the picture is there: nothing in it can be edited.
class QORMechPartNavigElem : public QORNodeExtension {
  QOR_CLASS(QORMechPartNavigElem, QORNodeExtension)

  void ProcessAfterAction() override {
    QORBaseUnknown* active = QORMMUIServices::UIActiveObject();
    if (Node().IsLocked() && !(active && active->IsEqual(Node().GetReference()))) return;
    QORNodeExtension::ProcessAfterAction();
  }
};
QOR_REGISTER(QORMechPartNavigElem, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart_node")
QOR_ANSWERS(QORMechPartNavigElem, QORINavigElement)
