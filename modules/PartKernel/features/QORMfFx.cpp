// Tells the knowledge tools where the parameters of a part are listed.
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "features/QORIDescendants.h"
#include "features/documents/QORExtensionAdapter.h"
#include "knowledge/QORILiteralsRoot.h"

class QORMfFx : public qor::Answers<QORExtensionAdapter, QORILiteralsRoot> {
  QOR_CLASS(QORMfFx, QORExtensionAdapter)

  QORIDescendants_var GetLiteralsRoot() override { return qor::PartIn(GetImpl()); }

  QORString GetContextName() override { return "PartContext"; }
};
QOR_REGISTER(QORMfFx, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(QORMfFx, QORILiteralsRoot)
