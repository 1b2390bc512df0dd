#include "scene/manipulators/plane_selection.h"

#include "commands/selection/QORCSO.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QORI2DGeoVisu.h"
#include "scene/QORI2dVMKGeoVisu.h"
#include "scene/QORIEditMove2D.h"
#include "scene/manipulators/QOR2DManipulatorAgent.h"
#include "scene/viewers/QORViewer.h"

PlaneSelection::PlaneSelection(QORViewer* viewer, QORCSO* selection)
    : QORCommand(nullptr, "PlaneSelection"), viewer(viewer), selection(selection) {
  AddCallback(selection, QORCSOChangeNotification::ClassName(), &PlaneSelection::OnSelection);
  AddCallback(viewer, QORViewer::VIEWER_UPDATE, &PlaneSelection::OnDrawing);
}

void PlaneSelection::OnSelection(const char*, void*, QORNotification*, void*, long) {
  QORBaseUnknown* only = selection->GetSize() == 1 ? (*selection)[1]->GetImpl() : nullptr;
  auto* path = dynamic_cast<QORPathElement*>(only);
  Ask(path ? path->GetLeafElement() : only);
}

static std::array<double, 4> CornersOf(const QORRep& shown) {
  const QORMathPoint &low = shown.GetBox().GetStartPoint(), &high = shown.GetBox().GetEndPoint();
  return {low.GetX(), low.GetY(), high.GetX(), high.GetY()};
}

// An undo, for one, moves the object under its handles.
void PlaneSelection::OnDrawing(const char*, void*, QORNotification*, void*, long) {
  if (!agent || agent->IsDragged()) return;
  QORRep* shown = GetShown();
  if (!shown || CornersOf(*shown) != place) Ask(selected);
}

QORRep* PlaneSelection::GetShown() const {
  for (const GUID& family : {QORI2dVMKGeoVisu::ClassId(), QORI2DGeoVisu::ClassId()}) {
    QORIVisu* display = qor::FindDisplay(selected, family);
    QORRep* shown = display ? display->GiveRep() : nullptr;
    if (shown && !shown->GetBox().IsEmpty()) return shown;
  }
  return nullptr;
}

void PlaneSelection::Ask(const QORBaseUnknown_var& object) {
  if (agent) {
    agent->ShowIn(nullptr);
    agent->RequestDelayedDestruction();
  }
  agent = {};
  selected = object;
  QORIEditMove2D_var mover = object;
  QORRep* shown = mover ? GetShown() : nullptr;
  auto* plane = shown ? dynamic_cast<QOR2DViewpoint*>(viewer->FindViewpointOf(*shown)) : nullptr;
  if (!plane) return;
  agent = mover->Translate();
  if (!agent) return;
  agent->SetFather(this);
  agent->ShowIn(plane);
  shown = GetShown();
  if (shown) place = CornersOf(*shown);
}
