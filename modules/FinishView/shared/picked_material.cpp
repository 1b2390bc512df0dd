#include "FinishView/shared/picked_material.h"

#include "FinishModel/shared/trace.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "features/QORIContainer.h"
#include "features/journal/Journal.h"
#include "knowledge/outside/QORILibraryFeature.h"

namespace materials {
QORPathElement_var PathTo(const QORIFamilyFeature_var& family, const QORIMaterialFeature_var& material) {
  QORPathElement_var path = qor::Take(new QORPathElement);
  if (!family) return path;
  if (QORILibraryFeature_var library = qor::Take(family->GetLibrary())) path->AddChildElement(library->GetImpl());
  path->AddChildElement(family->GetImpl());
  if (material) path->AddChildElement(material->GetImpl());
  return path;
}

void SelectOnly(QORSO* set, const QORPathElement_var& path) {
  set->Empty(0);
  set->AddElement(path, 0);
  set->DispatchChange();
}

QORIMaterialFeature_var DraggedMaterial(const char* asking, QORFrmEditor* editor) {
  QORFormat* format = QORFormat::GetRegisteredFormat("QORMaterialCont");
  QORCCP_Actor actor(QORCCP_Actor::DragClipboard, editor);
  if (!format || !actor.Initialization()) return nullptr;
  QORIContainer_var content = qor::Take(actor.GetClipboard(format));
  if (!content) {
    Trace("(", asking, "::GetClipBoard) WARNING: Clipboard contains no QORIContainer\n");
    return nullptr;
  }
  auto members = content->ListMembers(QORIMaterialFeature::ClassName());
  if (!members.Size()) {
    Trace("(", asking, "::GetClipBoard) Clipboard is empty\n");
    return nullptr;
  }
  QORIMaterialFeature_var material = members[1];
  if (!material)
    Trace("(", asking, "::GetClipBoard) ERROR: Object in clipboard does not adehere to QORIMaterialFeature\n");
  return material;
}

// What is dragged is a copy that nobody can undo.
void CenterIcon(const QORIMaterialFeature_var& material, float x, float y) {
  constexpr float half = 35;
  features::Journal::Pause pause;
  material->SetIconPosition(x - half, y - half);
}
}  // namespace materials
