// Makes parts, their bodies and geometrical sets.
#include "NumKit/QORMathPlane.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalStartUpsFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "features/QORIDescendants.h"
#include "features/QORILinkableObject.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "features/startups.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/outside/QORI3DWFFactory.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/QORIProduct.h"
#include "products/QORIProductInSession.h"
#include "system/environment.h"

class QORMfRootFactory : public qor::Answers<qor::Object, QORIMechanicalRootFactory> {
  QOR_CLASS(QORMfRootFactory, QORBaseUnknown)
  QORIMechanicalTool_var CreateTool(const QORUnicodeString& name) override;
  QORIPrtPart_var CreatePart(const QORUnicodeString& name, int option, const QORIProduct_var& father) override;

  QORISpecObject_var InsertHSXTool(const QORUnicodeString& name, QORISpecObject_var destination,
                                   int position) override {
    return MakeTool(MfHSXTool, name, destination, position);
  }

  QORISpecObject_var CreateHSXToolAfter(const QORUnicodeString& name, QORISpecObject_var destination) override {
    return MakeToolAfter(MfHSXTool, name, destination);
  }

  QORISpecObject_var InsertTool(const QORUnicodeString& name, QORISpecObject_var destination, int position) override {
    return MadeCurrent(MakeTool(MfTool, name, destination, position));
  }

  QORISpecObject_var CreateToolAfter(const QORUnicodeString& name, QORISpecObject_var destination) override {
    return MadeCurrent(MakeToolAfter(MfTool, name, destination));
  }

  QORISpecObject_var CreateOpenFeature(const QORUnicodeString& name, const QORBaseUnknown_var& destination,
                                       QORISpecObject_var position) override;

 private:
  QORIContainer_var Container() const { return GetImpl(); }

  QORISpecObject_var GetPart() const;
  QORISpecObject_var Make(const QORUnicodeString& type, const QORUnicodeString& name) const;
  QORISpecObject_var MakeTool(const QORUnicodeString& type, const QORUnicodeString& name,
                              const QORISpecObject_var& destination, int position);
  QORISpecObject_var MakeToolAfter(const QORUnicodeString& type, const QORUnicodeString& name,
                                   const QORISpecObject_var& destination);
  QORISpecObject_var MadeCurrent(const QORISpecObject_var& tool) const;

  void MakeReferencePlanes(const QORISpecObject_var& part) const;
  void MakeProduct(const QORISpecObject_var& part, int option, const QORIProduct_var& father) const;
  void MakeProperties(const QORISpecObject_var& part) const;
};
QOR_REGISTER(QORMfRootFactory, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfRootFactory, QORIMechanicalRootFactory)

using Keys = QORKeySetMechMod;
using Key = QORISpecAttrKey* (*)(QORISpecAttrAccess*);

static void Store(const QORISpecAttrAccess_var& feature, Key key, const QORBaseUnknown_var& value) {
  feature->SetSpecObject(key(feature), value);
}

// Empty when the catalogs of the container lack the type.
QORISpecObject_var QORMfRootFactory::Make(const QORUnicodeString& type, const QORUnicodeString& name) const {
  QORUnicodeString startUpName = type == MfHSXTool ? QORUnicodeString("Open_body") : type;
  QORISpecObject_var startUp = FindStartUp(QORISpecObject::ClassName(), startUpName, type, Container());
  if (!startUp && type == MfHSXTool)
    startUp = QORIMechanicalStartUpsFactory_var(GetImpl())->CreateStartUpHSXTool(Container());
  return startUp ? qor::Take(startUp->Instanciate(name, Container(), 0)) : nullptr;
}

QORISpecObject_var QORMfRootFactory::GetPart() const { return qor::PartIn(GetImpl()); }

// --- Bodies and geometrical sets ---

QORISpecObject_var QORMfRootFactory::MakeTool(const QORUnicodeString& type, const QORUnicodeString& name,
                                              const QORISpecObject_var& destination, int position) {
  if (!destination) MfRefuse("No destination");
  QORIDescendants_var siblings = destination;
  if (!siblings) MfRefuse("Destination can t aggregate new tool");
  QORISpecObject_var tool = Make(type, name);
  if (!tool) MfRefuse("No feature type for the new tool");
  if (position)
    siblings->InsertChild(tool, position + 1);
  else
    siblings->AppendChild(tool);
  if (QORIMMNotifier_var notifier = tool) notifier->NotifyCreate();
  tool->Update(nullptr);
  return tool;
}

QORISpecObject_var QORMfRootFactory::MakeToolAfter(const QORUnicodeString& type, const QORUnicodeString& name,
                                                   const QORISpecObject_var& destination) {
  if (!destination) MfRefuse("No destination");
  QORIPrtPart_var part = GetPart();
  if (part && part->GetBodyForExternalReferences() == destination) MfRefuse("Invalid destination");
  QORISpecObject_var father = destination->GetFather();
  if (!father) MfRefuse("No father");
  if (type == MfTool && father->IsSubTypeOf(MfTool)) MfRefuse("PrtTool can not aggregate an instance of PrtTool ");
  QORIDescendants_var siblings = father;
  return MakeTool(type, name, father, siblings ? siblings->GetPosition(destination) : 0);
}

QORISpecObject_var QORMfRootFactory::MadeCurrent(const QORISpecObject_var& tool) const {
  if (QORIPrtManagement_var part = GetPart()) part->SetCurrentTool(tool);
  return tool;
}

QORIMechanicalTool_var QORMfRootFactory::CreateTool(const QORUnicodeString& name) {
  return MadeCurrent(MakeTool(MfTool, name, GetPart(), 0));
}

QORISpecObject_var QORMfRootFactory::CreateOpenFeature(const QORUnicodeString&, const QORBaseUnknown_var& destination,
                                                       QORISpecObject_var position) {
  if (QORIHSXTool_var(destination)) MfRefuse("Destination undefined");
  QORISpecAttrAccess_var feature = Make(MfOpenFeature, "");
  if (!feature) return nullptr;
  feature->Refer(Keys::GetKeyOpenFeatureResultOUT(feature), Keys::GetKeyOpenFeatureResultIN(feature), feature);
  if (QORIPrtProceduralView_var chain = feature) chain->InsertInProceduralView(position);
  return feature;
}

// --- Parts ---

QORIPrtPart_var QORMfRootFactory::CreatePart(const QORUnicodeString& name, int option, const QORIProduct_var& father) {
  if (GetPart()) MfRefuse("MechanicalPart already exists ");
  QORISpecObject_var part = Make(MfPart, name);
  if (!part) MfRefuse("No feature type MechanicalPart");
  MakeReferencePlanes(part);
  QORIBasicTool_var mainBody = CreateTool("");
  if (QORIPrtManagement_var management = part) management->SetMainTool(mainBody);
  MakeProduct(part, option, father);
  if (QORISpecObject_var values = Make(MfDefaultValuesBag, ""))
    Store(part, &Keys::GetKeyMechanicalPart_DefaultValuesObject, values);
  MakeProperties(part);
  part->Update(nullptr);
  return part;
}

// The planes are features of another application: without it the part has none.
void QORMfRootFactory::MakeReferencePlanes(const QORISpecObject_var& part) const {
  const QORMathDirection x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);

  struct {
    const char* name;
    QORMathDirection first, second;
  } const planes[] = {{"xy-plane", x, y}, {"yz-plane", y, z}, {"zx-plane", z, x}};

  static const bool oldWorkshop = QORGetEnvValue("OLD_PRT_WORKSHOP");
  QORIHSXFactory_var factory = GetImpl();
  QORI3DWFFactory_var oldFactory = oldWorkshop ? GetImpl() : nullptr;
  QORListValQORISpecObject_var made;
  for (auto& [name, first, second] : planes) {
    QORMathPlane plane(QORMathPoint(0, 0, 0), first, second);
    if (oldFactory)
      made.Append(oldFactory->CreatePlane(name, plane));
    else if (factory && !oldWorkshop)
      made.Append(factory->CreatePlane(plane, name));
  }
  if (!oldWorkshop)
    for (const QORISpecObject_var& plane : made) QORIDescendants_var(part)->AppendChild(plane);
  for (const QORISpecObject_var& plane : made) {
    Store(part, &Keys::GetKeyMechanicalPart_ReferencePlanes, plane);
    if (QORIBloc_var bloc = plane) bloc->SetFixed(Fixed);  // constraints move everything else
  }
}

// In assemblies the part is seen as a product.
void QORMfRootFactory::MakeProduct(const QORISpecObject_var& part, int option, const QORIProduct_var& father) const {
  QORIContainerOfDocument_var document = QORILinkableObject_var(GetImpl())->GetDocument();
  QORIContainer* found = nullptr;
  if (!document || document->GetProductContainer(found) != S_OK) return;
  QORIAsmPiecesFactory_var factory = qor::Take(found);
  QORIProduct_var product = factory ? factory->CreateProduct(part->GetName(), option, father) : nullptr;
  if (!product) return;
  QORBaseUnknown_var content;
  int attached = product->AttachContent(part, "", content, 1);
  if (QORIProductInSession_var session = product) session->SetContentInSession(attached, 1, 0);
  for (const char* property : {"FromQORPart", "IsRoot"}) QORIProperty_var(product)->define_property(property, short(1));
  product->SetInstanceName(part->GetName());
}

void QORMfRootFactory::MakeProperties(const QORISpecObject_var& part) const {
  QORISpecAttrAccess_var properties = Make(MfPartProperties, MfPartProperties);
  if (!properties) return;

  struct {
    const char *name, *magnitude;
    Key key;
  } const parameters[] = {{"Volume", "VOLUME", &Keys::GetKeyMechanicalPartPropertiesVolume},
                          {"Mass", "MASS", &Keys::GetKeyMechanicalPartPropertiesMass},
                          {"WetArea", "AREA", &Keys::GetKeyMechanicalPartPropertiesWetArea}};

  QORICkeParmFactory_var factory = GetImpl();
  for (auto& [name, magnitude, key] : parameters) {
    QORICkeParm_var parameter = factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude(magnitude), name, 0);
    parameter->SetUserAccess(QORCke::ReadAccess);
    Store(properties, key, parameter);
    if (QORIDescendants_var children = properties) children->AppendChild(parameter);
  }

  QORISpecAttrAccess_var body = QORIPrtPart_var(part)->GetMainTool();
  properties->Refer(Keys::GetKeyMechanicalPartPropertiesResultIN(properties), Keys::GetKeyMechanicalToolResultOUT(body),
                    body);
  QORIDescendants_var(part)->AppendChild(properties);
  Store(part, &Keys::GetKeyMechanicalPart_PartProperties, properties);
  QORISpecObject_var(properties)->Update(nullptr);
}
