#pragma once
// Brings objects into viewpoints and keeps what is shown there after the model.
#include <functional>

#include "scene/QORIVisu.h"
#include "system/events.h"
#include "system/lists.h"

class QORCommand;
class QORViewpoint;
class QORXSO;
QOR_DECLARE(QORPathElement)

class QORVisManager : public QOREventSubscriber {
  QOR_CLASS(QORVisManager, QOREventSubscriber)
  static constexpr bool CreatedByName = false;
  using Interfaces = QORListVal<GUID>;  // of displays: {QORI3DGeoVisu::ClassId()}

  static QORVisManager* GetVisManager();

  // The object at the end of the path shows itself there, through the first interface of the list that it answers. A
  // set of objects at the end shows its members. What is picked there is told to the father command, when there is one.
  int AttachTo(QORPathElement* path, QORViewpoint* viewpoint, const Interfaces& interfaces,
               QORCommand* father = nullptr, int = 0, int = 0, int = 0);  // 1 when it is shown
  int DetachFrom(QORPathElement* path, QORViewpoint* viewpoint, const Interfaces& interfaces);
  int DetachFrom(QORViewpoint* viewpoint);  // all that was attached

  // Their elements are drawn over the scene and follow the set: highlighted, or, of an interactive set, as they are.
  int AttachHSOTo(QORXSO* set, QORViewpoint* viewpoint);
  int AttachPSOTo(QORXSO* set, QORViewpoint* viewpoint);
  int AttachISOTo(QORXSO* set, QORViewpoint* viewpoint);
  int DetachHSOFrom(QORXSO* set, QORViewpoint* viewpoint);
  int DetachPSOFrom(QORXSO* set, QORViewpoint* viewpoint);
  int DetachISOFrom(QORXSO* set, QORViewpoint* viewpoint);

  // For displays that show others, through the interface in use (QORExtIVisu::GetInterfaceId).
  QORRep* GetChildRep(QORBaseUnknown* child, const GUID& interfaceId);  // borrowed; null: nothing to show
  int BuildChildHighlightLook(QORBaseUnknown* child, const GUID& interfaceId, QORPathElement& path, QORRepPath& reps);

  // Destroyed representations of living objects are drawn anew, the places of others close. Done before each drawing.
  void Commit();
  void DrawViewpoint(QORViewpoint* viewpoint);  // the viewers that show it

  // How what sets lay over a viewpoint looks: as it is, as selected, or as what lies under the mouse.
  enum Look { Plain = 0, Selected = 1, Preselected = 2 };

  void OutdateOverlays();  // what they were made of is no longer shown

  // The render asks this: it calls the work for each path of representations that sets lay over this viewpoint.
  void ForEachOverlay(const QORViewpoint* viewpoint, const std::function<void(QORRepPath&, int look)>& work);
  // The attached path down to what was picked; one reference for the caller, null when nobody shows it.
  QORPathElement* Decode(QORRepPath& picked, QORCommand** father = nullptr);

  void Receive(QORNotification& notice);

 private:
  QORVisManager();
  int AttachSet(QORXSO* set, QORViewpoint* viewpoint, Look look);
  int DetachSet(QORXSO* set, QORViewpoint* viewpoint);
  void OnSet(const char*, void*, QORNotification*, void*, long);
  void OnNotice(const char*, void*, QORNotification* notice, void*, long);
  struct State;
  State& state;  // as long as the process
};
