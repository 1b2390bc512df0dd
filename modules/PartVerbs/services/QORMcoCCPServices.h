#pragma once
// Puts another element in the place of one: all features that point at the one then point at the other.
#include "features/paths/QORPathElement.h"
#include "system/text.h"

class QORMcoCCPServices {
 public:
  // Takes the same as QORMcoCCPPrivateServices. The element must live as long as this object.
  QORMcoCCPServices(const QORBaseUnknown* element, const GUID* interfaceId)
      : element(element ? element->GetImpl() : nullptr), interfaceId(interfaceId) {}

  int NumberOfReplacePointingElements();

  // All answer S_OK. Nothing can take the place of an element to which nobody points.
  HRESULT CanBeReplacedBy(const QORBaseUnknown* candidate, int& ok);
  HRESULT CanBeReplacedBy(const QORBaseUnknown* candidate, int& ok, QORUnicodeString& message);
  HRESULT CanBeReplacedBy(const QORPathElement* picked, QORBaseUnknown_var& found);
  HRESULT CanBeReplacedBy(const QORPathElement* picked, QORBaseUnknown_var& found, QORUnicodeString& message);

  // E_FAIL, and nothing changes, when somebody refuses. An error, and nothing changes, when it fails after all.
  HRESULT ReplaceBy(const QORBaseUnknown* candidate);
  HRESULT ReplaceBy(const QORPathElement* picked, QORBaseUnknown_var& found);

  // Cuts what is selected in the current editor: 0 when all of it went, 1 when nothing did. An error is shown.
  // With the parents that nobody else uses; the selection was changed untold.
  enum { WithParents = 0x400, SelectionChanged = 0x800 };

  static long DeleteElemInCSO(unsigned int flags);

 private:
  HRESULT Replace(const QORBaseUnknown* candidate);

  const QORBaseUnknown* element;
  const GUID* interfaceId;
};
