#include "features/tests/Shapes.h"

#include <map>

#include "features/LifeCycleObject.h"
#include "features/QORICatalogManager.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/update/QORSpecCycleError.h"

namespace shapes {
std::vector<std::string> built;

std::string Built() {
  std::string text;
  for (auto& name : std::exchange(built, {})) text += (text.empty() ? "" : " ") + name;
  return text;
}

QORISpecAttrKey* Key(const char* attribute) {
  static auto* keys = new std::map<std::string, QORISpecAttrKey*>;  // kept for good, like those of the modules
  auto& key = (*keys)[attribute];
  if (!key) QORSpecGetCatalogKey(nullptr, "TestShapes", attribute, &key);
  return key;
}

QORISpecObject_var Get(const QORISpecObject_var& feature, const char* attribute, int position) {
  return At(feature)->GetSpecObject(Key(attribute), position);
}

void Set(const QORISpecObject_var& feature, const char* attribute, const QORISpecObject_var& value, int position) {
  At(feature)->SetSpecObject(Key(attribute), value, position);
}

void Refer(const QORISpecObject_var& feature, const char* attribute, const QORISpecObject_var& other,
           const char* otherAttribute) {
  At(feature)->Refer(Key(attribute), Key(otherAttribute), other);
}

struct Declared {
  const char* attribute;
  TCKind kind, element;
  QORAttrInOut quality;
};

struct Type {
  const char *name, *above;
  std::vector<Declared> attributes;
};

static const Type types[] = {
    {"TestFeature", "", {{"_FtrList", tk_list, tk_component, sp_NEUTRAL}, {"Note", tk_string, {}, sp_NEUTRAL}}},
    {"TestParameter", "", {{"Value", tk_double, {}, sp_IN}}},
    {"TestPart", "TestFeature", {}},
    {"TestBody",
     "TestFeature",
     {{"ResultIN", tk_specobject, {}, sp_NEUTRAL}, {"ResultOUT", tk_specobject, {}, sp_OUT}}},
    {"TestSolid", "TestFeature", {}},
    {"TestShape",
     "TestSolid",
     {{"ResultIN", tk_specobject, {}, sp_IN},
      {"ResultOUT", tk_specobject, {}, sp_OUT},
      {"Active", tk_boolean, {}, sp_NEUTRAL},
      {"Length", tk_specobject, {}, sp_IN},
      {"Operand", tk_specobject, {}, sp_IN},
      {"Sum", tk_double, {}, sp_NEUTRAL}}},
    {"TestConstraint",
     "TestFeature",
     {{"Elements", tk_list, tk_specobject, sp_NEUTRAL}, {"Measured", tk_specobject, {}, sp_IN}}},
};
static const qor::CatalogBuilder catalog("TestShapes.feat", [](const QORIContainer_var& container) {
  for (auto& type : types) {
    QORISpecObject_var above = *type.above ? FindStartUp("QORISpecObject", type.above, type.above, container) : nullptr;
    auto startUp = CreateStartUp(type.name, type.name, "QORISpecObject", container, type.above, above);
    for (auto& a : type.attributes)
      a.kind == tk_list ? startUp->AddAttribute(a.attribute, a.kind, a.element, a.quality)
                        : startUp->AddAttribute(a.attribute, a.kind, a.quality);
  }
  FindStartUp("QORISpecObject", "TestShape", "", container)->GetAttribute("Active")->SetBoolean(1);
});

class FeatureExt : public QORSpecObjectExt {
  QOR_CLASS(FeatureExt, QORSpecObjectExt)

  int Update(QORIDomain_var domain) override {  // as modelers do that turn a loop into an error of their own
    int result = 0;
    if (QORError* error = qor::Guard([&] { result = QORSpecObjectExt::Update(domain); })) {
      auto* cycle = dynamic_cast<QORSpecCycleError*>(error);
      if (cycle) built.push_back(GetName().ToUtf8() + (cycle->IsLooped() ? " closes," : " passes,"));
      qor::Raise(error);
    }
    return result;
  }

  int Build() override {
    built.push_back(GetName().ToUtf8());
    if (GetName() == "Throws") qor::Raise(new QORInputError("CannotBuild", "Test"));
    return GetName() == "Fails";
  }
};
QOR_REGISTER(FeatureExt, DataExtension, "Test", "TestFeature")
QOR_ANSWERS(FeatureExt, QORISpecObject)

// Holds its features as inputs, except while it is edited for the first time.
class ToolExt : public FeatureExt {
  QOR_CLASS(ToolExt, FeatureExt)

  int Update(QORIDomain_var domain) override {
    if (!ActiveUpdate()) QORISpecAttrAccess_var(GetImpl())->SetQuality(Key("_FtrList"), sp_IN);
    return FeatureExt::Update(domain);
  }
};
QOR_REGISTER(ToolExt, DataExtension, "Test", "TestPart", "TestBody")
QOR_ANSWERS(ToolExt, QORISpecObject)

QORISpecObject_var ShapeBefore(const QORISpecObject_var& shape) {
  QORISpecObject_var solid = Get(shape, "ResultIN");
  return solid ? solid->GetFather() : nullptr;
}

class ShapeExt : public FeatureExt {
  QOR_CLASS(ShapeExt, FeatureExt)

  int IsInactive() const override { return !QORISpecAttrAccess_var(GetImpl())->GetBoolean(Key("Active")); }

  int Build() override {
    QORISpecObject_var self = GetImpl();
    if (auto length = At(Get(self, "Length"))) {  // what it computes
      At(self)->SetString(Key("Note"), std::to_string(int(length->GetDouble(Key("Value")))));
      QORISpecObject_var before = ShapeBefore(self);
      At(self)->SetDouble(Key("Sum"),
                          length->GetDouble(Key("Value")) + (before ? At(before)->GetDouble(Key("Sum")) : 0));
    }
    if (GetName() == "Refused") SetUpToDate(0);  // as if an error had been stored
    if (GetName() == "Rewires") Set(self, "ResultIN", Get(self, "Length"));
    return FeatureExt::Build();
  }
};
QOR_REGISTER(ShapeExt, DataExtension, "Test", "TestShape")
QOR_ANSWERS(ShapeExt, QORISpecObject)

Part::Part() : document(QORDocument::Create("", "TestDocument")) {
  built.clear();
  QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
  container = factory->CreateContainer("TestFeatures", "QORIContainer", "QORFeatCont");
  QORICatalogManager_var(container)->OpenCatalog("TestShapes.feat", "QORIContainer");
  root = Make("TestPart", "Part");
}

Part::~Part() {
  root = nullptr;
  container = nullptr;
  LifeCycleObject_var(document)->remove(1);
}

QORISpecObject_var Part::Make(const char* startUp, const char* name) {
  return qor::Take(FindStartUp("QORISpecObject", startUp, "", container)->Instanciate(name, container, 0));
}

QORISpecObject_var Part::MakeParameter(double value, const char* name) {
  auto parameter = Make("TestParameter", name);
  SetValue(parameter, value);
  return parameter;
}

void SetValue(const QORISpecObject_var& parameter, double value) {
  At(parameter)->SetDouble(Key("Value"), value);
  parameter->SetUpToDate(1);  // nothing to compute
}

QORISpecObject_var Part::AddBody(const char* name) {
  auto body = Make("TestBody", name);
  Set(root, "_FtrList", body);
  return body;
}

QORISpecObject_var Part::AddShape(const QORISpecObject_var& body, const char* name, const QORISpecObject_var& length) {
  auto shape = Make("TestShape", name);
  Set(shape, "Length", length);
  auto solid = Make("TestSolid");
  Set(shape, "_FtrList", solid);
  Set(shape, "ResultOUT", solid);
  int before = At(body)->Size(Key("_FtrList"));
  if (before)
    Refer(shape, "ResultIN", Get(body, "_FtrList", before), "ResultOUT");
  else
    Refer(shape, "ResultIN", body, "ResultIN");
  Set(body, "_FtrList", shape);
  Refer(body, "ResultOUT", shape, "ResultOUT");
  return shape;
}

// The output of an inactive shape is its input, that of an active one its own result.
void SetActive(const QORISpecObject_var& shape, bool active) {
  At(shape)->SetBoolean(Key("Active"), active);
  if (active) {
    Set(shape, "ResultOUT", Get(shape, "_FtrList", 1));
    shape->Activate();
  } else {
    Refer(shape, "ResultOUT", shape, "ResultIN");
  }
}
}  // namespace shapes
