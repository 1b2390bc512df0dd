#pragma once
// How pages, frames and dialogs of libraries tell what is picked: by paths that read library, family, material.
#include "commands/selection/QORSO.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORIMaterialFeature.h"

class QORFrmEditor;

namespace materials {
// The library may be missing, and the material left out.
QORPathElement_var PathTo(const QORIFamilyFeature_var& family, const QORIMaterialFeature_var& material = nullptr);
void SelectOnly(QORSO* set, const QORPathElement_var& path);  // told also when it was selected before

// What answers the interface in the element at that position, when that is a path; else empty.
template <class Interface>
qor::Var<Interface> Selected(const QORSO* set, int position = 1) {
  if (position > set->GetSize() || !dynamic_cast<QORPathElement*>((*set)[position]->GetImpl())) return nullptr;
  return set->Search(position, Interface::ClassName());
}

// The material that is being dragged; empty when something else is. The class that asks is named in the trace.
QORIMaterialFeature_var DraggedMaterial(const char* asking, QORFrmEditor* editor);
// Puts the icon of a dragged material under the mouse: in the middle of it lies that point of the page.
void CenterIcon(const QORIMaterialFeature_var& material, float x, float y);
}  // namespace materials
