#include "FinishView/icons/QORMatMaterialIconView.h"

#include <memory>
#include <vector>

#include "FinishModel/shared/model.h"
#include "features/journal/Journal.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "scene/QOR2DAnnotationTextGP.h"
#include "scene/QOR2DCustomRep.h"
#include "scene/QOR2DImagePixelRep.h"
#include "scene/QOR2DRectangleGP.h"
#include "scene/QORIDialogIconView.h"
#include "scene/QORIWindowIconView.h"
#include "scene/displays/QORRepPath.h"
#include "scene/representations/QOR4x4Matrix.h"

QOR_REGISTER(QORMatMaterialIconView, Implementation, "MaterialUI")

using materials::Field, materials::Keys;

namespace {
constexpr unsigned NormalColor = 248, HighlightedColor = 249;

// Where an icon stands, when both numbers are there.
struct IconPlace {
  explicit IconPlace(const QORBaseUnknown_var& material)
      : x(material, Keys::GetKeyMaterialPixmapX), y(material, Keys::GetKeyMaterialPixmapY) {}

  bool IsValued() const { return x.IsValued() && y.IsValued(); }

  QORMathPoint2Df Get() const { return {float(x.access->GetDouble(x.key)), float(y.access->GetDouble(y.key))}; }

  void Set(const QORMathPoint2Df& place) const {
    if (!x.IsDefined() || !y.IsDefined()) return;
    x.access->SetDouble(x.key, place.x);
    y.access->SetDouble(y.key, place.y);
  }

  Field x, y;
};
}  // namespace

// Icons without a place come to the right of the last one in the lowest row, all of a family at once: it may be large.
static void PlaceIcons(const Field& family) {
  constexpr float step = 120;
  QORMathPoint2Df last(-70, -110);
  std::vector<IconPlace> unplaced;
  for (int i = 1; i <= family.Size(); ++i) {
    IconPlace other(family.Feature(i));
    if (!other.IsValued()) {
      unplaced.push_back(other);
      continue;
    }
    QORMathPoint2Df place = other.Get();
    if (i == 1 || place.y < last.y || (place.y == last.y && place.x > last.x)) last = place;
  }
  for (const IconPlace& icon : unplaced) icon.Set(last = {last.x + step, last.y});
}

// Looking at a library is nothing that undo takes back.
QORMathPoint2Df QORMatMaterialIconView::GetPlace() {
  IconPlace own(GetImpl());
  if (!own.IsValued()) {
    features::Journal::Pause pause;
    PlaceIcons(Field(QORISpecObject_var(GetImpl())->GetFather(), Keys::GetKeyFamilyMaterialList));
  }
  return own.IsValued() ? own.Get() : QORMathPoint2Df(1, 0);
}

QORRep* QORMatMaterialIconView::BuildRep() {
  QORIMaterialFeature_var material = GetImpl();
  label = material->GetLabel();
  QORMathPoint2Df place = GetPlace();
  auto* bag = new QOR2DBagRep;
  bag->SetMatrix(QOR4x4Matrix(QORMathVectorf(place.x, place.y, 0)));
  if (std::unique_ptr<QORPixelImage> icon{material->GetIcon()}) {
    icon->SetPixelSize(1, 1);
    iconWidth = icon->GetWidth();
    iconHeight = icon->GetHeight();
    bag->AddChild(qor::Take(new QOR2DImagePixelRep(*icon, {0, 0}, 1, 0, 0, 0)));
  }
  bag->AddChild(qor::Take(MakeLabel(NormalColor)));
  return bag;
}

// A letter takes eight units.
QOR2DCustomRep* QORMatMaterialIconView::MakeLabel(unsigned color) const {
  constexpr int anchor = 7, height = 20, gap = 3;
  int middle = iconWidth / 2;
  QORGraphicAttributeSet look(0xFD014000, 0xFF);
  look.SetColor(color);
  auto* text = new QOR2DCustomRep;
  text->AddGP(qor::Take(new QOR2DAnnotationTextGP({float(middle), -gap}, label, anchor, height)), look);
  float half = 4 * float(label.GetLengthInChar());
  text->SetBoundingElement({float(middle) - half, float(middle) + half, -gap - height, -gap});
  return text;
}

int QORMatMaterialIconView::BuildHighlightLook(QORPathElement&, QORRepPath& reps) {
  QORRep* own = GetRep();
  if (!highlightRep) {
    QORGraphicAttributeSet look(0xFD014000, 0xFF);
    look.SetColor(NormalColor);
    look.SetThickness(2);
    QORRep_var frame = qor::Take(new QOR2DCustomRep);
    const QORMathPoint2Df corner{float(iconWidth), float(iconHeight)};
    static_cast<QOR2DCustomRep*>((QORRep*)frame)->AddGP(qor::Take(new QOR2DRectangleGP({0, 0}, corner)), look);
    highlightRep = qor::Take(new QOR2DBagRep(GetImpl()));
    highlightRep->AddChild(frame);
    highlightRep->AddChild(qor::Take(MakeLabel(HighlightedColor)));
  }
  reps.AddRep(own);
  reps.AddRep(highlightRep);
  return 0;
}

int QORMatMaterialIconView::ModifyRep(const QORNotification& notice) {
  label = QORIMaterialFeature_var(GetImpl())->GetLabel();
  DropHighlightLook();
  return QORExtIVisu::ModifyRep(notice);
}

void QORMatMaterialIconView::UnreferenceRep() {
  DropHighlightLook();
  QORExtIVisu::UnreferenceRep();
}

void QORMatMaterialIconView::DropHighlightLook() {
  if (!highlightRep) return;
  highlightRep->SetModelIdentificator({});
  highlightRep->Destroy();
  highlightRep = nullptr;
}

class QORMatMaterialDialogIconView : public QORMatMaterialIconView {
  QOR_CLASS(QORMatMaterialDialogIconView, QORMatMaterialIconView)
};
QOR_REGISTER(QORMatMaterialDialogIconView, DataExtension, "MaterialUI", "MaterialFeature")
QOR_DISPLAYS(QORMatMaterialDialogIconView, QORIDialogIconView)

class QORMatMaterialWindowIconView : public QORMatMaterialIconView {
  QOR_CLASS(QORMatMaterialWindowIconView, QORMatMaterialIconView)
};
QOR_REGISTER(QORMatMaterialWindowIconView, DataExtension, "MaterialUI", "MaterialFeature")
QOR_DISPLAYS(QORMatMaterialWindowIconView, QORIWindowIconView)
