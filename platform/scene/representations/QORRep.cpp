#include "scene/representations/QORRep.h"

#include <algorithm>
#include <utility>

#include "scene/QOR2DRep.h"
#include "scene/QOR3DRep.h"
#include "scene/displays/QORExtIVisu.h"

QOR_REGISTER(QORRep, Implementation, "Visualization")
QOR_REGISTER(QOR3DRep, Implementation, "Visualization")
QOR_REGISTER(QOR2DRep, Implementation, "Visualization")
QOR_PAIR(QORRep, QORRep, static_cast<QORRep*>(o), nullptr)  // so that handles find it

static std::vector<QORRep_var>& Destroyed() {
  static auto* all = new std::vector<QORRep_var>;
  return *all;
}

std::vector<QORRep_var> QORRep::TakeDestroyed() { return std::exchange(Destroyed(), {}); }

QORExtIVisu* QORRep::GetDisplay() const {
  auto alive = display.lock();
  return alive ? *alive : nullptr;
}

void QORRep::SetInheritanceMode(int mode) {
  inheritance = mode ? inheritance | mode : 0;
  Touch();
}

const QORMathBox& QORRep::GetBox() const {
  if (!measured) box = Measure();
  measured = true;
  return box;
}

void QORRep::ComputeBoundingElement(int all) {
  ForgetBounds();
  Resize();
  if (all)
    for (QORRep* parent : parents) parent->ComputeBoundingElement(1);
}

void QORRep::Destroy() {
  if (std::exchange(destroyed, true)) return;
  QORRep_var kept(this);  // its display may be the last to hold it
  Touch();
  if (QORExtIVisu* maker = GetDisplay(); maker && maker->GiveRep() == this) maker->UnreferenceRep();
  if (!parents.empty()) Destroyed().push_back(kept);
}

bool QORRep::HasLivingParent() const { return !std::ranges::all_of(parents, &QORRep::IsDestroyed); }

void QORRep::LeaveParents(QORRep* successor) {
  QORRep_var kept(this);
  for (QORRep* parent : std::vector(parents)) parent->ReplaceChild(*this, successor);
}

void QORRep::Leave(QORRep& parent) {
  auto found = std::find(parents.begin(), parents.end(), &parent);
  if (found != parents.end()) parents.erase(found);
}

bool QORRep::LiesIn(const QORRep& root) const {
  return this == &root || std::ranges::any_of(parents, [&](QORRep* parent) { return parent->LiesIn(root); });
}

void QORRep::Touch() {
  OnTouch();
  for (QORRep* parent : parents) parent->Touch();
}

void QORRep::Resize() {
  measured = false;
  OnTouch();
  for (QORRep* parent : parents) parent->Resize();
}

// ---- bounding elements

QOR3DBoundingSphere QOR3DRep::GetBoundingElement() const {
  if (given) return *given;
  const QORMathBox& box = GetBox();
  if (box.IsEmpty()) return {};
  QORMathPoint center = (box.GetStartPoint() + box.GetEndPoint()) / 2;
  return {QORMathPointf(center), float(center.DistanceTo(box.GetEndPoint()))};
}

void QOR3DRep::SetBoundingElement(const QOR3DBoundingSphere& sphere) {
  given = sphere;
  Resize();
}

QORMathBox QOR3DRep::Measure() const {
  if (!given || given->IsEmpty() || given->IsInfinite()) return {};
  QORMathVectorf half(given->GetRadius(), given->GetRadius(), given->GetRadius());
  QORMathPoint low, high;
  (given->GetCenter() - half).GetValue(low);
  (given->GetCenter() + half).GetValue(high);
  return {low, high, 0};
}

QOR2DBoundingBox QOR2DRep::GetBoundingElement() const {
  if (given) return *given;
  const QORMathBox& box = GetBox();
  if (box.IsEmpty()) return {};
  const QORMathPoint &low = box.GetStartPoint(), &high = box.GetEndPoint();
  return {float(low.GetX()), float(high.GetX()), float(low.GetY()), float(high.GetY())};
}

void QOR2DRep::SetBoundingElement(const QOR2DBoundingBox& box) {
  given = box;
  Resize();
}

QORMathBox QOR2DRep::Measure() const {
  if (!given || given->IsEmpty() || given->IsInfinite()) return {};
  return {given->GetLow().x, given->GetHigh().x, given->GetLow().y, given->GetHigh().y, 0, 0};
}

QOR3DBoundingSphere operator+(const QOR3DBoundingSphere& a, const QOR3DBoundingSphere& b) {
  if (a.IsEmpty() || b.IsInfinite()) return b;
  if (b.IsEmpty() || a.IsInfinite()) return a;
  float distance = a.center.DistanceTo(b.center), pixels = std::max(a.pixels, b.pixels);
  if (distance + b.radius <= a.radius) return {a.center, a.radius, pixels};
  if (distance + a.radius <= b.radius) return {b.center, b.radius, pixels};
  float radius = (distance + a.radius + b.radius) / 2;
  return {a.center + (radius - a.radius) / distance * (b.center - a.center), radius, pixels};
}
