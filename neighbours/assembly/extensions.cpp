// What products and their constraints answer as parts do, or nearly so.
#include "PartKernel/errors/QORMfUpdateError.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"
#include "neighbours/assembly/Carried.h"
#include "neighbours/assembly/QORAsmCstCxtMenu.h"
#include "neighbours/kinematics/rigid_joints.h"
#include "system/at_load.h"
#include "system/dictionary.h"

// Components that a rigid joint ties are one body to the solver, and so is a part with all that it is drawn on.
class QORAsmBlocExt : public QORMfMFBlocExt {
  QOR_CLASS(QORAsmBlocExt, QORMfMFBlocExt)

  Objects ListAncestriesToMove() override {
    Objects body{GetImpl()};
    body.Append(kinematics::ListJoinedTo(GetImpl()));
    if (BlocSolve::solving) neighbours::Carried::AddTo(body);
    body.RemovePosition(1);
    body.Append(QORMfMFBlocExt::ListAncestriesToMove());
    body.RemoveDuplicates();
    return body;
  }
};
QOR_REGISTER(QORAsmBlocExt, DataExtension, "QORAssembly", "ASMPRODUCT")
QOR_ANSWERS(QORAsmBlocExt, QORIExtBloc)
QOR_ANSWERS(QORAsmBlocExt, QORIMoveFamily)

// Constraints that cannot be solved are told on their product.
class QORAsmUpdateError : public QORMfUpdateError {
  QOR_CLASS(QORAsmUpdateError, QORBaseUnknown)
};
QOR_REGISTER(QORAsmUpdateError, DataExtension, "QORAssembly", "ASMPRODUCT")
QOR_ANSWERS(QORAsmUpdateError, QORIUpdateError)

QOR_REGISTER(QORAsmCstCxtMenu, DataExtension, "QORAssembly", "ConstraintASM")
QOR_ANSWERS(QORAsmCstCxtMenu, QORIContextualSubMenu)

// A container of a part counts as one of products too, but goes on making its own constraints.
QOR_AT_LOAD {
  fct_FindMetaObject("QORMfCstFactory")->SetExtensionOf("QORPrtCont");
  fct_FindMetaObject("QORMfCstAlias")->SetExtensionOf("ConstraintASM");
  fct_FindMetaObject("QORMfMFCstElement")->SetExtensionOf("CONNECTOR");
};
