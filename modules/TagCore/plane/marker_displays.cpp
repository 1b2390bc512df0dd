// How markers look over a view. There are two families of displays: a marker that was drawn in a window of the
// navigator knows what that showed, and is seen only in such windows; all others are seen only in ordinary ones.
#include <memory>

#include "TagCore/look.h"
#include "TagCore/plane/QORMarkerController.h"
#include "TagCore/plane/figures.h"
#include "TagCore/traces.h"
#include "features/QORIContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORISpecObject.h"
#include "features/notices/graphic_properties.h"
#include "scene/QOR2DBagRep.h"
#include "scene/QOR2DCustomRep.h"
#include "scene/QORI2DGeoVisu.h"
#include "scene/QORI2dVMKGeoVisu.h"
#include "scene/displays/QORExtIVisu.h"

namespace {
// All that a representation is made from.
struct Content {
  bool shown = false;
  QOR2DMarkerType type = {};
  QORRawColldouble positions;
  QORUnicodeString text;
  unsigned long look = 0;
  bool operator==(const Content&) const = default;
};

// Numbers come from documents: one that is left over belongs to no point.
std::vector<QORMathPoint2Df> PointsOf(const QORRawColldouble& numbers) {
  std::vector<QORMathPoint2Df> points;
  for (int i = 2; i <= numbers.Size(); i += 2) points.emplace_back(float(numbers[i - 1]), float(numbers[i]));
  return points;
}

class MarkerDisplay : public QORExtIVisu {
 public:
  // Undo and other cameras change markers without a word to their displays: who draws them anew asks here.
  QORRep* GetRep() override {
    if (GiveRep() && !(Read() == drawn)) UnreferenceRep();
    return QORExtIVisu::GetRep();
  }

  QORRep* BuildRep() override {
    markerDetails(GetMetaObject()->name.c_str(), "::BuildRep()");
    QORI2DMarker_var marker(GetImpl());
    if (!marker || !IsOfThisFamily(bool(qor::Take(marker->GetRoot())))) return nullptr;
    auto* bag = new QOR2DBagRep(GetImpl());
    drawn = Read();
    TraceList(marker);
    QORGraphicPrimitive* figure =
        drawn.shown ? markers::MakeFigure(drawn.type, PointsOf(drawn.positions), drawn.text) : nullptr;
    if (!figure) return bag;
    auto* custom = new QOR2DCustomRep;
    custom->AddGP(qor::Take(figure));
    bag->AddChild(qor::Take<QORRep>(custom));
    return bag;
  }

 protected:
  virtual bool IsOfThisFamily(bool hasRoot) = 0;

  virtual void SetVisibility(QORGraphicAttributeSet&, const QORILineicGraphicProperties_var&) {}

  // The marker's lines are all there is of it; other kinds of properties do not matter.
  void SetGraphicAttribut(QORRep*, int, QORVisPropertyType type, QORVisPropertiesValues&) override {
    if (type != QORVisLineic) return;
    markerDetails(GetMetaObject()->name.c_str(), "::SetGraphicAttribut");
    QORILineicGraphicProperties_var look(GetImpl());
    if (!rep || !look) return;
    for (QORRep* child : rep->GetChildren())
      if (auto* custom = dynamic_cast<QOR2DCustomRep*>(child))
        for (int i = custom->GetGPNumber(); i >= 1; --i) {
          markers::ApplyLook(look, custom->GetGPAttributeSet(i));
          SetVisibility(custom->GetGPAttributeSet(i), look);
        }
  }

 private:
  Content Read() const {
    QORI2DMarker_var marker(GetImpl());
    if (!marker) return {};
    std::unique_ptr<QORRawColldouble> positions(marker->GetPositions());
    // The controller is asked for this marker alone: going through all of them for each would take ages with many.
    QORMarkerController* controller = QORMarkerController::GetCurrentController();
    return {controller && controller->Shows(marker), marker->GetMarkerType(),
            positions ? *positions : QORRawColldouble(), marker->GetText(),
            qor::ReadLook(GetImpl(), "LineicVisuAttr").packed};
  }

  static void TraceList(const QORI2DMarker_var& marker) {
    QORMarkerController* controller = QORMarkerController::GetCurrentController();
    if (!markerDetails.IsActive() || !controller) return;
    QORListValQORI2DMarker_var all = controller->GetListMarkers();
    markerDetails(" listeMarkers = ", all.Size());
    for (int i = 1; i <= all.Size(); ++i) {
      markerDetails("annotation = ", i);
      if (all[i] == marker) markerDetails("On a trouve le bon");
    }
  }

  Content drawn;
};
}  // namespace

class QOR2DMarkerVisuExt : public MarkerDisplay {
  QOR_CLASS(QOR2DMarkerVisuExt, QORExtIVisu)

 protected:
  bool IsOfThisFamily(bool hasRoot) override { return !hasRoot; }

  void SetVisibility(QORGraphicAttributeSet& set, const QORILineicGraphicProperties_var& look) override {
    set.SetShowMode(!look->GetShowMode());
  }
};
QOR_REGISTER(QOR2DMarkerVisuExt, DataExtension, "Marker", "QOR2DMarker")
QOR_DISPLAYS(QOR2DMarkerVisuExt, QORI2DGeoVisu)

class QOR2DMarkerVMKVisuExt : public MarkerDisplay {
  QOR_CLASS(QOR2DMarkerVMKVisuExt, QORExtIVisu)

 protected:
  bool IsOfThisFamily(bool hasRoot) override {
    markerDetails(hasRoot ? "QOR2DMarkerVMKVisuExt : (OK) DANS UNE VMKWindow"
                          : "QOR2DMarkerVMKVisuExt : (KO) PAS DANS UNE VMKWindow");
    return hasRoot;
  }
};
QOR_REGISTER(QOR2DMarkerVMKVisuExt, DataExtension, "Marker", "QOR2DMarker")
QOR_DISPLAYS(QOR2DMarkerVMKVisuExt, QORI2dVMKGeoVisu)

// ---- all of a document

namespace {
class ContainerDisplay : public QORExtIVisu {
 public:
  QORRep* BuildRep() override {
    QORIContainer_var container(GetImpl());
    if (!container) return nullptr;
    auto* bag = new QOR2DBagRep(GetImpl());
    for (const auto& marker : container->ListMembers(QORI2DMarker::ClassName()))
      if (QORIVisu* display = GetDisplayOf(marker))
        if (QORRep* shown = display->GetRep()) bag->AddChild(shown);
    return bag;
  }

  // The container lies below the root in the tree of objects, though no display leads from there to it.
  int DecodeGraphic(QORRepPath& picked, QORPathElement& path) override {
    QORDocument_var document = QORDocument::Of(GetImpl());
    QORListValQORBaseUnknown_var roots = qor::RootsOf(document);
    if (roots.Size()) {
      QORBaseUnknown* root = roots[1];
      if (path.GetTopElement() != root->GetImpl()) path.AddChildElement(root);
      path.AddChildElement(document->GetCompoundContainer());
    }
    return QORExtIVisu::DecodeGraphic(picked, path);
  }
};
}  // namespace

class QOR2DMarkerContainerVisuExt : public ContainerDisplay {
  QOR_CLASS(QOR2DMarkerContainerVisuExt, QORExtIVisu)
};
QOR_REGISTER(QOR2DMarkerContainerVisuExt, DataExtension, "Marker", "marker2DContainer")
QOR_DISPLAYS(QOR2DMarkerContainerVisuExt, QORI2DGeoVisu)

class QOR2DMarkerContainerVMKVisuExt : public ContainerDisplay {
  QOR_CLASS(QOR2DMarkerContainerVMKVisuExt, QORExtIVisu)
};
QOR_REGISTER(QOR2DMarkerContainerVMKVisuExt, DataExtension, "Marker", "marker2DContainer")
QOR_DISPLAYS(QOR2DMarkerContainerVMKVisuExt, QORI2dVMKGeoVisu)
