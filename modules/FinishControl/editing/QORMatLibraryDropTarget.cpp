#include "FinishControl/editing/QORMatLibraryDropTarget.h"

#include "FinishControl/editing/drag_windows.h"
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "FinishView/pages/QORMatFamilyTabPage.h"
#include "FinishView/shared/picked_material.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QORIWindowIconView.h"
#include "scene/QORNavigation2DViewer.h"

QOR_REGISTER(QORMatLibraryDropTarget, Implementation, "MaterialUI", "QORNull")

using materials::dragSourceWindow, materials::dropTargetWindow, materials::Field, materials::Keys;

static void TellDropTarget(const char* text) { materials::Trace("(QORMatLibraryDropTarget::", text, "\n"); }

QORMatLibraryDropTarget::QORMatLibraryDropTarget(QORFrmEditor* editor)
    : QORCCPDropTarget(editor), interfaces{QORIWindowIconView::ClassId()} {}

QORMatLibraryDropTarget::~QORMatLibraryDropTarget() { EndPreview(); }

// ---- the icon under the mouse

static QORNavigation2DViewer* FindPageViewer(QORCommand* target) {
  for (; target; target = target->GetFather())
    if (auto* page = dynamic_cast<QORMatFamilyTabPage*>(target)) return page->GetViewer();
  return nullptr;
}

void QORMatLibraryDropTarget::ShowPreview() {
  QORIMaterialFeature_var material = materials::DraggedMaterial("QORMatLibraryDropTarget", editor);
  if (!material) return;
  preview = qor::Take(new QORPathElement(material->GetImpl()));
  PlacePreview();  // else it looks for a place of its own
  QORVisManager::GetVisManager()->AttachTo(preview, viewer->GetMain2DViewpoint(), interfaces);
}

void QORMatLibraryDropTarget::PlacePreview() {
  QORMathPoint2Df at = viewer->GetModelCoordinates(viewer->GetMousePosition());
  materials::CenterIcon(preview->GetLeafElement(), at.x, at.y);
}

void QORMatLibraryDropTarget::EndPreview() {
  if (viewer && preview) {
    QORVisManager::GetVisManager()->DetachFrom(preview, viewer->GetMain2DViewpoint(), interfaces);
    viewer->Draw();
  }
  preview = nullptr;
  viewer = nullptr;
}

// ---- over plain widgets

void QORMatLibraryDropTarget::DragEnter(QORCommand* target, unsigned keys, const Point& at, unsigned allowed,
                                        unsigned& effect) {
  QORCCPDropTarget::DragEnter(target, keys, at, allowed, effect);
  EndPreview();
}

void QORMatLibraryDropTarget::DragOver(QORCommand* target, unsigned keys, const Point& at, unsigned allowed,
                                       unsigned& effect) {
  QORCCPDropTarget::DragOver(target, keys, at, allowed, effect);
  EndPreview();
}

void QORMatLibraryDropTarget::Drop(QORCommand* target, unsigned keys, const Point& at, unsigned allowed,
                                   unsigned& effect) {
  QORCCPDropTarget::Drop(target, keys, at, allowed, effect);
  EndPreview();
}

void QORMatLibraryDropTarget::DragLeave(QORCommand* target) {
  QORCCPDropTarget::DragLeave(target);
  EndPreview();
  dropTargetWindow = nullptr;
}

// ---- over pages

// The icon that follows the mouse lies before all others: what is meant is the page.
void QORMatLibraryDropTarget::LookBehindPreview(QORCommand* target, QORPathElement* path) const {
  bool isPreview = path && preview && path->GetLeafElement() == preview->GetLeafElement() &&
                   !path->FindElement(QORIFamilyFeature::ClassId());
  for (; isPreview && target; target = target->GetFather())
    if (auto* page = dynamic_cast<QORMatFamilyTabPage*>(target)) {
      *path = *materials::PathTo(qor::Take(page->GetFamily())).operator->();
      return;
    }
}

void QORMatLibraryDropTarget::DragOverRep(QORCommand* target, unsigned keys, QORPathElement* path, unsigned allowed,
                                          unsigned& effect) {
  LookBehindPreview(target, path);
  if (!viewer) viewer = FindPageViewer(target);
  if (!viewer) {
    effect = QORDropNone;
  } else {
    preview ? PlacePreview() : ShowPreview();
    if (preview) {
      const QORDragState& state = QORApplication::MainApplication()->DragState();
      dropTargetWindow = materials::WindowOf(state.target);
      keys = state.keys;
      if ((effect == QORDropMove || effect == QORDropNone) && dropTargetWindow != dragSourceWindow)
        effect = QORDropCopy;
    }
  }
  if (path && !path->FindElement(QORIFamilyFeature::ClassId())) {
    TellDropTarget("DragOverRep) No family found in path");
    TellDropTarget("DragOverRep) CurrentEffect=DROPEFFECT_NONE");
    effect = QORDropNone;
  } else if (effect == QORDropNone) {
    QORCCPDropTarget::DragOverRep(target, keys, path, allowed, effect);
  }
}

// The path of a material that was picked without them gets its library and family.
static bool CompletePath(QORPathElement& path) {
  if (path.FindElement(QORIFamilyFeature::ClassId())) return true;
  QORIMaterialFeature_var material = qor::Take(path.Search(QORIMaterialFeature::ClassId()));
  if (!material) {
    TellDropTarget("DropOverRep) ERROR: No family found in path!!!");
    return false;
  }
  QORIFamilyFeature_var family = qor::Take(material->GetFamily());
  if (!family) {
    TellDropTarget("DropOverRep) ERROR: material has no family!!!");
    return false;
  }
  path = *materials::PathTo(family, material).operator->();
  return true;
}

void QORMatLibraryDropTarget::DropOverRep(QORCommand* target, unsigned keys, QORPathElement* path, unsigned allowed,
                                          unsigned& effect) {
  if (!viewer || !preview) {
    effect = QORDropNone;  // nothing was shown, so nothing is dropped
    return EndPreview();
  }
  PlacePreview();
  LookBehindPreview(target, path);
  QORBaseUnknown_var dropped = preview->GetLeafElement();
  EndPreview();
  if (!allowed || (path && !CompletePath(*path))) {
    effect = QORDropNone;
    return;
  }
  if (path && effect == QORDropMove && MoveWithinFamily(*path, dropped)) {
    effect = QORDropLink;  // the material stays: there is nothing to cut
    return;
  }
  QORCCPDropTarget::DropOverRep(target, keys, path, allowed, effect);
}

// On its own page a material only gets another place: parts that link to it must find it again. All that is selected
// moves along.
bool QORMatLibraryDropTarget::MoveWithinFamily(const QORPathElement& place, const QORBaseUnknown_var& dropped) {
  QORCSO& cso = *editor->GetCSO();
  QORIFamilyFeature_var family = qor::Take(place.Search(QORIFamilyFeature::ClassId()));
  std::vector<QORIMaterialFeature_var> moved;
  for (int i = 1; i <= cso.GetSize(); ++i) {
    QORIMaterialFeature_var material = materials::Selected<QORIMaterialFeature>(&cso, i);
    QORIFamilyFeature_var own = material ? qor::Take(material->GetFamily()) : nullptr;
    if (!own || !own->IsEqual(family)) return false;
    moved.push_back(material);
  }
  if (moved.empty() || dragSourceWindow != dropTargetWindow) return false;
  auto placeOf = [](const QORBaseUnknown_var& material) {
    Field x(material, Keys::GetKeyMaterialPixmapX), y(material, Keys::GetKeyMaterialPixmapY);
    return QORMathPoint2Df(float(x.access->GetDouble(x.key)), float(y.access->GetDouble(y.key)));
  };
  QORMathPoint2Df from = placeOf(moved.front()), to = placeOf(dropped);
  for (const auto& material : moved) {
    QORMathPoint2Df old = placeOf(material);
    material->SetIconPosition(old.x + to.x - from.x, old.y + to.y - from.y);
  }
  return true;
}
