#include "PartDesk/display/QORMMUIRepBag.h"

#include "commands/history/turn.h"

#include "scene/QORIVisu.h"
#include "scene/QORSurfacicRep.h"

// What cannot be drawn is told and left out: the others are shown, and after the next change it is tried again.
int QORMMUIRepBag::AddObjectRep(QORBaseUnknown* object) {
  QORIVisu* display = bag ? qor::FindDisplay(object, interfaceId) : nullptr;
  QORRep* shown = nullptr;
  if (display) qor::Guarded([&] { shown = display->GetRep(); });
  if (shown) bag->AddChild(shown);
  return shown != nullptr;
}

int QORMMUIRepBag::RemoveObjectRep(QORBaseUnknown* object) {
  QORIVisu* display = bag ? qor::FindDisplay(object, interfaceId) : nullptr;
  QORRep* shown = display ? display->GiveRep() : nullptr;
  if (shown) Remove(shown);
  return shown != nullptr;
}

// Faces are made anew for whoever shows them next: they lose the colours that were put on them here.
void QORMMUIRepBag::Remove(QORRep* rep) {
  QORRep_var kept(rep);
  bag->RemoveChild(rep);
  if (dynamic_cast<QORSurfacicRep*>(rep)) rep->Destroy();
}

int QORMMUIRepBag::RemoveAll() {
  if (!bag) return 0;
  for (QORRep* child : bag->GetChildren()) Remove(child);
  bag->SetBoundingElement(QOR3DBoundingSphere::Infinite());
  return 1;
}

QOR3DBagRep* QORMMUIRepBag::Filled() const {
  if (!bag || bag->GetChildrenNumber()) return bag;
  bag->Release();
  return nullptr;
}
