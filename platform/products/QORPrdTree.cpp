#include "products/QORPrdTree.h"

#include <filesystem>
#include <set>
#include <string>

#include "features/QORIDocEvents.h"
#include "features/QORIModelEvents.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "features/records/attributes.h"
#include "features/records/copy.h"
#include "products/QORIProduct.h"
#include "products/successors.h"

using products::Feature, products::RecordOf;

static int (*uiComponentTest)(QORBaseUnknown*) = nullptr;

void PrdSetUIComponentTest(int (*test)(QORBaseUnknown*)) { uiComponentTest = test; }

static int IsUIComponent(QORBaseUnknown* product, const GUID*) { return uiComponentTest && uiComponentTest(product); }

QOR_REGISTER(QORPrdTree, DataExtension, "QORProductStructure1", "ASMPRODUCT")
QOR_ANSWERS(QORPrdTree, QORIAProduct)
QOR_ANSWERS(QORPrdTree, QORIPathAccess)
QOR_ANSWERS_IF(QORPrdTree, QORIUIComponent, IsUIComponent)

QORPrdTree& QORPrdTree::Of(Feature& product) {
  QORIAProduct_var face = QORBaseUnknown_var(&product);
  return dynamic_cast<QORPrdTree&>(*static_cast<QORIAProduct*>(face));
}

QORIProduct_var QORPrdTree::AddNewProduct(const QORUnicodeString& name) {
  Feature* made = products::MakeReference(*products::ReferenceOf(products::Present(GetImpl())).container, name);
  return made ? AddComponent(QORBaseUnknown_var(made)) : QORIProduct_var();
}

// What instances are called after: a reference whose file is missing has no part number now, but most are called as
// their file.
static std::string StemOf(Feature& reference) {
  const auto number = features::Read<QORUnicodeString>(reference, products::Attribute().partNumber, 0);
  return number.IsEmpty() ? std::filesystem::path(products::MissingFileOf(reference)).stem().string() : number.ToUtf8();
}

// The wanted name, or "Wheel.3", where no other component of the father has that name.
static QORUnicodeString NameInstance(Feature& father, Feature& reference, const QORUnicodeString& wanted = {}) {
  std::set<std::string> taken;
  for (Feature* sibling : products::ComponentsOf(father)) taken.insert(sibling->name.ToUtf8());
  if (!wanted.IsEmpty() && !taken.contains(wanted.ToUtf8())) return wanted;
  const std::string start = StemOf(reference) + ".";
  int number = 1;
  while (taken.contains(start + std::to_string(number))) ++number;
  return start + std::to_string(number);
}

// Other products show the same one.
static void TellElsewhere(Feature& reference) {
  QORBaseUnknown_var document(reference.container->document);
  QORIDocEvents_var events = document;
  QORSpecNotification change({&reference});
  if (events) GetDefaultCallbackManager(document)->DispatchCallbacks(events->GetPasteEvent(), &change, nullptr);
}

QORIProduct_var QORPrdTree::AddComponent(const QORIProduct_var& product) {
  Feature* given = RecordOf(product);
  Feature &father = products::ReferenceOf(products::Present(GetImpl())),
          &reference = given ? products::ReferenceOf(*given) : father;
  if (products::Holds(reference, father)) return nullptr;
  products::FindSuccessors();
  return Hold(*features::Instanciate(products::StandIn(reference, *father.container), NameInstance(father, reference),
                                     *father.container));
}

QORIProduct_var QORPrdTree::AddCopy(Feature& component, const QORMathTransformation& place) {
  Feature &father = products::ReferenceOf(products::Present(GetImpl())), &reference = products::ReferenceOf(component);
  if (products::Holds(reference, father)) return nullptr;
  QORUnicodeString name = NameInstance(father, reference, component.automatic ? QORUnicodeString() : component.name);
  auto copy = products::CopyComponent(component, name, *father.container);
  products::SetOwnPlace(*copy, place);
  return Hold(*copy);
}

QORIProduct_var QORPrdTree::Hold(Feature& component) {
  Feature &self = products::Present(GetImpl()), &father = products::ReferenceOf(self);
  features::WriteLink(father, products::Attribute().components, &component, 0);

  Feature* shown = products::FindBelow(self, component);
  QORCreate notice(shown, &self);
  QORIModelEvents_var(QORBaseUnknown_var(&self))->Dispatch(notice);
  TellElsewhere(father);
  return QORBaseUnknown_var(shown);
}

QORListValQORBaseUnknown_var QORPrdTree::ListProducts() {
  QORListValQORBaseUnknown_var list;
  for (Feature* product : products::Below(products::Present(GetImpl()))) list.Append(product);
  return list;
}

QORPathElement* QORPrdTree::GetPathElement() {
  auto* path = new QORPathElement;
  for (Feature* step = RecordOf(GetImpl()); step; step = products::FatherOf(*step)) path->AddFatherElement(step);
  return path;
}
