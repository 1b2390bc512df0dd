// The bloc feature: groups geometry and other blocs that no feature of the model holds together. It is a bloc like any
// other feature, and moves by moving its children.
#include "PartKernel/catalog/QORCstSpecDefs.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/solving/blocs/QORMfMFBlocPRT.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "products/QORIMove.h"

class QORMfBlocBloc : public qor::Answers<QORMfMFBlocPRT, QORIMove> {
  QOR_CLASS(QORMfBlocBloc, QORMfMFBlocPRT)

  void Move(const QORMathTransformation& motion) override {
    TracedCall call("Move");
    for (const QORIMove_var child : ListBlocs())
      if (child) child->Move(motion);
  }

  QORListValQORBaseUnknown_var GetMovable() override {
    TracedCall call("GetMovable");
    return {GetImpl()};
  }

  void remove(int closing) override {
    TracedCall call("remove");
    UnsetFatherBloc();
    QORMfMFBlocPRT::remove(closing);
  }

  void Dump(int level) override;

 private:
  void DumpChildren();
};
QOR_REGISTER(QORMfBlocBloc, DataExtension, "RidadudovaZavuzaz", "Bloc")
QOR_ANSWERS(QORMfBlocBloc, QORISpecObject)
QOR_ANSWERS(QORMfBlocBloc, LifeCycleObject)
QOR_ANSWERS(QORMfBlocBloc, QORIMove)
QOR_ANSWERS(QORMfBlocBloc, QORIBloc)
QOR_ANSWERS(QORMfBlocBloc, QORIDump)

static QORUnicodeString NameAndState(const QORIBloc_var& bloc) {
  return QORUnicodeString(QORMfStatic::GetTraceName(bloc)) + QORFStringBlocFix(bloc);
}

void QORMfBlocBloc::Dump(int level) {
  QORMfStatic::SetTraceCstOff();
  if (level == 0) {
    QORMfTrace::trace << NameAndState(GetImpl());
  } else if (level >= 10) {
    QORFDumpBloc(GetImpl(), level);
  } else {
    DumpChildren();
  }
  QORMfStatic::SetTraceCstOn();
}

void QORMfBlocBloc::DumpChildren() {
  QORMfTrace& out = QORMfTrace::trace;
  out << endl << enter << "Bloc " << NameAndState(GetImpl()) << endl;
  if (QORIBloc_var father = GetFatherBloc()) out << "father: " << NameAndState(father) << endl;
  int number = 0;
  for (const QORIBloc_var child : ListBlocs()) out << ++number << ": " << NameAndState(child) << endl;
  out << leave << "Bloc " << QORMfStatic::GetTraceName(GetImpl()).CastToCharPtr() << endl << endl;
}
