#include "PartKernel/tests/fixtures.h"

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfPublicFeature.h"
#include "features/QORICatalogManager.h"
#include "features/QORIFactoryOfContainers.h"

static const qor::CatalogBuilder steps("TestSteps.feat", [](const QORIContainer_var& catalog) {
  QORIContainer_var mechMod = QORICatalogManager_var(catalog)->OpenCatalog("MechMod.feat", "QORIContainer");
  auto above = FindStartUp("QORISpecObject", "MechanicalFeature", "", mechMod);
  CreateStartUp("TestStep", "TestStep", "QORISpecObject", catalog, "MechanicalFeature", above)
      ->AddAttribute("Inputs", tk_list, tk_specobject, sp_IN);
});

static std::string built;
class TestStepExt : public qor::Answers<QORMfMechanicalFeature, QORIMfPublicFeature> {
  QOR_CLASS(TestStepExt, QORMfMechanicalFeature)
  int Build() override {
    built += (built.empty() ? "" : " ") + GetName().ToUtf8();
    if (GetName() == "Broken") {
      auto* error = new QORMfErrUpdate;
      error->SetDiagnostic(1, "it broke");
      SetUpdateError(error);
      qor::Raise(error);
    }
    return 0;
  }
};
static int IsPublic(QORBaseUnknown* feature, const GUID*) {
  return QORISpecObject_var(feature)->GetName().SearchSubString("Inner") != 0;
}
QOR_REGISTER(TestStepExt, DataExtension, "Test", "TestStep")
QOR_ANSWERS(TestStepExt, QORISpecObject)
QOR_ANSWERS_IF(TestStepExt, QORIMfPublicFeature, IsPublic)

std::string Built() { return std::exchange(built, {}); }

Model::Model() : document(QORDocument::Create("", "TestModel")) {
  built.clear();
  QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
  container = factory->CreateContainer("TestFeatures", "QORIContainer", "QORFeatCont");
  for (const char* catalog : {"MechMod.feat", "TestSteps.feat"})
    QORICatalogManager_var(container)->OpenCatalog(catalog, "QORIContainer");
}
Model::~Model() {
  container = nullptr;
  document->Close();
}
QORISpecObject_var Model::Make(const char* type, const char* name) {
  return qor::Take(FindStartUp("QORISpecObject", "", type, container)->Instanciate(name, container, 0));
}
QORISpecObject_var Model::MakeStep(const char* name, const QORListValQORISpecObject_var& inputs) {
  auto step = Make("TestStep", name);
  for (auto& input : inputs) At(step)->SetSpecObject(At(step)->GetKey("Inputs"), input);
  return step;
}

std::string Names(const QORListValQORISpecObject_var& features) {
  std::string names;
  for (auto& feature : features) names += (names.empty() ? "" : " ") + feature->GetName().ToUtf8();
  return names;
}
std::string Children(const QORISpecObject_var& father) {
  QORListValQORISpecObject_var children;
  QORIDescendants_var(father)->GetDirectChildren("QORISpecObject", children);
  return Names(children);
}
