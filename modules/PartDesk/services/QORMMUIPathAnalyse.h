#pragma once
// Questions about a path: what is on it, how it reads, and which path leads to an object. New paths belong to the
// caller; where there is none they are null and the status is E_FAIL.
#include "features/paths/QORPathElement.h"
#include "system/text.h"

class QORMMUIPathAnalyse : public QORPathElement {
 public:
  explicit QORMMUIPathAnalyse(const QORPathElement* path) : QORPathElement(path) {}  // of a copy, empty for null

  QORBaseUnknown_var GetLeaf() const { return GetLeafElement(); }

  QORBaseUnknown_var Search(const GUID& interfaceId) const;  // the object nearest the leaf that answers it

  // Puts the aliases of the objects before the text, each followed by "\". With a depth only as many of them, counted
  // from the leaf, after "...\"; -1: all.
  int PathName(QORUnicodeString& name, int depth);
  void Dump();

  using QORPathElement::GetSubPath;
  HRESULT GetSubPath(QORBaseUnknown* object, QORPathElement*& path);  // from the top to the object

  // The first path, below what stands above its top on the second one.
  static HRESULT CreateMergedPath(const QORPathElement* first, const QORPathElement* second, QORPathElement*& merged);
  // As seen from the context, which may be null. An object that knows no path stands alone in it.
  static HRESULT FromElemToPath(QORBaseUnknown* element, QORPathElement* context, QORPathElement*& path);
};
