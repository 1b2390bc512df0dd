#pragma once
// Finds which features point at an element and could point at another one instead, and asks them.
#include "PartVerbs/services/traces.h"
#include "features/paths/QORPathElement.h"
#include "system/lists.h"
#include "system/text.h"

// Both lists go together: through the attribute of that name the element at the same place points.
struct QORMcoPointing {
  QORListValQORUnicodeString names;
  QORListValQORBaseUnknown_var elements;
};

class QORMcoCCPPrivateServices {
 public:
  // Both are borrowed. The interface, which may be missing, is one of the element derived from QORIReplaceInverse:
  // through it the element tells itself who points at it.
  QORMcoCCPPrivateServices(const QORBaseUnknown* element, const GUID* interfaceId)
      : element(const_cast<QORBaseUnknown*>(element)), interfaceId(interfaceId) {}

  HRESULT GetPointingElemForReplace(QORListValQORUnicodeString& names, QORListValQORBaseUnknown_var& elements);
  // All must accept the candidate. The first refusal tells why, when a message is wanted.
  HRESULT CanBeReplaced(const QORBaseUnknown* candidate, const QORListValQORUnicodeString& names,
                        const QORListValQORBaseUnknown_var& elements, int withMessage, int& ok,
                        QORUnicodeString& message);
  // The object of a picked path that all accept, empty when there is none.
  HRESULT CanBeReplaced(const QORPathElement* picked, const QORListValQORUnicodeString& names,
                        const QORListValQORBaseUnknown_var& elements, int withMessage, QORBaseUnknown_var& found,
                        QORUnicodeString& message);

 private:
  QORBaseUnknown* element;
  const GUID* interfaceId;
};
