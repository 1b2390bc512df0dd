#pragma once
// Where a document keeps its markers of one kind: a container of its own, found by its user identifier, which is made
// when the first marker needs it.
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

class MarkerContainer {
 public:
  MarkerContainer(const char* type, const char* identifier) : type(type), identifier(identifier) {}

  const QORIContainer_var& Get() const { return container; }  // empty until somebody needed it

  // Looks for it once in the life of a document. Empty when the document cannot hold markers.
  const QORIContainer_var& Need(const QORBaseUnknown_var& document);

  QORBaseUnknown_var Make(const QORISpecObject_var& startUp, const QORUnicodeString& name) const;

 private:
  void Find(const QORBaseUnknown_var& document);
  const char *type, *identifier;
  bool searched = false;
  QORIContainer_var container;
};

namespace markers {
void Remove(QORBaseUnknown* marker);  // by its own life cycle
}
