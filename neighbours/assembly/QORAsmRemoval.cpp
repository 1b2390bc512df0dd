// A component takes the constraints along that join it to others, also when it moves to another assembly. Parts that
// were drawn as that component go on following their sources.
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "features/documents/QORDocument.h"
#include "features/notices/edited_object.h"
#include "features/paths/QORPathElement.h"
#include "features/records/QORSpecObjectExt.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/assembly/losses.h"
#include "products/QORIMove.h"
#include "products/successors.h"

using products::Feature;

class QORAsmRemoval : public QORSpecObjectExt {
  QOR_CLASS(QORAsmRemoval, QORSpecObjectExt)

  void remove(int closing) override {
    if (Feature* record = closing ? nullptr : products::RecordOf(GetImpl())) {
      products::NoteDeletion(*record, FindEditedDocument());
      products::FindStandIns(*record, neighbours::ListHeldAlike);
      neighbours::NoteJointsOf(GetImpl());
    }
    QORIBloc_var component = GetImpl(), reference = closing || !component ? nullptr : component->GetFatherBloc();
    for (const QORICst_var constraint : reference ? reference->ListCsts() : QORListValQORBaseUnknown_var())
      if (constraint && Joins(constraint, component)) {
        neighbours::NoteLoss(constraint, true);
        RemoveFromAssembly(constraint);
      }
    QORSpecObjectExt::remove(closing);
  }

 private:
  // Where people delete it, maybe an assembly around the one that loses it.
  static QORDocument* FindEditedDocument() {
    for (const QORPathElement_var selected : qor::GetSelection()) {
      QORPathElement path(selected.Get());
      path.InitToTopElement();
      if (QORBaseUnknown* top = path.NextChildElement()) return QORDocument::Of(top);
    }
    return nullptr;
  }

  static bool Joins(const QORICst_var& constraint, const QORBaseUnknown_var& component) {
    for (const QORBaseUnknown_var& element : constraint->GetElements())
      if (qor::MovablesOf(element).Locate(component)) return true;
    return false;
  }
};
QOR_REGISTER(QORAsmRemoval, DataExtension, "QORAssembly", "ASMPRODUCT")
QOR_ANSWERS(QORAsmRemoval, LifeCycleObject)
