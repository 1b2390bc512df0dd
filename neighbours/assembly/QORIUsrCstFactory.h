#pragma once
// Makes the constraints of a product. Answered by the container of GetAsmStartupFactory.
#include "neighbours/assembly/assembly_constraints.h"

class QORIUsrCstFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIUsrCstFactory, QORBaseUnknown, "5f0d1f5e-33f1-4a38-8d0c-4c1f6a7e2b90", "QORAssemblyInterfaces")
  // Between the objects to which the connectors lead. Empty when such a constraint cannot join them.
  virtual QORICst_var CreateUsrCst(AsmCstType type, const QORListValQORBaseUnknown_var& connectors) = 0;
};
QOR_HANDLE(QORIUsrCstFactory)
