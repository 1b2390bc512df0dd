// What the part modeler brings to the knowledge language: bodies and solids as arguments, and the functions that
// measure them.
#include <memory>

#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORISpecObject.h"
#include "geometry/QORMassProperties3D.h"
#include "knowledge/QORCkeNaming.h"
#include "knowledge/QORIAddLibrary.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeType.h"
#include "knowledge/QORParmDictionary.h"
#include "system/QORICreateInstance.h"
#include "system/catalogs.h"

// --- The functions ---

// The result of a body is that of its last shape feature. It is empty when there is none.
static QORBody_var ResultOf(const QORISpecObject_var& feature) {
  QORIMechanicalTool_var tool = feature;
  QORIShapeFeatureBody_var shape = tool ? tool->GetLastShapeFeature() : feature;
  std::unique_ptr<QORListValQORBaseUnknown_var> bodies(shape ? shape->GetBodyOUT(QORBody::ClassName()) : nullptr);
  return bodies && bodies->Size() ? (*bodies)[1] : nullptr;
}

template <class Measure>
static void Sum(const QORListValQORICkeParm_var& arguments, const QORICkeParm_var& result, Measure&& measure) {
  double total = 0;
  for (auto& argument : arguments) {
    QORISpecObject_var feature = argument->Value()->AsObject();
    QORBody_var body = feature ? ResultOf(feature) : nullptr;
    if (!body) continue;
    std::unique_ptr<QORMassProperties3D> properties(QORDynCreateMassProperties3D(body));
    total += measure(*properties);
  }
  result->PutReal(total);
}

// The geometry works in millimetres, parameters in metres.
static void EvaluateVolume(const QORListValQORICkeParm_var& arguments, const QORICkeParm_var& result) {
  Sum(arguments, result, [](QORMassProperties3D& properties) { return properties.volume() * 1e-9; });
}

static void EvaluateWetArea(const QORListValQORICkeParm_var& arguments, const QORICkeParm_var& result) {
  Sum(arguments, result, [](QORMassProperties3D& properties) { return properties.wetArea() * 1e-6; });
}

// --- The library ---

class QORPartCkeLibrary : public qor::Answers<qor::Object, QORIAddLibrary> {
  QOR_CLASS(QORPartCkeLibrary, QORBaseUnknown)
  void AddLibrary() override;
};
QOR_REGISTER(QORPartCkeLibrary, Implementation, "RidadudovaZavuzaz", "QORNull")
QOR_ANSWERS(QORPartCkeLibrary, QORIAddLibrary)

void QORPartCkeLibrary::AddLibrary() {
  if (!QORCkeDictionaryVersion) return;
  QORMsgCatalog texts;
  texts.LoadMsgCatalog("QORLifMeasures");
  QORICkeType_var body = QORParmDictionary::CreateType("Body", nullptr, texts.BuildMessage("Body"));
  QORICkeType_var solid = QORParmDictionary::CreateType("Solid", body, texts.BuildMessage("Solid"));

  const struct {
    const char *name, *magnitude;
    QORCkeEvaluator evaluator;
  } functions[] = {{"volume", "VOLUME", EvaluateVolume}, {"wetarea", "AREA", EvaluateWetArea}};

  for (auto& [name, magnitude, evaluator] : functions) {
    QORCkeFunction& function = QORParmDictionary::CreateFunction(name, QORParmDictionary::FindMagnitude(magnitude),
                                                                 evaluator, QORCkeStandardCheckMagnitude, 1);
    function.arguments.Append(QORParmDictionary::CreateArg("elem", solid, 1));
    function.category = QORCKE_SF_MEASURES;
    function.repeats = QORCke::True;
  }
}

class QORPartCkeFact : public qor::Answers<qor::Object, QORICreateInstance> {
  QOR_CLASS(QORPartCkeFact, QORBaseUnknown)

  HRESULT CreateInstance(void** object) override {
    *object = qor::Unknown(new QORPartCkeLibrary);
    return S_OK;
  }
};
QOR_REGISTER(QORPartCkeFact, CodeExtension, "RidadudovaZavuzaz", "QORPartCkeLibrary")
QOR_ANSWERS(QORPartCkeFact, QORICreateInstance)

// --- Bodies and solids as objects of the language ---

class QORPartCkeFeature : public QORCkeFeature {
  QOR_CLASS(QORPartCkeFeature, QORCkeFeature)

  QORICkeType_var GetType() override {
    if (!type) type = QORParmDictionary::FindType("Solid");
    return type;
  }

 private:
  QORICkeType_var type;
};
QOR_REGISTER(QORPartCkeFeature, DataExtension, "RidadudovaZavuzaz", "MechanicalTool", "Solid")
QOR_ANSWERS(QORPartCkeFeature, QORICkeFeature)
