#include "PartKernel/clipboard/linked_copies.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalExport.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORILinkableObject.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/records/Container.h"
#include "features/records/catalogs.h"
#include "features/startups.h"

bool IsLinkedResult(const QORFormat* format) { return format && format->IsNamed("QORPrtResult"); }

bool HasResult(const QORBaseUnknown_var& body) {
  QORListValQORBaseUnknown_var exported;
  if (QORIMechanicalExport_var exports = body) exports->ListExportableFeatures(exported);
  return std::ranges::any_of(exported, [](auto& result) { return !qor::IsInactive(result); });
}

QORISpecObject_var CopyInName(const QORISpecObject_var& source, const QORBaseUnknown_var& clipboard) {
  QORISpecObject_var copy = qor::Take(source->GetStartUp()->Instanciate("", clipboard, 0));
  QORSpecChangeReference(copy, source);
  return copy;
}

QORISpecObject_var SourceOfCopy(const QORISpecObject_var& copy) {
  QORILinkableObject_var(copy)->ExternalBindPointedObjects();
  QORISpecObject_var source = copy->GetReference();
  if (!source || source == copy->GetStartUp()) qor::Raise(new QORMfErrCCP(copy->GetDisplayName()));
  return source;
}

void OpenSources(const QORISpecObject_var& body) {
  const QORListValQORISpecObject_var imports = qor::DescendantsOf(body, QORIMechanicalImport::ClassName());
  for (const QORISpecObject_var& import : imports)
    QORILinkableObject_var(import->GetAttribute(MaExternalSpecification)->GetSpecObject())
        ->ExternalBindPointedObjects();
  if (imports.Size()) QORILinkableObject_var(body)->ExternalBindPointedObjects();
}

QORUnicodeString NameOfLinked(const QORISpecObject_var& body) {
  QORISpecObject_var part = qor::PartOf(body);
  return part ? part->GetName() + "_" + body->GetName() : body->GetName();
}

// Formulas find bodies by their names. A copy bears that of its source, so the second one gets a number.
void NumberAmongNamesakes(const QORISpecObject_var& body) {
  const QORUnicodeString name = body->GetName();
  auto isTaken = [&](const QORUnicodeString& wanted) {
    return std::ranges::any_of(features::FeatureOf(body)->container->FindNamed(wanted), [&](features::Feature* other) {
      QORISpecObject_var found(other);
      return !(found == body) && !qor::CopyTrail::IsLeaving(found);
    });
  };
  QORUnicodeString free = name;
  for (int number = 2; isTaken(free); ++number) free = name + "." + std::to_string(number).c_str();
  if (!(free == name)) body->SetName(free);
}
