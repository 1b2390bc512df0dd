// How a constraint reacts when its values or elements change.
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/constraints/feature/QORMfCst.h"
#include "PartKernel/interfaces/QORIMechanicalMethods.h"
#include "PartKernel/solving/blocs/QORMfDrag.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/documents/QORExtensionAdapter.h"
#include "features/notices/edited_object.h"
#include "features/notices/notices.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "knowledge/outside/QORISketch.h"
#include "system/errors.h"

class QORMfCstMethods : public qor::Answers<QORExtensionAdapter, QORIMechanicalMethods> {
  QOR_CLASS(QORMfCstMethods, QORExtensionAdapter)

  void WhenCstCreated(const char*, void*, QORNotification*, void*, long) override { TracedCall call("WhenCstCreated"); }

  void WhenCstDeleted(const char*, void*, QORNotification*, void*, long) override { TracedCall call("WhenCstDeleted"); }

  void WhenCstModified(const char*, void*, QORNotification*, void*, long) override {
    TracedCall call("WhenCstModified");
  }

  void WhenLiteralModified(const char*, void*, QORNotification*, void* constraint, long) override;
  void WhenVisuLiteralModified(const char*, void*, QORNotification*, void* constraint, long) override;
  void WhenGeometryModified(const char*, void*, QORNotification* notice, void* constraint, long) override;
};
QOR_REGISTER(QORMfCstMethods, DataExtension, "RidadudovaZavuzaz", "Constraint")
QOR_ANSWERS(QORMfCstMethods, QORIMechanicalMethods)

static QORMfCst* ConstraintBehind(void* subscriberData) { return CstOf(static_cast<QORBaseUnknown*>(subscriberData)); }

// False when the constraint has lost its mode.
static bool ReadMode(QORMfCst& constraint, QORUnicodeString& mode) {
  QORError* error = qor::Guard([&] { mode = constraint.GetCstMode(); });
  if (error) Flush(error);
  return !error;
}

// The value of a measuring constraint only says what was measured.
static void TellIfDriving(QORMfCst& constraint) {
  QORUnicodeString mode;
  if (ReadMode(constraint, mode) && mode == QORCstVal_Mode_Constrained) constraint.DispatchModify(1);
}

void QORMfCstMethods::WhenVisuLiteralModified(const char*, void*, QORNotification*, void* data, long) {
  TracedCall call("WhenVisuLiteralModified");
  if (QORMfCst* constraint = ConstraintBehind(data)) TellIfDriving(*constraint);
}

void QORMfCstMethods::WhenLiteralModified(const char*, void*, QORNotification*, void* data, long) {
  TracedCall call("WhenLiteralModified");
  QORMfCst* constraint = ConstraintBehind(data);
  if (!constraint) return;
  if (constraint->IsSubTypeOf("ConstraintDYS")) {
    constraint->UpdateDYSConstraint();
    if (QORISketch_var(qor::GetEditedObject())) return;
  }
  TellIfDriving(*constraint);
}

void QORMfCstMethods::WhenGeometryModified(const char*, void*, QORNotification* notification, void* data, long) {
  TracedCall call("WhenGeometryModified");
  QORMfCst* constraint = ConstraintBehind(data);
  if (!constraint) return;
  constraint->SetQuickMode(0);

  auto* notice = dynamic_cast<QORModify*>(notification);
  if (!notice || dynamic_cast<QORModifyAttribut*>(notice) || notice->GetInterfaceIID() == IID_QORI2DProperties)
    return QORMfStatic::TraceCst("WhenGeometryModified another event", 0);
  QORISpecObject_var changed = notice->GetObject();
  if (changed && changed->IsSubTypeOf("Constraint")) return;

  QORUnicodeString mode;
  if (!ReadMode(*constraint, mode)) return;
  if (QORMfDrag::DragModeIsOn() && mode != QORCstVal_Mode_Measured)
    QORMfDrag::ModifiedCst(constraint->GetImpl());
  else
    constraint->DispatchModify(1);
}
