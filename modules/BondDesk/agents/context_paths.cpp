#include "BondDesk/agents/context_paths.h"

#include "BondDesk/traces.h"
#include "features/QORISpecObject.h"
#include "products/QORIProduct.h"
#include "products/services.h"

static QORIProduct_var ProductOn(const QORPathElement* path) {
  return path ? qor::Take(path->SearchObject(QORIProduct::ClassName())) : QORBaseUnknown_var();
}

static void AppendSteps(const QORPathElement* from, QORPathElement& to) {
  QORPathElement steps(from);
  steps.InitToTopElement();
  while (QORBaseUnknown* object = steps.NextChildElement()) to.AddChildElement(object);
}

unsigned char IsValidElemForCtx(const QORPathElement* edited, const QORPathElement* selected, int& level) {
  level = 0;
  if (!edited || !selected) return 0;
  QORIProduct_var editedProduct = ProductOn(edited);
  QORIProduct_var reference = editedProduct ? editedProduct->ReferenceOf() : nullptr;
  if (!reference) return 0;
  int contexts = reference->ContextCount();
  if (contexts == 0) {
    qor::ContextTrace().Put("      Edited product is not contextual\n");
    return 1;
  }
  QORIProduct_var selectedProduct = ProductOn(selected);
  if (!selectedProduct) return 0;
  if (selectedProduct == editedProduct) return 1;

  for (int number = contexts; number >= 1; --number) {
    QORIProduct_var definition = reference->ContextInstance(number);
    if (!definition) continue;
    if (definition == editedProduct) return 1;
    if (!PrdFindBeside(definition, *selected, editedProduct)) continue;
    level = number;
    qor::ContextTrace().Put(("      The element lies in context " + std::to_string(number) + "\n").c_str());
    return 1;
  }
  qor::ContextTrace().Put("      The element lies in no context of the edited product\n");
  return 0;
}

HRESULT TranslatePathFromInstanceToRefCtx(const QORPathElement* edited, const QORPathElement* selected, int level,
                                          QORPathElement* output) {
  if (!edited || !selected || !output || level < 1) return E_FAIL;
  QORIProduct_var editedProduct = ProductOn(edited);
  QORIProduct_var reference = editedProduct ? editedProduct->ReferenceOf() : nullptr;
  if (!reference || reference->ContextCount() < level) return E_FAIL;
  QORIProduct_var definition = reference->ContextInstance(level);
  if (!definition) return E_FAIL;
  if (definition == editedProduct) {
    AppendSteps(selected, *output);
    return S_OK;
  }
  QORPathElement_var seen = PrdFindBeside(definition, *selected, editedProduct);
  if (!seen) return E_FAIL;
  AppendSteps(seen, *output);
  return S_OK;
}
