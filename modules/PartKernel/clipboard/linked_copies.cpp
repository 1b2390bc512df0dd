#include "PartKernel/clipboard/linked_copies.h"

#include "PartKernel/errors/QORMfErrors.h"
#include "features/QORIContainer.h"
#include "features/QORILinkableObject.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"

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

void SaveWithSource(const QORISpecObject_var& import, const QORISpecObject_var& source) {
  QORDocument *document = QORDocument::Of(import), *other = QORDocument::Of(source);
  if (document && other) document->SetDocumentToSave(other);
}
