#include "PartKernel/tests/fixtures.h"

#include <unistd.h>

#include <filesystem>

#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMfBrepContainer.h"
#include "PartKernel/interfaces/QORIMfPublicFeature.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIProperty.h"
#include "products/QORIProduct.h"

static const qor::CatalogBuilder steps("TestSteps.feat", [](const QORIContainer_var& catalog) {
  QORIContainer_var mechMod = QORICatalogManager_var(catalog)->OpenCatalog("MechMod.feat", "QORIContainer");
  auto above = FindStartUp("QORISpecObject", "MechanicalFeature", "", mechMod);
  CreateStartUp("TestStep", "TestStep", "QORISpecObject", catalog, "MechanicalFeature", above)
      ->AddAttribute("Inputs", tk_list, tk_specobject, sp_IN);
});

static std::string built;

void BeginBuild(const QORISpecObject_var& feature) {
  built += (built.empty() ? "" : " ") + feature->GetName().ToUtf8();
  if (!(feature->GetName() == "Broken")) return;
  auto* error = new QORMfErrUpdate;
  error->SetDiagnostic(1, "it broke");
  QORIUpdateError_var(feature)->SetUpdateError(error);
  qor::Raise(error);
}

class TestStepExt : public qor::Answers<QORMfMechanicalFeature, QORIMfPublicFeature> {
  QOR_CLASS(TestStepExt, QORMfMechanicalFeature)

  int Build() override { return BeginBuild(GetImpl()), 0; }
};

static int IsPublic(QORBaseUnknown* feature, const GUID*) {
  return QORISpecObject_var(feature)->GetName().SearchSubString("Inner") != 0;
}
QOR_REGISTER(TestStepExt, DataExtension, "Test", "TestStep")
QOR_ANSWERS(TestStepExt, QORISpecObject)
QOR_ANSWERS_IF(TestStepExt, QORIMfPublicFeature, IsPublic)

std::string Built() { return std::exchange(built, {}); }

static QORIContainer_var AddContainer(QORDocument* document, const char* type, const char* supertype = "") {
  QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
  return factory->CreateContainer(type, "QORIContainer", supertype);
}

Model::Model(const char* documentType, const char* containerType, const char* supertype)
    : document(QORDocument::Create("", documentType)) {
  built.clear();
  container = AddContainer(document, containerType, supertype);
  for (const char* catalog : {"MechMod.feat", "TestSteps.feat", "TestForms.feat"})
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

// --- Part documents ---

class TestPartDocument : public qor::Answers<qor::Object, QORIContainerOfDocument, QORIDocRoots> {
  QOR_CLASS(TestPartDocument, QORBaseUnknown)

  HRESULT GetProductContainer(QORIContainer*& found) override { return Find("QORProdCont", found); }

  HRESULT GetSpecContainer(QORIContainer*& found) override { return Find("QORPrtCont", found); }

  HRESULT GetResultContainer(QORIContainer*& found) override { return Find("ZRKGeom", found); }

  HRESULT GetBRepContainer(QORIContainer*& found) override { return Find("QORMFBRP", found); }

  QORListValQORBaseUnknown_var* GiveDocRoots() override {
    auto* roots = new QORListValQORBaseUnknown_var;
    QORIContainer* products = nullptr;
    if (GetProductContainer(products) == S_OK)
      for (auto& product : qor::Take(products)->ListMembers("QORIProduct"))
        if (QORIProperty_var(product)->is_property_defined("FromQORPart")) roots->Append(product);
    return roots;
  }

  void FeedDocRoots(QORListValQORBaseUnknown_var*) override {}

 private:
  HRESULT Find(const char* type, QORIContainer*& found) const {
    QORICompoundContainer_var all = QORDocument::Of(GetImpl())->GetCompoundContainer();
    QORIContainer_var container = all->GetContainer(type);
    if (!container) return E_FAIL;
    container->AddRef();
    found = container;
    return S_OK;
  }
};
QOR_REGISTER(TestPartDocument, DataExtension, "Test", "TestPart")
QOR_ANSWERS(TestPartDocument, QORIContainerOfDocument)
QOR_ANSWERS(TestPartDocument, QORIDocRoots)

PartModel::PartModel() : Model("TestPart", "QORPrtCont", "QORProdCont") {
  AddContainer(document, "QORProdCont", "QORFeatCont");
  AddContainer(document, "ZRKGeom");
  AddContainer(document, "QORMFBRP");
}

QORGeoFactory_var PartModel::Geometry() const { return QORIPrtContainer_var(container)->GetGeometryContainer(); }

QORBrpGraph* PartModel::Graph() const {
  return QORIMfBrepContainer_var(QORIPrtContainer_var(container)->GetBRepContainer())->GetBrpGraph();
}

QORISpecObject_var PartModel::MakeDatum(const QORBody_var& body, const char* name) {
  QORListValQORBaseUnknown_var geometry{body};
  return QORIDatumFactory_var(container)->CreateNamedDatum(name, &geometry);
}

QORISpecObject_var PartModel::MakePart(const char* name) {
  return QORIMechanicalRootFactory_var(container)->CreatePart(name, 1, nullptr);
}

void PartModel::SaveAndLoad() {
  auto path = std::filesystem::temp_directory_path() / ("model" + std::to_string(getpid()) + ".TestPart");
  container = nullptr;
  document->Save(path.c_str());
  document->Close();
  document = QORDocument::Create(path.c_str());
  document->Load(path.c_str());
  std::filesystem::remove(path);
  container = QORICompoundContainer_var(document->GetCompoundContainer())->GetContainer("QORPrtCont");
}

QORISpecObject_var PartModel::Find(const char* name) const {
  for (QORISpecObject_var feature : container->ListMembers("QORISpecObject"))
    if (feature->GetName() == name) return feature;
  return nullptr;
}
