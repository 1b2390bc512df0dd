// Constraints of products are those of parts, with connectors as their elements. A joint that loses one is incomplete.
#include <algorithm>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/constraints/feature/QORMfCstPRT.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "commands/history/turn.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/assembly/losses.h"

class QORAsmCst : public QORMfCstPRT {
  QOR_CLASS(QORAsmCst, QORMfCstPRT)

  void remove(int closing) override {
    const bool hasFailed = !closing && QORIUpdateError_var(GetImpl())->TestExistingUpdateError();
    const QORIBloc_var assembly = GetFather();
    if (!closing) neighbours::NoteLoss(GetImpl(), false);
    QORMfCstPRT::remove(closing);
    if (hasFailed) qor::Turn::Get().Soon([assembly] { EndFailure(assembly); });
  }

  void Restore() override {
    QORMfCstPRT::Restore();
    KeptErrors::Restore(GetImpl());
  }

  void SetCstAttrValue(const QORUnicodeString& name, const QORUnicodeString& value, int notify) override {
    if (name == QORCstAttr_Orientation) ForgetGuess(GetImpl());
    QORMfCstPRT::SetCstAttrValue(name, value, notify);
  }

  // Who deletes the constraint that contradicted others leaves nothing to update.
  static void EndFailure(const QORIBloc_var& assembly) {
    if (!assembly || assembly->IsNull() || std::ranges::any_of(assembly->ListCsts(), neighbours::IsViolated)) return;
    qor::Guarded([&] { QORISpecObject_var(assembly)->Update(nullptr); });
  }
};
QOR_REGISTER(QORAsmCst, DataExtension, "QORAssembly", "ConstraintASM")
QOR_ANSWERS(QORAsmCst, QORISpecObject)
QOR_ANSWERS(QORAsmCst, LifeCycleObject)
QOR_ANSWERS(QORAsmCst, QORICst)
QOR_ANSWERS(QORAsmCst, QORIDump)
QOR_ANSWERS(QORAsmCst, QORIParmRestore)
