// Lists the features of a container in the trace.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORExtensionAdapter.h"

class QORMfDump : public qor::Answers<QORExtensionAdapter, QORIDump> {
  QOR_CLASS(QORMfDump, QORExtensionAdapter)
  void Dump(int level) override;
};
QOR_REGISTER(QORMfDump, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfDump, QORIDump)

void QORMfDump::Dump(int) {
  QORMfTrace& out = QORMfTrace::trace;
  out << endl << endl << "DUMP BEGIN" << endl << endl;
  for (QORISpecObject_var feature : QORIContainer_var(GetImpl())->ListMembers(QORISpecObject::ClassName())) {
    int number = QORMfGetDiezele(feature);
    QORUnicodeString above = feature->GetSuperType();
    out << "   #" << number << (number < 10 ? "   " : number < 100 ? "  " : "");  // names stand in one column
    out << "; name = " << feature->GetName() << "; type = " << feature->GetType();
    if (!above.IsEmpty()) out << "; s-type = " << above;
    if (QORISpecObject_var father = feature->GetFather()) out << "; father = #" << QORMfGetDiezele(father);
    out << endl;
  }
  out << endl << "DUMP END" << endl << endl << endl;
}
