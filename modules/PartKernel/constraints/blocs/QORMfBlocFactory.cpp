// Makes bloc features, and tells what positions them.
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIBlocFactory.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/startups.h"

class QORMfBlocFactory : public qor::Answers<qor::Object, QORIBlocFactory> {
  QOR_CLASS(QORMfBlocFactory, QORBaseUnknown)

  QORIBloc_var CreateBloc() override {
    TracedCall call("CreateBloc");
    QORIContainer_var container = GetImpl();
    QORISpecObject_var startUp = FindStartUp(QORISpecObject::ClassName(), MfBloc, MfBloc, container);
    return call.Answer(QORIBloc_var(startUp ? qor::Take(startUp->Instanciate("", container, 0)) : nullptr));
  }
};
QOR_REGISTER(QORMfBlocFactory, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfBlocFactory, QORIBlocFactory)

// A bloc stands where its children stand.
class QORMfBlocAncestry : public qor::Answers<qor::Object, QORIAncestry> {
  QOR_CLASS(QORMfBlocAncestry, QORBaseUnknown)

  QORListValQORBaseUnknown_var GetAncestry() const override {
    TracedCall call("GetAncestry");
    QORListValQORBaseUnknown_var ancestry;
    for (const QORIAncestry_var child : QORIBloc_var(GetImpl())->ListBlocs())
      if (child) ancestry.Append(child->GetAncestry());
    return call.Answer(ancestry);
  }
};
QOR_REGISTER(QORMfBlocAncestry, DataExtension, "RidadudovaZavuzaz", "Bloc")
QOR_ANSWERS(QORMfBlocAncestry, QORIAncestry)
