// How texts in space look. As over a view, there are two families of displays: what was written in a window of the
// navigator is seen only in such windows, all else only in ordinary ones.
#include <memory>

#include "TagCore/interfaces/QORI3DMarker.h"
#include "TagCore/look.h"
#include "TagCore/space/QORMarker3DTextRep.h"
#include "TagCore/traces.h"
#include "features/QORIContainer.h"
#include "features/notices/graphic_properties.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORIVMKGeoVisu.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/displays/QORRepPath.h"

namespace {
class TextDisplay : public QORExtIVisu {
 public:
  // Undo changes texts without a word to their displays: who draws them anew asks here.
  QORRep* GetRep() override {
    if (GiveRep() && !(Read() == drawn)) UnreferenceRep();
    return QORExtIVisu::GetRep();
  }

  QORRep* BuildRep() override {
    auto* bag = new QOR3DBagRep(GetImpl());
    drawn = Read();
    if (drawn.hasRoot != IsOfNavigator() || drawn.type != QORI3DMarker::Text || drawn.position.Size() < 3) return bag;
    const QORMathPointf anchor(float(drawn.position[1]), float(drawn.position[2]), float(drawn.position[3]));
    bag->AddChild(qor::Take<QORRep>(new QORMarker3DTextRep(drawn.text, anchor, QORMarker3DTextRep::Color)));
    return bag;
  }

 protected:
  virtual bool IsOfNavigator() const = 0;

  // The properties of the marker's lines are those of all its parts.
  void SetGraphicAttribut(QORRep*, int, QORVisPropertyType type, QORVisPropertiesValues&) override {
    QORILineicGraphicProperties_var look(GetImpl());
    if (type != QORVisLineic || !rep || !look) return;
    for (QORRep* child : rep->GetChildren()) {
      if (auto* custom = dynamic_cast<QOR3DCustomRep*>(child)) {
        for (int i = custom->GetGPNumber(); i >= 1; --i) markers::ApplyLook(look, custom->GetGPAttributeSet(i));
      } else {
        QORGraphicAttributeSet& set = child->GetGraphicAttributeSet();
        markers::ApplyLook(look, set);
        child->SetInheritanceMode(set.GetColor() == QORGraphicAttributeSet::White ? 0 : int(QORRep::InheritColor));
      }
    }
  }

 private:
  // All that a representation is made from.
  struct Content {
    bool hasRoot = false;
    int type = -1;
    QORRawColldouble position;
    QORUnicodeString text;
    unsigned long look = 0;
    bool operator==(const Content&) const = default;
  };

  Content Read() const {
    QORI3DMarker_var marker(GetImpl());
    if (!marker) return {};
    std::unique_ptr<QORRawColldouble> position(marker->GetPosition());
    return {bool(qor::Take(marker->GetRoot())), marker->GetMarkerType(), position ? *position : QORRawColldouble(),
            marker->GetText(), qor::ReadLook(GetImpl(), "LineicVisuAttr").packed};
  }

  Content drawn;
};
}  // namespace

class QOR3DMarkerVisuExt : public TextDisplay {
  QOR_CLASS(QOR3DMarkerVisuExt, QORExtIVisu)

  // The way down from a product leads through ordinary displays, also to what the navigator shows.
  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override {
    QORIVMKGeoVisu_var navigator(GetImpl());
    if (!navigator->GiveRep() || navigator->GiveRep()->GetParents().empty())
      return TextDisplay::BuildHighlightLook(path, reps);
    reps.Clear();
    return navigator->BuildHighlightLook(path, reps);
  }

 protected:
  bool IsOfNavigator() const override { return false; }
};
QOR_REGISTER(QOR3DMarkerVisuExt, DataExtension, "Marker", "QOR3DMarker")
QOR_DISPLAYS(QOR3DMarkerVisuExt, QORI3DGeoVisu)

class QOR3DMarkerVMKVisuExt : public TextDisplay {
  QOR_CLASS(QOR3DMarkerVMKVisuExt, QORExtIVisu)

  QORRep* BuildRep() override {
    markerDetails("QOR3DMarkerVMKVisuExt::BuildRep");
    return TextDisplay::BuildRep();
  }

 protected:
  bool IsOfNavigator() const override { return true; }
};
QOR_REGISTER(QOR3DMarkerVMKVisuExt, DataExtension, "Marker", "QOR3DMarker")
QOR_DISPLAYS(QOR3DMarkerVMKVisuExt, QORIVMKGeoVisu)

// ---- all of a document

namespace {
class TextsDisplay : public QORExtIVisu {
 public:
  QORRep* BuildRep() override {
    QORIContainer_var container(GetImpl());
    if (!container) return nullptr;
    auto* bag = new QOR3DBagRep(GetImpl());
    for (const auto& marker : container->ListMembers(QORI3DMarker::ClassName()))
      if (QORIVisu* display = GetDisplayOf(marker))
        if (QORRep* shown = display->GetRep()) bag->AddChild(shown);
    return bag;
  }
};
}  // namespace

class QOR3DMarkerContainerVisuExt : public TextsDisplay {
  QOR_CLASS(QOR3DMarkerContainerVisuExt, QORExtIVisu)
};
QOR_REGISTER(QOR3DMarkerContainerVisuExt, DataExtension, "Marker", "marker3DContainer")
QOR_DISPLAYS(QOR3DMarkerContainerVisuExt, QORI3DGeoVisu)

class QOR3DMarkerContainerVMKVisuExt : public TextsDisplay {
  QOR_CLASS(QOR3DMarkerContainerVMKVisuExt, QORExtIVisu)

  QORRep* BuildRep() override {
    markerDetails("QOR3DMarkerContainerVMKVisuExt::BuildRep");
    return TextsDisplay::BuildRep();
  }
};
QOR_REGISTER(QOR3DMarkerContainerVMKVisuExt, DataExtension, "Marker", "marker3DContainer")
QOR_DISPLAYS(QOR3DMarkerContainerVMKVisuExt, QORIVMKGeoVisu)
