#include "knowledge/QORCkeFactory.h"

#include "features/QORICatalogManager.h"
#include "features/QORIContainer.h"
#include "features/QORISpecAttrAccess.h"
#include "features/startups.h"
#include "knowledge/QORCkeFormula.h"
#include "knowledge/QORCkeLiteral.h"
#include "knowledge/QORCkeSheet.h"
#include "knowledge/QORICkeDesignTable.h"
#include "knowledge/QORIEnumere.h"
#include "knowledge/QORParmDictionary.h"

QOR_REGISTER(QORCkeParmMaker, Implementation, "KnowledgeItf")
QOR_REGISTER(QORCkeVolatileFactory, Implementation, "KnowledgeItf")
QOR_ANSWERS(QORCkeVolatileFactory, QORICkeParmFactory)
QOR_REGISTER(QORCkeFactory, DataExtension, "KnowledgeItf", "QORFeatCont")
QOR_ANSWERS(QORCkeFactory, QORICkeParmFactory)
QOR_ANSWERS(QORCkeFactory, QORICkeRelationFactory)

// --- Without container ---

QORICkeSheet_var QORCkeParmMaker::MakeSheet() { return qor::Take((new QORCkeSheet)->As<QORICkeSheet>()); }

QORIEnumere_var QORCkeParmMaker::MakeEnumType(const QORUnicodeString&, const QORListValQORUnicodeString&) {
  return nullptr;
}

QORICkeParm_var QORCkeParmMaker::MakeEnum(const QORIEnumere_var&, const QORUnicodeString&) { return nullptr; }

QORICkeRelationExp_var QORCkeParmMaker::MakeFormula(const QORUnicodeString&, const QORUnicodeString&,
                                                    const QORICkeParm_var&, const QORListValQORBaseUnknown_var&,
                                                    const QORUnicodeString&, const QORIParmPublisher_var&) {
  return nullptr;
}

QORICkeDesignTable_var QORCkeParmMaker::MakeDesignTable(const QORUnicodeString&, const QORUnicodeString&) {
  return nullptr;
}

QORICkeParm_var QORCkeVolatileFactory::Make(const QORUnicodeString& type, const QORUnicodeString& name,
                                            const cke::Value& value) {
  return cke::MakeVolatile(QORParmDictionary::FindType(type), value, name);
}

// --- In a container ---

QORISpecObject_var QORCkeFactory::StartUp(const char* type) {
  QORIContainer_var container = GetImpl();
  QORISpecObject_var found = FindStartUp(QORISpecObject::ClassName(), type, type, container);
  if (!!found) return found;
  QORICatalogManager_var catalogs = GetImpl();
  if (!!catalogs) catalogs->OpenCatalog("Literals.feat", QORIContainer::ClassName());
  return FindStartUp(QORISpecObject::ClassName(), type, type, container);
}

QORISpecObject_var QORCkeFactory::Instance(const char* type, const QORUnicodeString& name) {
  return qor::Take(StartUp(type)->Instanciate(name, GetImpl(), 0));
}

QORICkeParm_var QORCkeFactory::Make(const QORUnicodeString& type, const QORUnicodeString& name,
                                    const cke::Value& value) {
  QORISpecObject_var feature = Instance("Literal", name);
  cke::FeatureMemory(feature).Set(cke::Slot::Type, type);
  QORICkeParm_var parameter = feature;
  cke::Valuate(parameter, value);
  feature->SetUpToDate(1);
  return parameter;
}

QORIEnumere_var QORCkeFactory::MakeEnumType(const QORUnicodeString& name, const QORListValQORUnicodeString& values) {
  QORISpecObject_var startUp =
      CreateStartUp(name, name, QORISpecObject::ClassName(), GetImpl(), "Literal", StartUp("Literal"));
  QORISpecAttribute_var list = startUp->AddAttribute("Values", tk_list, tk_string, sp_NEUTRAL);
  for (const QORUnicodeString& value : values) list->SetString(value);
  cke::FeatureMemory(startUp).Set(cke::Slot::Type, name);
  if (values.Size()) cke::FeatureMemory(startUp).Set(cke::Slot::Text, values[1]);
  return startUp;
}

QORICkeParm_var QORCkeFactory::MakeEnum(const QORIEnumere_var& type, const QORUnicodeString& name) {
  QORISpecObject_var startUp = type;
  if (!startUp) return nullptr;
  QORISpecObject_var feature = qor::Take(startUp->Instanciate(name, GetImpl(), 0));
  feature->SetUpToDate(1);
  return feature;
}

QORISpecObject_var QORCkeFactory::Relation(const char* type, const QORUnicodeString& name,
                                           const QORUnicodeString& comment) {
  QORISpecObject_var feature = Instance(type, name);
  QORISpecAttrAccess_var access = feature;
  access->SetString(access->GetKey("Comment"), comment);
  access->SetSpecObject(access->GetKey("Activity"), MakeBoolean("Activity", QORCke::True));
  return feature;
}

QORICkeRelationExp_var QORCkeFactory::MakeFormula(const QORUnicodeString& name, const QORUnicodeString& comment,
                                                  const QORICkeParm_var& output,
                                                  const QORListValQORBaseUnknown_var& inputs,
                                                  const QORUnicodeString& body,
                                                  const QORIParmPublisher_var& publisher) {
  QORCkeFormula::Definition definition = QORCkeFormula::Define(body, inputs, publisher, output);
  QORICkeRelationExp_var formula = Relation("Formula", name, comment);
  auto* made = dynamic_cast<QORCkeFormula*>(static_cast<QORICkeRelationExp*>(formula));
  made->Keep(definition);
  made->AddOutput(output);
  made->Evaluate();
  return formula;
}

QORICkeDesignTable_var QORCkeFactory::MakeDesignTable(const QORUnicodeString& name, const QORUnicodeString& comment) {
  return Relation("DesignTable", name, comment);
}

// Parts of an earlier level do not know which relation computes a parameter.
void QORCkeFactory::RestoreAll() {
  for (const QORICkeRelation_var relation : QORIContainer_var(GetImpl())->ListMembers(QORICkeRelation::ClassName()))
    for (auto& output : relation->Outputs())
      if (auto* literal = QORCkeLiteral::Of(output)) literal->ChooseDriver();
}
