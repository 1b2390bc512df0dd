#include "PartDesk/document/QORPartDoc.h"

#include <cstring>
#include <memory>

#include "PartDesk/document/opening.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIInstanceCounter.h"
#include "PartDesk/services/QORMMUITimer.h"
#include "PartFacets/interfaces/QORIDimProvider.h"
#include "PartFacets/interfaces/QORIDimTest.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "features/QORICatalogManager.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIProperty.h"
#include "features/QORIStoredProjectFlag.h"
#include "features/clipboard/QORFormat.h"
#include "features/documents/QORDocument.h"
#include "features/documents/files.h"
#include "knowledge/outside/QORIMaterialSupport.h"
#include "products/services.h"

QOR_REGISTER(QORPartDoc, DataExtension, "RidadudovaZavuzazUI", "QORPart")
QOR_ANSWERS(QORPartDoc, QORInit)
QOR_ANSWERS(QORPartDoc, QORIDocRoots)
QOR_ANSWERS(QORPartDoc, QORIContainerOfDocument)
QOR_ANSWERS(QORPartDoc, QORIPartDoc)

static QORMMUIInstanceCounter counter("QORPartDoc");

QORPartDoc::QORPartDoc() { counter.Add(qor::Unknown(this)); }

QORPartDoc::~QORPartDoc() { counter.Remove(qor::Unknown(this)); }

QORDocument* QORPartDoc::Document() const {
  auto* document = static_cast<QORDocument*>(GetImpl());
  if (document->IsNull()) features::RefuseFile("Gone", document->GetStorageName().ToUtf8());
  return document;
}

// --- The containers ---

static QORIContainer_var FindMember(const QORIContainer_var& holder, const char* type) {
  if (holder)
    for (auto& member : holder->ListMembers(QORIContainer::ClassName()))
      if (!std::strcmp(member->GetImpl()->IsA(), type)) return member;
  return nullptr;
}

QORPartDoc::Layout QORPartDoc::FindContainer() {
  features = qor::Take(Document()->GetRootContainer(QORIPrtContainer::ClassName()));
  if (features) return RootContainer;
  QORIContainer_var compound = Document()->GetCompoundContainer();
  features = FindMember(compound, "QORPrtCont");
  if (!features) return New;
  bool hasProducts = FindMember(compound, "QORProdCont") != nullptr;
  documentTrace(hasProducts ? "JWR2ContainerStructure" : "JWR1CompositeContainerStructure");
  return hasProducts ? Compound : FeatureContainer;
}

static void BindFormats() {
  QORFormat::OpenSession();
  SpecBindNativeFormat("QORPrtCont", "As specified in Part document");
  for (const char* material : {"QORMaterialCont", "AsMaterialCont"}) SpecBindNativeFormat(material, "");
  for (const char* native : {"ZALVO_SPEC", "ZALVO_RESULT"}) ZALVOBindNativeFormat(native);
}

QORIPrtContainer_var QORPartDoc::GetContainer() {
  if (std::exchange(waits, false)) Restore();
  if (layout != Unknown) return features;
  QORMMUITimer timer("QORPartDoc::GetContainer");
  layout = FindContainer();
  if (layout == New) CreateContainers();
  BindFormats();
  return features;
}

// Containers ask the document for others while they are made: each is known as soon as it is there.
void QORPartDoc::CreateContainers() {
  const char* any = QORIContainer::ClassName();
  ZALVOCreateRootContainer(Document(), "AppliCont", any, "");
  QORIFactoryOfContainers_var factory = Document()->GetCompoundContainer();
  if (!factory) return;
  QORICatalogManager_var products = factory->CreateContainer("QORProdCont", any, "QORFeatCont");
  products->OpenCatalog("ProductModel.feat", any);
  features = factory->CreateContainer("QORPrtCont", QORIPrtContainer::ClassName(), "QORProdCont");
  OpenFeatureCatalogs(factory->CreateContainer("QORTTRSCont", any, "QORFeatCont"), false);
  factory->CreateContainer("ZRKGeom", any, "");
  QORInit_var names = factory->CreateContainer("QORMFBRP", any, "");
  if (names) names->Init(1);
  factory->CreateContainer("QORSeeBodyCont", any, "");
  QORIFactoryOfContainers_var(features)->CreateContainer("QORTmpFeatCont", any, "QORFeatCont");
  OpenFeatureCatalogs(features, false);
}

QORIContainer_var QORPartDoc::Holder() {
  GetContainer();
  if (layout == RootContainer || layout == FeatureContainer) return features;
  return Document()->GetCompoundContainer();
}

static HRESULT Give(const QORIContainer_var& found, QORIContainer*& container) {
  if (!found) return E_FAIL;
  found->AddRef();
  container = found;
  return S_OK;
}

HRESULT QORPartDoc::GiveMember(const char* type, QORIContainer*& container) {
  return Give(FindMember(Holder(), type), container);
}

HRESULT QORPartDoc::GetProductContainer(QORIContainer*& container) {
  QORIContainer_var holder = Holder();
  return holder == features ? Give(holder, container) : GiveMember("QORProdCont", container);
}

HRESULT QORPartDoc::GetSpecContainer(QORIContainer*& container) { return Give(GetContainer(), container); }

HRESULT QORPartDoc::GetResultContainer(QORIContainer*& container) { return GiveMember("ZRKGeom", container); }

HRESULT QORPartDoc::GetBRepContainer(QORIContainer*& container) { return GiveMember("QORMFBRP", container); }

QORBaseUnknown* QORPartDoc::GetRootContainer(const char* interfaceName) {
  QORIPrtContainer_var container = GetContainer();
  return container ? container->QueryInterface(interfaceName) : nullptr;
}

HRESULT QORPartDoc::IsCreatedNow() {
  GetContainer();
  return layout == New ? S_OK : E_FAIL;
}

HRESULT QORPartDoc::GetStoredLevel(int& kind, int& count) {
  constexpr int ofParts = 5, current = 3;
  int levels = current;
  if (IsCreatedNow() != S_OK) {
    QORIStoredProjectFlag_var stored = qor::Take(Document()->GetRootContainer(QORIContainer::ClassName()));
    levels = stored ? stored->GetStoredFlags().Size() : 0;
  }
  if (!levels) return E_FAIL;
  kind = ofParts;
  count = levels;
  return S_OK;
}

// --- Its start ---

void QORPartDoc::Init(int) {
  QORMMUITimer timer("QORPartDoc::Init");
  Document()->BeginWork();
  GetContainer();
  QORIContainer* products = nullptr;
  if (GetProductContainer(products) == S_OK) PrdInitContainerForPrdStructure(qor::Take(products));

  if (layout == New) MakePart();
  waits = IsPartialLoad() && layout != New && layout != RootContainer;
  if (!waits) Restore();
  QORIPrtContainer_var part = features;
  if (QORInit_var names = part ? part->GetBRepContainer() : nullptr) names->Init(1);
  Subscribe();
  // Whoever carries the material listens to its parameter from the first question on.
  if (part) [[maybe_unused]]
    QORIMaterialSupport_var listens = part->GetPart();
  if (QORIDimTest_var test = features) test->SetProvider(features);
}

void QORPartDoc::Restore() {
  if (QORInit_var container = features) container->Init(1);
}

// "C:\parts\Lever.QORPart" is the part "Lever".
static QORUnicodeString NameOfPart(QORUnicodeString name) {
  name.ReplaceSubString(".QORPart", "");
  int separator = name.SearchSubStringFromEnd("\\");
  if (separator < 0) separator = name.SearchSubStringFromEnd("/");
  name.Remove(0, separator + 1);
  return name;
}

void QORPartDoc::MakePart() {
  QORIMechanicalRootFactory_var factory = features;
  if (!factory) return;
  QORUnicodeString name = NameOfPart(Document()->GetDisplayName());
  factory->CreatePart(name, 1, nullptr);
  NameProduct(name);
}

void QORPartDoc::NameProduct(const QORUnicodeString& name) {
  std::unique_ptr<QORListValQORBaseUnknown_var> roots(GiveDocRoots());
  if (roots->Size() != 1) return;
  QORISpecObject_var feature = (*roots)[1];
  if (!(feature->GetName() == name)) feature->SetName(name);
  QORIProduct_var reference = product->ReferenceOf();
  if (!reference) reference = product;
  if (!(reference->GetIdentifierText() == name)) reference->SetIdentifierText(name);
}

QORListValQORBaseUnknown_var* QORPartDoc::GiveDocRoots() {
  auto* roots = new QORListValQORBaseUnknown_var;
  QORIContainer* found = nullptr;
  if (!product && GetProductContainer(found) == S_OK)
    for (QORBaseUnknown_var member : qor::Take(found)->ListMembers(QORIProduct::ClassName()))
      if (QORIProperty_var properties = member; properties && properties->is_property_defined("FromQORPart")) {
        product = member;
        break;
      }
  if (product)
    roots->Append(product);
  else
    documentTrace("pas de produit trouve dans QORPart");
  return roots;
}
