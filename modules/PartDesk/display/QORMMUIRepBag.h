#pragma once
// Fills a bag with what objects show. Displays are asked through one interface, normally QORI3DGeoVisu.
#include "scene/QOR3DBagRep.h"

class QORMMUIRepBag {
 public:
  explicit QORMMUIRepBag(const GUID& interfaceId) : QORMMUIRepBag(new QOR3DBagRep, interfaceId) {}  // a new bag

  QORMMUIRepBag(QOR3DBagRep* bag, const GUID& interfaceId) : bag(bag), interfaceId(interfaceId) {}

  QOR3DBagRep* Bag() const { return bag; }

  void Clear() { bag = nullptr; }  // the bag itself stays

  // 1 when the object had something to add, or to remove.
  int AddObjectRep(QORBaseUnknown* object);
  int RemoveObjectRep(QORBaseUnknown* object);
  int RemoveAll();

  // The bag when something is in it; an empty one is released.
  QOR3DBagRep* Filled() const;

 private:
  void Remove(QORRep* rep);
  QOR3DBagRep* bag;
  GUID interfaceId;
};
