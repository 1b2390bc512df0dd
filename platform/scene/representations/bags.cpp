// Representations that hold others.
#include <algorithm>

#include "scene/QOR2DBagRep.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DLodRep.h"
#include "scene/render/QORRender.h"
#include "scene/render/giving_way.h"
#include "scene/representations/room.h"

QOR_REGISTER(QOR3DBagRep, Implementation, "Visualization")
QOR_REGISTER(QOR2DBagRep, Implementation, "Visualization")
QOR_REGISTER(QOR3DLodRep, Implementation, "Visualization")

template <class Base>
static auto Find(std::vector<Base>& children, const QORRep* child) {
  return std::find_if(children.begin(), children.end(), [&](const auto& one) { return (QORRep*)one == child; });
}

template <class Base>
int QORBag<Base>::AddChild(QORRep* child) {
  if (!child || Find(children, child) != children.end()) return 0;
  children.push_back(child);
  child->Join(*this);
  this->Resize();
  return 1;
}

template <class Base>
int QORBag<Base>::RemoveChild(QORRep* child) {
  if (!child || Find(children, child) == children.end()) return 0;
  ReplaceChild(*child, nullptr);
  return 1;
}

template <class Base>
void QORBag<Base>::RemoveAllChildren() {
  auto former = std::exchange(children, {});
  for (QORRep* child : former) child->Leave(*this);
  if (!former.empty()) this->Resize();
}

template <class Base>
void QORBag<Base>::ReplaceChild(QORRep& child, QORRep* by) {
  auto place = Find(children, &child);
  if (place == children.end() || by == &child) return;
  QORRep_var kept(&child);
  if (by && Find(children, by) == children.end()) {
    *place = by;
    by->Join(*this);
  } else {
    children.erase(place);
  }
  child.Leave(*this);
  this->Resize();
}

template <class Base>
void QORBag<Base>::SetMatrix(const QOR4x4Matrix& given) {
  matrix = given;
  this->Resize();
}

// Of its children, those live on that others show too, and those that no display could make anew.
template <class Base>
void QORBag<Base>::Destroy() {
  if (this->IsDestroyed()) return;
  QORRep_var kept(this);
  Base::Destroy();
  for (QORRep* child : GetChildren())
    if (child->GetDisplay() && !child->HasLivingParent()) child->Destroy();
}

template <class Base>
void QORBag<Base>::Draw(QORRender& render) {
  render.DrawReps(children);
}

using BoxOf = std::function<QORMathBox(const QORRep&)>;

static QORMathBox MeasureWork(const QORRep& hidden, const BoxOf& boxOf);

static QORMathBox MeasureChildren(const QORRep& bag, const BoxOf& boxOf) {
  QORMathBox all;
  const QOR4x4Matrix place = bag.GetMatrix() ? *bag.GetMatrix() : QOR4x4Matrix();
  for (const QORRep* child : bag.GetChildren()) {
    const QORMathBox box = child->GetGraphicAttributeSet().IsShown() ? boxOf(*child) : MeasureWork(*child, boxOf);
    if (box.IsEmpty()) continue;
    for (int corner = 0; corner < 8; ++corner) {
      auto pick = [&](int bit, double low, double high) { return float(corner & bit ? high : low); };
      const QORMathPoint &low = box.GetStartPoint(), &high = box.GetEndPoint();
      QORMathPoint there;
      (place * QORMathPointf(pick(1, low.GetX(), high.GetX()), pick(2, low.GetY(), high.GetY()),
                             pick(4, low.GetZ(), high.GetZ())))
          .GetValue(there);
      all.AddInside(there);
    }
  }
  return all;
}

// What people work in is seen although what holds it is hidden.
static QORMathBox MeasureWork(const QORRep& hidden, const BoxOf& boxOf) {
  if (hidden.GetGraphicAttributeSet().GetType() == qor::SeenThrough) return boxOf(hidden);
  return MeasureChildren(hidden, [&](const QORRep& child) { return MeasureWork(child, boxOf); });
}

template <class Base>
QORMathBox QORBag<Base>::Measure() const {
  return MeasureChildren(*this, [](const QORRep& child) { return child.GetBox(); });
}

QORMathBox qor::MeasureWithout(const QORRep& rep, const std::function<bool(const QORRep&)>& isLeftOut) {
  if (rep.GetChildren().empty()) return rep.GetBox();
  return MeasureChildren(
      rep, [&](const QORRep& child) { return isLeftOut(child) ? QORMathBox() : MeasureWithout(child, isLeftOut); });
}

template class QORBag<QOR3DRep>;
template class QORBag<QOR2DRep>;

// ---- versions

void QOR3DLodRep::AddLod(QORRep* child, float sag) {
  if (AddChild(child)) sags[child] = sag;
}

void QOR3DLodRep::Draw(QORRender& render) {
  float pixel = render.GetPixelFromModelRatio(GetBoundingElement().GetCenter());
  QORRep* best = nullptr;
  for (QORRep* child : children) {
    bool fine = sags[child] <= pixel / 2, bestIsFine = best && sags[best] <= pixel / 2;
    if (!best || (fine != bestIsFine ? fine : fine == (sags[child] > sags[best]))) best = child;
  }
  if (best) render.DrawRep(*best);
}
