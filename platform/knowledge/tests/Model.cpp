#include "knowledge/tests/Model.h"

#include "features/QORICatalogManager.h"
#include "features/QORIContainer.h"
#include "features/startups.h"
#include "knowledge/QORCkeSet.h"
#include "knowledge/QORIEnumere.h"

QOR_REGISTER(TestShape, DataExtension, "Test", "TestShape")
QOR_ANSWERS(TestShape, QORISpecObject)

int TestShape::Build() {
  QORISpecAttribute_var builds = GetAttribute("Builds");
  builds->SetInteger(builds->GetInteger() + 1);
  QORIParmAsStored_var measured = GetAttribute("Measure")->GetSpecObject(),
                       length = GetAttribute("Length")->GetSpecObject();
  if (!!measured && !!length) measured->Set(length->Get() * 10);
  return 0;
}

static const qor::CatalogBuilder types("TestTypes.feat", [](const QORIContainer_var& container) {
  QORISpecObject_var part = CreateStartUp("MechanicalPart", "MechanicalPart", "QORISpecObject", container, "", nullptr);
  part->AddAttribute("_FtrList", tk_list, tk_component, sp_IN);
  QORISpecObject_var shape = CreateStartUp("TestShape", "TestShape", "QORISpecObject", container, "", nullptr);
  shape->AddAttribute("Length", tk_specobject, sp_IN);
  shape->AddAttribute("Measure", tk_specobject, sp_NEUTRAL);
  shape->AddAttribute("Builds", tk_integer, sp_NEUTRAL);

  // A catalog has enumerations of its own, whose start-up carries the default.
  QORIEnumere_var side = QORICkeParmFactory_var(container)->MakeEnumType("Side", {"Positive", "Negative", "Undefined"});
  QORICkeParm_var(side)->PutText("Undefined");
  QORICkeParm_var(side)->SetUserAccess(QORCke::NoAccess);
  QORCkeSet::MetaObject()->SetExtensionOf("MechanicalPart");  // publishes as the modeler's parts do
});

Model::Model() {
  container = ZALVOCreateRootContainer(document, "QORFeatCont", "QORIContainer", "");
  QORICatalogManager_var(container)->OpenCatalog("TestTypes.feat", "QORIContainer");
  factory = container;
  part = Instance("MechanicalPart", "Part");
  publisher = part;
}

QORISpecObject_var Model::Instance(const char* type, const char* name) {
  QORISpecObject_var startUp = FindStartUp("QORISpecObject", type, type, container);
  return qor::Take(startUp->Instanciate(name, container, 0));
}

QORISpecObject_var Model::Shape(const char* name, const QORICkeParm_var& length) {
  QORISpecObject_var shape = Instance("TestShape", name);
  if (!!length) Set(shape, "Length", length);
  publisher->Append(shape);
  return shape;
}

void Model::Set(const QORISpecObject_var& feature, const char* attribute, const QORBaseUnknown_var& value) {
  feature->GetAttribute(attribute)->SetSpecObject(value);
}

QORICkeRelationExp_var Model::Formula(const QORICkeParm_var& output, const char* body) {
  QORICkeRelationExp_var formula = factory->MakeFormula("", "", output, {}, body, publisher);
  QORKweServices::AddToCurrentRelationSet(formula, publisher);
  return formula;
}
