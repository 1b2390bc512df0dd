#include "products/services.h"

#include <algorithm>
#include <filesystem>
#include <memory>
#include <set>

#include "features/QORIAlias.h"
#include "features/QORIDocRoots.h"
#include "features/QORILinkableObject.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/paths/QORPathElement.h"
#include "features/records/Session.h"
#include "features/startups.h"
#include "products/QORIAProduct.h"
#include "products/ZALVOProduct.h"
#include "products/drawn_on.h"
#include "products/ways.h"
#include "scripting/QORIExecLogEnv.h"
#include "system/catalogs.h"
#include "system/errors.h"

using products::Feature, products::RecordOf;

int PrdTestCycle(const QORIProduct_var& reference, const QORIProduct_var& product, int) {
  Feature *upper = RecordOf(reference), *lower = RecordOf(product);
  return upper && lower && products::Holds(products::ReferenceOf(*upper), products::ReferenceOf(*lower));
}

QORIProduct_var PrdFindAssemblyFor(const QORIProduct_var& component, const QORIProduct_var& place) {
  Feature* record = RecordOf(place);
  return QORBaseUnknown_var(record ? products::FindAssemblyFor(RecordOf(component), *record) : nullptr);
}

QORIProduct_var PrdFindImported(QORUnicodeString& name, const QORIContainer_var& container,
                                const QORIProduct_var& father, const QORUnicodeString& file) {
  const std::string wanted = name.ToUtf8();
  for (int number = 1;; ++number) {
    QORIProduct_var found = FindStartUp(QORIAProduct::ClassName(), "ASMPRODUCT" + name, "", container);
    const bool showsAnother = found && !file.IsEmpty() && !found->ListShapes().Locate(file);
    if (!showsAnother && !PrdTestCycle(found, father, 1)) return found;
    name = wanted + "." + std::to_string(number);
  }
}

// --- New parts ---

// "Part2.QORPart" when an open document or its part has the first such name.
static QORUnicodeString NameOfNewPart() {
  const QORUnicodeString title = QORMsgCatalog::BuildMessage("QORPart", "Title", nullptr, 0, "Part");
  std::set<std::string> taken;
  const auto all = features::Session::Get().documents;  // a look at a product may open others
  for (features::Document* open : all) {
    auto* document = static_cast<QORDocument*>(open);
    if (document->IsNull()) continue;
    taken.insert(std::filesystem::path(document->GetDisplayName().ToUtf8()).stem().string());
    QORIProduct_var root = VMKGiveDocRootProduct(QORBaseUnknown_var(document));
    QORIProduct_var reference = root ? root->ReferenceOf() : nullptr;
    if (reference) taken.insert(reference->GetIdentifierText().ToUtf8());
  }
  for (int number = 1;; ++number) {
    std::string name = title.ToUtf8() + std::to_string(number);
    if (!taken.contains(name)) return name + ".QORPart";
  }
}

QORIProduct_var PrdAddNewPart(const QORIProduct_var& product) {
  QORIAProduct_var father = product;
  if (!father) return nullptr;
  const QORUnicodeString name = NameOfNewPart();
  QORDocument* document = QORDocument::Create("", "QORPart");
  document->SetDisplayName(name);
  QORIProduct_var added;
  QORError* error = qor::Guard([&] {
    if (QORInit_var init = QORBaseUnknown_var(document)) init->Init(0);
    QORIProduct_var root = VMKGiveDocRootProduct(QORBaseUnknown_var(document));
    if (root) added = father->AddComponent(root->ReferenceOf());
  });
  if (!added) document->Close();
  if (error) qor::Raise(error);
  return added;
}

// --- Places ---

QORMathTransformation ComputeTransfo(const QORPathElement& path) {
  QORMathTransformation place;
  QORPathElement walk(&path);
  walk.InitToTopElement();
  while (QORBaseUnknown* step = walk.NextChildElement())
    if (Feature* product = RecordOf(step)) place = place * products::OwnPlace(*product);
  return place;
}

QORMathTransformation ComputeTransfo(const QORPathElement* path) {
  return path ? ComputeTransfo(*path) : QORMathTransformation();
}

QORPathElement_var PrdFindBeside(const QORIProduct_var& place, const QORPathElement& path,
                                 const QORIProduct_var& neighbour) {
  QORPathElement_var found = qor::Take(new QORPathElement);
  QORPathElement walk(&path);
  walk.InitToLeafElement();
  QORBaseUnknown* step = walk.NextFatherElement();
  for (; step && !RecordOf(step); step = walk.NextFatherElement()) found->AddFatherElement(step);
  Feature *from = RecordOf(neighbour), *to = RecordOf(place);
  Feature* product = step && from && to ? products::FindBeside(*to, *RecordOf(step), *from) : nullptr;
  if (!product) return nullptr;
  for (; product; product = products::FatherOf(*product)) found->AddFatherElement(product);
  return found;
}

QORMathTransformation PrdNormalizeMatrix(const QORMathTransformation& transformation) {
  QORMathVector x = transformation.GetMatrix().GetFirstColumn(), y = transformation.GetMatrix().GetSecondColumn();
  x.Normalize();
  y = y - (x * y) * x;
  y.Normalize();
  return {QORMath3x3Matrix(x, y, x ^ y), transformation.GetVector()};
}

bool PrdIsRigid(const QORMathTransformation& transformation) {
  constexpr double Tolerance = 1e-3;
  QORMath3x3Matrix exact = PrdNormalizeMatrix(transformation).GetMatrix();
  return (exact - transformation.GetMatrix()).InfiniteNorm() < Tolerance;
}

// The call is entered without being made: whoever notes a motion makes it himself.
void SetMoveJournaling(const QORIMovable_var& movable, const QORMathTransformation& transformation) {
  qor::LogCall("Move", 0, ZALVOProduct_var(movable), [&](QORICallTrac2& call) {
    double numbers[12];
    transformation.GetCoef(numbers, 12);
    VARIANT motion[12];
    for (int i = 0; i < 12; ++i) {
      motion[i].kind = VARIANT::Real;
      motion[i].real = numbers[i];
    }
    call.SetArray(1, {12, motion});
  });
}

// --- Roots and instances ---

QORUnicodeString PrdDescribeWay(QORIProduct_var component) {
  QORUnicodeString way;
  for (; component && component->FatherOf(); component = component->FatherOf())
    way = qor::AliasOf(component) + (way.IsEmpty() ? "" : " / ") + way;
  return way;
}

QORIProduct_var VMKGiveDocRootProduct(const QORDocument_var& document) {
  for (QORIProduct_var product : qor::RootsOf(document))
    if (product) return product;
  return nullptr;
}

static void AddOnce(std::vector<std::string>& files, const std::string& file) {
  if (!file.empty() && !std::ranges::count(files, file)) files.push_back(file);
}

static void AddMissingOf(QORDocument* document, std::set<const void*>& passed, std::vector<std::string>& files) {
  if (document && passed.insert(document).second)
    for (const std::string& file : features::ListMissingFiles(*document)) AddOnce(files, file);
}

static void AddMissing(Feature& product, std::set<const void*>& passed, std::vector<std::string>& files) {
  Feature& reference = products::ReferenceOf(product);
  if (!passed.insert(&reference).second) return;
  AddOnce(files, products::MissingFileOf(product));
  AddMissingOf(QORDocument::Of(&reference), passed, files);
  for (Feature* component : products::ComponentsOf(reference)) AddMissing(*component, passed, files);
}

std::vector<std::string> PrdListMissingFiles(const QORDocument_var& document) {
  std::set<const void*> passed;
  std::vector<std::string> files;
  for (auto& root : qor::RootsOf(document))
    if (Feature* product = RecordOf(root)) AddMissing(*product, passed, files);
  AddMissingOf(document, passed, files);
  return files;
}

std::vector<std::string> PrdListLeftBehind(const QORDocument_var& document) {
  std::vector<std::string> files;
  std::set<Feature*> shown;
  for (auto& root : qor::RootsOf(document))
    if (Feature* product = RecordOf(root)) shown.merge(products::ListReferences(*product));
  for (Feature* part : shown)
    products::ForEachSource(*part, [&](Feature&, Feature& source) {
      const QORDocument& assembly = *QORDocument::Of(&products::RootOf(source));
      if (!shown.contains(&products::ReferenceOf(source)) && features::AreCopies(*document.Get(), assembly))
        AddOnce(files, QORDocument::Of(part)->GetPlace());
    });
  std::ranges::sort(files);
  return files;
}

std::vector<std::string> PrdListAstray(const QORIProduct_var& assembly) {
  std::vector<std::string> files;
  if (Feature* record = RecordOf(assembly))
    for (const products::DrawnOn& on : products::ListDrawnElsewhere(products::ReferenceOf(*record)))
      if (!products::IsSamePlace(products::WorldPlace(*on.part), on.place))
        AddOnce(files, QORDocument::Of(&products::ReferenceOf(*on.part))->GetPlace());
  std::ranges::sort(files);
  return files;
}

std::vector<std::string> PrdListUnfit(const QORIProduct_var& assembly) {
  std::vector<std::string> names;
  Feature* record = RecordOf(assembly);
  for (Feature* reference : record ? products::ListReferences(*record) : std::set<Feature*>())
    for (Feature* component : products::ComponentsOf(*reference))
      for (const products::DrawnOn& on : products::ListCopiedOn(*component))
        if (!products::IsDrawnHere(*component) && !products::IsSamePlace(on.place, products::OwnPlace(*component)))
          AddOnce(names, qor::AliasOf(QORBaseUnknown_var(component)).ToUtf8());
  std::ranges::sort(names);
  return names;
}

static void AddInstances(Feature& product, const Feature& reference, QORListValQORBaseUnknown_var& found) {
  for (Feature* below : products::Below(product)) {
    if (&products::ReferenceOf(*below) == &reference) found.Append(below);
    AddInstances(*below, reference, found);
  }
}

QORListValQORBaseUnknown_var QORProdListAllVisualizableInstances(const QORBaseUnknown_var& product) {
  QORListValQORBaseUnknown_var found;
  Feature* record = RecordOf(product);
  if (!record) return found;
  for (auto* document : std::vector(features::Session::Get().documents))
    for (auto& root : qor::RootsOf(document))
      if (Feature* top = RecordOf(root)) AddInstances(*top, products::ReferenceOf(*record), found);
  return found;
}

_SEQUENCE_octet PrdGetExternalContextName(const QORIProduct_var& product, int context) {
  QORILinkableObject_var instance = product ? product->ContextInstance(context) : nullptr;
  return instance ? instance->GetName_B(QORILinkableObject::StoredName) : _SEQUENCE_octet();
}

// --- Updates ---

// A damaged assembly may list something as its component that is no product.
static QORISpecObject_var ContentOf(Feature& reference) {
  QORIProduct_var product = QORBaseUnknown_var(&reference);
  return product ? product->ContentOf(0) : nullptr;
}

static bool IsUpToDate(Feature& reference, std::set<Feature*>& asked) {
  if (!asked.insert(&reference).second) return true;
  for (Feature* component : products::ComponentsOf(reference))
    if (!IsUpToDate(products::ReferenceOf(*component), asked)) return false;
  QORISpecObject_var content = ContentOf(reference), self = QORBaseUnknown_var(&reference);
  return self->IsUpToDate(nullptr) && (!content || content->IsUpToDate(nullptr));
}

bool PrdIsUpToDate(const QORIProduct_var& product) {
  std::set<Feature*> asked;
  Feature* record = RecordOf(product);
  return !record || IsUpToDate(products::ReferenceOf(*record), asked);
}

static void ListForUpdate(Feature& reference, std::set<Feature*>& listed, QORListValQORISpecObject_var& list) {
  if (!listed.insert(&reference).second) return;
  for (Feature* component : products::ComponentsOf(reference))
    ListForUpdate(products::ReferenceOf(*component), listed, list);
  QORISpecObject_var content = ContentOf(reference);
  if (QORDocument* home = QORDocument::Of(content))
    for (features::Document* source : features::SourcesOf(*home))
      if (Feature* root = RecordOf(VMKGiveDocRootProduct(static_cast<QORDocument*>(source))))
        ListForUpdate(products::ReferenceOf(*root), listed, list);
  if (content) list.Append(content);
  list.Append(QORISpecObject_var(QORBaseUnknown_var(&reference)));
}

QORListValQORISpecObject_var PrdListForUpdate(const QORIProduct_var& product) {
  QORListValQORISpecObject_var list;
  std::set<Feature*> listed;
  if (Feature* record = RecordOf(product)) ListForUpdate(products::ReferenceOf(*record), listed, list);
  return list;
}
