// How markers go: who listens still sees them whole, and what showed them is drawn anew after they are gone.
#include "TagCore/interfaces/QORI2DMarker.h"
#include "TagCore/interfaces/QORI3DMarker.h"
#include "TagCore/model/events.h"
#include "TagCore/model/model_events.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIContainer.h"
#include "features/QORIRedrawEvent.h"
#include "features/records/QORSpecObjectExt.h"

class QOR2DMarkerLifeCycleObject : public QORSpecObjectExt {
  QOR_CLASS(QOR2DMarkerLifeCycleObject, QORSpecObjectExt)

  void remove(int closing) override {
    if (closing) return QORSpecObjectExt::remove(closing);
    if (!QORFrmEditor::GetCurrentEditor()) return;
    QORI2DMarker_var marker(GetImpl());
    if (!marker) return;  // gone already
    markers::Publish2D(QOR2DMarkerEvents::MARKER_2D_DELETED(), marker);
    QORMarkerDeleteModelEvent(GetImpl(), GetImpl());
    QORBaseUnknown_var root = qor::Take(marker->GetRoot());
    QORMarkerModifSpecEvent(GetFeatContainer());
    QORSpecObjectExt::remove(0);
    if (root) QORMarkerModifyModelEvent(root, root);
  }
};
QOR_REGISTER(QOR2DMarkerLifeCycleObject, DataExtension, "Marker", "QOR2DMarker")
QOR_ANSWERS(QOR2DMarkerLifeCycleObject, LifeCycleObject)

class QOR3DMarkerLifeCycleObject : public QORSpecObjectExt {
  QOR_CLASS(QOR3DMarkerLifeCycleObject, QORSpecObjectExt)

  void remove(int closing) override {
    if (closing) return QORSpecObjectExt::remove(closing);
    if (!QORFrmEditor::GetCurrentEditor()) return;
    QORI3DMarker_var marker(GetImpl());
    if (!marker) return;  // gone already
    markers::Publish3D(QOR3DMarkerEvents::MARKER_3D_DELETED(), marker);
    QORMarkerDeleteModelEvent(GetImpl(), GetImpl());
    QORBaseUnknown_var root = qor::Take(marker->GetRoot());
    QORMarkerModifSpecEvent(GetFeatContainer());
    QORSpecObjectExt::remove(0);
    if (QORIRedrawEvent_var tree = root) tree->Redraw();
  }
};
QOR_REGISTER(QOR3DMarkerLifeCycleObject, DataExtension, "Marker", "QOR3DMarker")
QOR_ANSWERS(QOR3DMarkerLifeCycleObject, LifeCycleObject)
