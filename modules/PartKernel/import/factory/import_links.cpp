// The links of imports. In an assembly, three features lie between an import and its source:
//
//   import ── MfInput ── input of the context ── connector ── source
//   (in the part edited, the last of them with its product)    (in the assembly)
//
// Outside of an assembly the MfInput holds the source itself.
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/import/factory/QORMfImportFactory.h"
#include "PartKernel/import/factory/Unfinished.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "features/QORIContainer.h"
#include "features/QORILinkableObject.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "features/startups.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/QORIConnector.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIProduct.h"

using Feature = QORISpecObject_var;
using Keys = QORKeySetMechMod;

// --- In an assembly ---

Feature QORMfImportFactory::CreateContextualLink(Path* selection, Path* active) {
  Unfinished made;
  Feature link = LinkInAssembly(selection, active, made);
  made.Keep();
  return link;
}

static void Check(int status, const char* failure) {
  if (status < 0) qor::Raise(new QORMfErrInternalError(failure));
}

Feature QORMfImportFactory::LinkInAssembly(Path* selection, Path* active, Unfinished& made) {
  QORPathElement_var seen;
  const int number = ChooseContext(selection, active, seen);
  QORIProduct_var context = GetContextProduct(active), source = GetSelectedProduct(seen);
  QORIPrtPart_var part = Part();
  QORIProduct_var product = part ? part->GetRootProduct() : nullptr;
  if (!context || !source || !product) qor::Raise(new QORMfErrInternalError("No Link with another QORPart"));
  QORIConnector_var connector = made.Add(source->MakeConnector(selection->GetLeafElement(), nullptr));

  if (number > product->ContextCount()) {
    Check(product->AddContext(context), " AddContext failed ");
    made.Add([=] { product->DropContext(number); });
  }
  QORIPrdContextInput_var input;
  QORIAsmPiecesFactory_var factory = Feature(product)->GetFeatContainer();
  Check(factory->CreateProductInput(input), " AddInput failed ");
  made.Add(input);
  Check(product->AddContextInput(input, number), " AddInput to context failed ");
  Check(input->LinkTo(connector), " Link Input to Connector failed ");
  return made.Add(CreateMfInput(input));
}

// --- Outside of it ---

Feature QORMfImportFactory::CreateLocalInput(Path* selection) {
  Feature source = FindOn<QORI3DGeometricalElement>(selection);
  return source ? CreateMfInput(source) : nullptr;
}

// --- The link itself ---

Feature QORMfImportFactory::GetMfInputStartUp(const QORIContainer_var& container) {
  if (Feature known = FindStartUp(QORISpecObject::ClassName(), MfInput, MfInput, container)) return known;
  Feature made = CreateStartUp(MfInput, MfInput, QORISpecObject::ClassName(), container, "", nullptr);
  made->AddAttribute(MaPrdInput, tk_specobject, sp_IN);
  return made;
}

// The link looks after its source by itself, so the attribute is no input.
Feature QORMfImportFactory::CreateMfInput(const Feature& productInput) {
  QORISpecAttrAccess_var part = Part();
  if (!part) return nullptr;
  Feature link = qor::Take(GetMfInputStartUp(GetImpl())->Instanciate("", GetImpl(), 0));
  QORISpecAttrAccess_var attributes = link;
  QORISpecAttrKey* input = Keys::GetKeyMfInputPrdInput(attributes);
  attributes->SetSpecObject(input, productInput);
  attributes->SetQuality(input, sp_NEUTRAL);
  link->AddAttribute(RefUpdateStamp, tk_integer, sp_NEUTRAL);
  part->Append(Keys::GetKeyMechanicalPartExternalPartInputs(part), link);
  return link;
}

int QORMfImportFactory::BuildAssociativity(const Feature& import, const Feature& input, Path*) {
  QORISpecAttrAccess_var attributes = import;
  attributes->SetSpecObject(Keys::GetKeyGeometricalElement3DFromExternalSpecification(attributes), input);
  MarkImport(import);
  QORIMechanicalImport_var linked = import;
  if (Feature source = linked ? linked->GetSelectedFeatureInSourceProduct() : nullptr)
    RecordStampOfReference(input, source);
  QORIProperty_var part = Part();
  if (part && !part->is_property_defined("ContextualPart")) part->define_property("ContextualPart", CORBAAny(short(1)));
  return 0;
}

// Faces of imports are named in a way of their own.
void QORMfImportFactory::MarkImport(const Feature& import) const {
  import->AddAttribute("_MMLVersioning", tk_integer, sp_NEUTRAL)->SetInteger(0);
}
