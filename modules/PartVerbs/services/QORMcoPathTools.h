#pragma once
// What the shared commands do with paths. They move the cursor of the paths that they are given.
#include "features/paths/QORPathElement.h"
#include "system/lists.h"
#include "system/text.h"

class QORMcoPathTools {
 public:
  static QORPathElement CopyPath(const QORPathElement* path);  // empty for null
  static QORBaseUnknown_var GetLeaf(const QORPathElement& path);
  // The object nearest the leaf that answers the interface.
  static QORBaseUnknown_var SearchInterface(const QORPathElement& path, const GUID& interfaceId);

  // Puts the names of the path in front of the text: "A\B\C\". Of a level above 0 only that many objects from the leaf
  // are named, with "...\" in place of the others; -1 names all.
  static int BuildPathText(QORPathElement& path, QORUnicodeString& text, int level);
  static int TracePath(QORPathElement& path);
  static int GetLeafAlias(const QORPathElement& path, QORUnicodeString& text);  // unchanged without a name

  // The results below belong to the caller.
  // A copy that ends at the object. E_FAIL and null when the object is not on the path.
  static HRESULT TruncateAt(const QORPathElement& path, QORBaseUnknown* object, QORPathElement*& result);
  // The path of the object. It begins at the root of the reference path, if there is one.
  static HRESULT BuildPath(QORBaseUnknown* object, QORPathElement* reference, QORPathElement*& result);
  static int BuildPaths(QORListValQORBaseUnknown_var& objects, QORPathElement* reference,
                        QORListValQORBaseUnknown_var& result);  // an empty handle for an object without path
};
