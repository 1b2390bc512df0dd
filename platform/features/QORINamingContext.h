#pragma once
// Finds the objects of a container by their identifiers.
#include "system/component.h"
#include "system/lists.h"

class _SEQUENCE_octet;

namespace ResolveMode {
inline constexpr int Exact = 0;
inline constexpr int Surface = 1;  // where a face is in other pieces now, one of them will do
inline constexpr int Feature = 2;  // not the face itself, but what it was picked on
}  // namespace ResolveMode

class QORINamingContext : public QORBaseUnknown {
  QOR_INTERFACE(QORINamingContext, QORBaseUnknown, "ce4ab357-7b7b-5ced-8378-a62dc3a66305", "QORObjectModelerBase")
  virtual int GetContextKind() = 0;  // 0: an ordinary one
  // One reference for the caller; null when nothing has that identifier or the object lacks the interface.
  virtual QORBaseUnknown* ResolveConnector(const _SEQUENCE_octet& identifier, int mode, const char* interfaceName) = 0;
  virtual QORListValQORBaseUnknown_var ListConnectors() = 0;
  virtual int CountConnectors() = 0;
  virtual _SEQUENCE_octet GetContextName() = 0;
  virtual bool IsComplete() = 0;
  virtual bool IsReadable() = 0;
};
QOR_HANDLE(QORINamingContext)
