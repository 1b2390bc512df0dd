#include "PartKernel/clipboard/QORPartLinks.h"

#include <memory>
#include <unordered_set>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPartLinks.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "features/CORBAAny.h"
#include "features/QORIAlias.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIDocRoots.h"
#include "features/QORILinkableObject.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "products/QORIConnector.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIProduct.h"
#include "products/services.h"

QOR_REGISTER(QORPartLinks, DataExtension, "RidadudovaZavuzaz", "QORPart")
QOR_ANSWERS(QORPartLinks, QORIDocLinks)

namespace {
using Feature = QORISpecObject_var;

enum LinkKind { OfOneImport = 0, OfWholeBody = 1 };

// The octets that a connector keeps of its target; null when it has no such attribute.
std::unique_ptr<_SEQUENCE_octet> TargetOf(const Feature& connector) {
  QORISpecAttribute_var target = connector ? connector->GetAttribute("_ShapeConnector") : nullptr;
  return target ? std::make_unique<_SEQUENCE_octet>(target->GetOctets()) : nullptr;
}

_SEQUENCE_octet SourceOf(const Feature& import) {
  QORISpecAttribute_var held = import->GetAttribute(MaExternalSpecification);
  Feature link = held ? held->GetSpecObject() : nullptr;
  QORISpecAttrAccess_var values = link;
  if (!values) return {};
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyMfInputPrdInput(values);
  QORBaseUnknown_var input = values->GetSpecObject(key);
  if (!input) input = values->GetExternal(key);
  if (!input) return {};
  QORIPrdContextInput_var context = input;
  if (!context) return QORILinkableObject_var(input)->GetName_B(QORILinkableObject::StoredName);
  QORIConnector_var connector;
  if (context->GetConnector(connector) == E_FAIL) return {};
  auto target = TargetOf(connector);
  return target ? *target : _SEQUENCE_octet();
}

class LinkList {
 public:
  LinkList(QORListValQORUnicodeString& names, QORListVal_SEQUENCE_octet& identifiers, QORRawCollint& kinds)
      : names(names), identifiers(identifiers), kinds(kinds) {}

  // Imports that a body lists, or that stand in the body for external references, are told with that body.
  void AddImportsOf(const QORListValQORBaseUnknown_var& members) {
    for (const Feature member : members) {
      QORISpecAttribute_var listed = QORIBasicTool_var(member) ? member->GetAttribute(MaListOfImports) : nullptr;
      QORIMechanicalFeature_var element = member;
      QORIPrtPart_var part = element ? element->GetPart() : nullptr;
      if (listed)
        AddBody(member, listed);
      else if (part && part->GetBodyForExternalReferences() == member)
        AddContext(member, part);
    }
    for (const Feature member : members)
      if (QORIMechanicalImport_var(member) && IsNew(member)) Add(member, SourceOf(member), OfOneImport);
  }

 private:
  void Add(const QORIAlias_var& feature, const _SEQUENCE_octet& identifier, LinkKind kind) {
    names.Append(feature ? feature->GetAlias() : QORUnicodeString());
    identifiers.Append(identifier);
    kinds.Append(kind);
  }

  bool IsNew(const Feature& import) { return done.insert(import->GetImpl()).second; }

  void AddBody(const Feature& body, const QORISpecAttribute_var& imports) {
    if (_SEQUENCE_octet reference = body->GetSequenceReference(); !reference.empty()) Add(body, reference, OfWholeBody);
    for (int i = 1; i <= imports->Size(); ++i) {
      Feature import = imports->GetSpecObject(i);
      if (!QORIMechanicalImport_var(import)) continue;
      IsNew(import);
      Add(import, SourceOf(import), OfOneImport);
    }
  }

  void AddContext(const Feature& body, const QORIPrtPart_var& part) {
    QORIProduct_var product = part->GetRootProduct();
    Add(body, product ? PrdGetExternalContextName(product, product->CurrentContext()) : _SEQUENCE_octet(), OfWholeBody);
    for (const Feature& import : qor::DescendantsOf(body, QORIMechanicalImport::ClassName())) {
      IsNew(import);
      Feature connector = QORIMechanicalImport_var(import)->GetRelayFeature();
      auto target = TargetOf(connector);
      if (!connector || target) Add(import, target ? *target : _SEQUENCE_octet(), OfOneImport);
    }
  }

  QORListValQORUnicodeString& names;
  QORListVal_SEQUENCE_octet& identifiers;
  QORRawCollint& kinds;
  std::unordered_set<QORBaseUnknown*> done;
};
}  // namespace

void QORPartLinks::GetDocLinks(QORListValQORUnicodeString& names, QORListVal_SEQUENCE_octet& identifiers,
                               QORRawCollint& kinds) {
  QORInit_var document = GetImpl();
  QORIContainer_var root = document ? qor::Take(document->GetRootContainer(QORIContainer::ClassName())) : nullptr;
  if (!root) return;
  QORListValQORBaseUnknown_var members = root->ListMembers(QORISpecObject::ClassName());
  LinkList(names, identifiers, kinds).AddImportsOf(members);
  QORICompoundContainer_var all = QORDocument::Of(GetImpl())->GetCompoundContainer();
  QORIPartLinks_var materials = all ? QORBaseUnknown_var(all->GetContainer("MaterialDataCont")) : nullptr;
  if (materials) materials->GetLinksNames(names, identifiers, kinds);
  for (const QORIPartLinks_var member : members)
    if (member) member->GetLinksNames(names, identifiers, kinds);
}

QORISpecObject_var QORMfGetDocumentRootSpec(const QORBaseUnknown_var& object) {
  QORILinkableObject_var linkable = object;
  QORListValQORBaseUnknown_var roots = qor::RootsOf(linkable ? QORBaseUnknown_var(linkable->GetDocument()) : nullptr);
  if (!roots.Size()) return nullptr;
  QORIProduct_var product = roots[1];
  QORIProperty_var properties = product;
  if (properties && properties->is_property_defined("FromQORPart")) return product->ContentOf(0);
  return roots[1];
}
