#include "products/services.h"

#include <memory>

#include "features/QORIDocRoots.h"
#include "features/QORILinkableObject.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "features/records/Session.h"
#include "products/ZALVOProduct.h"
#include "products/model.h"
#include "scripting/ExecutionLog.h"
#include "scripting/dispatch.h"

using products::Feature, products::RecordOf;

int PrdTestCycle(const QORIProduct_var& reference, const QORIProduct_var& product, int) {
  Feature *upper = RecordOf(reference), *lower = RecordOf(product);
  return upper && lower && products::Holds(products::ReferenceOf(*upper), products::ReferenceOf(*lower));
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

QORMathTransformation PrdNormalizeMatrix(const QORMathTransformation& transformation) {
  QORMathVector x = transformation.GetMatrix().GetFirstColumn(), y = transformation.GetMatrix().GetSecondColumn();
  x.Normalize();
  y = y - (x * y) * x;
  y.Normalize();
  return {QORMath3x3Matrix(x, y, x ^ y), transformation.GetVector()};
}

// The call is entered without being made: whoever notes a motion makes it himself.
void SetMoveJournaling(const QORIMovable_var& movable, const QORMathTransformation& transformation) {
  ZALVOProduct_var product = movable;
  if (!product || !qor::ExecutionLog::IsRecording()) return;
  double numbers[12];
  transformation.GetCoef(numbers, 12);
  qor::Variant motion = qor::VariantArray(std::vector<qor::Variant>(numbers, numbers + 12));
  for (auto* table : qor::TablesOf(product))
    for (auto& operation : table->operations)
      if (operation.name == "Move") qor::LoggedCall(product, *table, operation, &motion).End(S_OK, {});
}

// --- Roots and instances ---

static std::unique_ptr<QORListValQORBaseUnknown_var> RootsOf(const QORBaseUnknown_var& document) {
  QORIDocRoots_var roots = document;
  return std::unique_ptr<QORListValQORBaseUnknown_var>(roots ? roots->GiveDocRoots() : nullptr);
}

QORIProduct_var VMKGiveDocRootProduct(const QORDocument_var& document) {
  if (auto roots = RootsOf(document))
    for (QORIProduct_var product : *roots)
      if (product) return product;
  return nullptr;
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
    if (auto roots = RootsOf(document))
      for (auto& root : *roots)
        if (Feature* top = RecordOf(root)) AddInstances(*top, products::ReferenceOf(*record), found);
  return found;
}

_SEQUENCE_octet PrdGetExternalContextName(const QORIProduct_var& product, int context) {
  QORILinkableObject_var instance = product ? product->ContextInstance(context) : nullptr;
  return instance ? instance->GetName_B(QORILinkableObject::StoredName) : _SEQUENCE_octet();
}
