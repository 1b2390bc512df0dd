#pragma once
// A path of objects from a root down to a leaf, with a cursor that walks it.
#include <vector>

#include "features/QORISearchObject.h"

class QORPathElement : public qor::Object {
  QOR_CLASS(QORPathElement, QORBaseUnknown)

 public:
  QORPathElement() = default;
  explicit QORPathElement(QORBaseUnknown* object);       // holds the object alone
  explicit QORPathElement(const QORPathElement* other);  // a copy, empty for null

  // The cursor then stands behind the leaf, or before the top: the first step gives the leaf, or the top.
  void InitToLeafElement() { cursor = Size(); }

  void InitToLeafObject() { InitToLeafElement(); }

  void InitToTopElement() { cursor = -1; }

  // Steps towards the root or the leaf. Objects are borrowed; null at the end.
  QORBaseUnknown* NextFatherElement();
  QORBaseUnknown* NextChildElement();

  // Look without moving: the object under the cursor and the one below it.
  QORBaseUnknown* GetCurrentElement() const { return At(cursor); }

  QORBaseUnknown* GetFollowingElement() const { return At(cursor + 1); }

  // Places the cursor on the object, or on the one nearest the leaf that answers the interface, and answers it
  // (borrowed); null when there is none, and the cursor stays.
  QORBaseUnknown* FindElement(const QORBaseUnknown* object);
  QORBaseUnknown* FindElement(const GUID& interfaceId);

  // The interface on the object nearest the leaf that answers it, brothers last; one reference for the caller.
  QORBaseUnknown* Search(const GUID& interfaceId) const;
  QORBaseUnknown* SearchObject(const char* interfaceName) const;
  // A new path from the top to that object; null when nothing answers.
  QORPathElement* GetSubPath(const char* interfaceName) const;

  // The cursor stays on its object. A brother stands beside an object and is no step of the path.
  void AddChildElement(QORBaseUnknown* object, QORBaseUnknown* brother = nullptr);
  void AddFatherElement(QORBaseUnknown* object);
  void AddBrotherElement(QORBaseUnknown* object);
  // Takes out the object under the cursor, which then stands on its child: the next father is that of the one removed.
  void RemoveElement();
  void RemoveAll();
  void Reverse();

  int Size() const { return int(elements.size()); }

  QORBaseUnknown* GetTopElement() const { return At(0); }

  QORBaseUnknown* GetLeafElement() const { return At(Size() - 1); }

  // The leaf, then all that stands beside it.
  std::vector<QORBaseUnknown_var> ListAtLeaf() const;
  void ReplaceAtLeaf(const std::vector<QORBaseUnknown_var>& objects);

  bool HasDead() const;  // one of its objects was removed or undone

  // Paths are equal when they hold the same objects in the same order; handles compare them so, too.
  bool operator==(const QORPathElement& other) const;
  int IsEqual(const QORBaseUnknown*) const override;

 private:
  struct Element {
    QORBaseUnknown_var object;  // always the implementation, never one of its faces
    std::vector<QORBaseUnknown_var> brothers;
  };

  QORBaseUnknown* At(int position) const;

  std::vector<Element> elements;
  int cursor = -1;  // from -1 (before the top) to Size() (behind the leaf)
};
QOR_DECLARE(QORPathElement)

namespace qor {
QORPathElement_var PathOf(const QORBaseUnknown_var& object);  // as the object itself tells it; else empty
}
