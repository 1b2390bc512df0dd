#include "PartKernel/testing/models.h"

#include <unistd.h>

#include <filesystem>

#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIMfBrepContainer.h"
#include "PartKernel/interfaces/QORIMfPublicFeature.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "features/QORICatalogManager.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORInit.h"
#include "geometry/QORCell.h"
#include "geometry/QORPlane.h"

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

  int Build() override {
    BeginBuild(GetImpl());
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

static QORIContainer_var NewContainer(const char* type, const char* supertype) {
  QORIFactoryOfContainers_var factory = QORDocument::Create("", "TestModel")->GetCompoundContainer();
  return factory->CreateContainer(type, "QORIContainer", supertype);
}

Model::Model(const char* containerType, const char* supertype) : Model(NewContainer(containerType, supertype)) {}

Model::Model(const QORIContainer_var& container) : document(QORDocument::Of(container)), container(container) {
  built.clear();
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
  QORListValQORISpecObject_var children = qor::ChildrenOf(father);
  return Names(children);
}

// --- Part documents ---

static QORIContainer_var FeaturesOf(QORDocument* document) {
  QORIContainer* features = nullptr;
  QORIContainerOfDocument_var(document)->GetSpecContainer(features);
  return qor::Take(features);
}

PartModel::PartModel() : Model(FeaturesOf(QORDocument::Create("", "QORPart"))) {}

QORGeoFactory_var PartModel::Geometry() const { return QORIPrtContainer_var(container)->GetGeometryContainer(); }

QORBrpGraph* PartModel::Graph() const {
  return QORIMfBrepContainer_var(QORIPrtContainer_var(container)->GetBRepContainer())->GetBrpGraph();
}

QORISpecObject_var PartModel::MakeDatum(const QORBody_var& body, const char* name) {
  QORListValQORBaseUnknown_var geometry{body};
  return QORIDatumFactory_var(container)->CreateNamedDatum(name, &geometry);
}

QORISpecObject_var PartModel::MakeElement(const char* type, const QORBaseUnknown_var& geometry, const char* name) {
  QORISpecObject_var element = Make(type, name);
  Append(QORIPrtContainer_var(container)->GetPart(), element);
  QORListValQORBaseUnknown_var results{geometry};
  QORIMfScopeAccess_var(element)->CreateScopeAndNodes(&results);
  element->SetUpToDate(1);
  return element;
}

QORISpecObject_var PartModel::SelectRoundFace(const QORBody_var& solid) {
  for (const QORCell_var& face : solid->cells(2))
    if (!QORPlane_var(face->geometry())) return QORMfFeaturizeF(face, solid, container);
  return nullptr;
}

QORISpecObject_var PartModel::MakePart(const char* file) {
  document->SetStorageName(file);
  QORInit_var(document)->Init(0);
  return QORIPrtContainer_var(container)->GetPart();
}

void PartModel::Load(const char* file) {
  container = nullptr;
  document->Close();
  document = QORDocument::Create(file);
  document->Load(file);
  QORInit_var(document)->Init(0);
  container = FeaturesOf(document);
}

// In a folder of its own: a part is called as its file.
void PartModel::SaveAndLoad() {
  const auto folder = std::filesystem::temp_directory_path() / ("model" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  const std::filesystem::path name = document->GetDisplayName().ToUtf8();
  const auto path = folder / ((name.empty() ? "Model" : name.stem().string()) + ".QORPart");
  document->Save(path.c_str());
  Load(path.c_str());
  std::filesystem::remove_all(folder);
}

QORISpecObject_var PartModel::Find(const char* name) const {
  for (QORISpecObject_var feature : container->ListMembers("QORISpecObject"))
    if (feature->GetName() == name) return feature;
  return nullptr;
}
