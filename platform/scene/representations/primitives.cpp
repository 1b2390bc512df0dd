// Representations made of primitives.
#include <algorithm>

#include "scene/QOR2DCustomRep.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QOR3DFaceGP.h"
#include "scene/QORSurfacicRep.h"
#include "scene/QORVisuController.h"

QOR_REGISTER(QOR3DCustomRep, Implementation, "Visualization")
QOR_REGISTER(QOR2DCustomRep, Implementation, "Visualization")
QOR_REGISTER(QORSurfacicRep, Implementation, "Visualization")

template <class Base>
void QORPrimitives<Base>::AddGP(QORGraphicPrimitive* primitive, const QORGraphicAttributeSet& set) {
  if (!primitive) return;
  primitive->AddRef();
  items.push_back({primitive, set});
  this->Resize();
}

template <class Base>
void QORPrimitives<Base>::RemoveGP(QORGraphicPrimitive* primitive) {
  auto found = std::find_if(items.begin(), items.end(), [&](auto& item) { return item.primitive == primitive; });
  if (found == items.end()) return;
  items.erase(found);
  primitive->Release();
  this->Resize();
}

template <class Base>
void QORPrimitives<Base>::RemoveAllGP() {
  auto former = std::exchange(items, {});
  for (auto& item : former) item.primitive->Release();
  if (!former.empty()) this->Resize();
}

template <class Base>
void QORPrimitives<Base>::Draw(QORRender& render) {
  for (std::size_t i = 0; i < items.size(); ++i) {
    render.SetSubElement(int(i) + 1);
    render.SetCurrentAttribute(items[i].set);
    items[i].primitive->Draw(render);
  }
}

// Lines beside faces are edges.
template <class Base>
void QORPrimitives<Base>::ChangeAttributes(QORVisPropertyType type, int element,
                                           const QORRep::AttributeChange& change) {
  using Kind = QORGraphicPrimitive::Kind;
  bool faces = std::any_of(items.begin(), items.end(), [](auto& i) { return i.primitive->GetKind() == Kind::Face; });
  auto typeOf = [&](const Item& item) {
    Kind kind = item.primitive->GetKind();
    return kind == Kind::Face ? QORVisMesh : kind == Kind::Point ? QORVisPoint : faces ? QORVisEdge : QORVisLineic;
  };
  for (std::size_t i = 0; i < items.size(); ++i)
    if ((!element || element == int(i) + 1) && typeOf(items[i]) == type) change(items[i].set);
  this->Touch();
}

template <class Base>
QORMathBox QORPrimitives<Base>::Measure() const {
  QORMathBox all;
  bool isKnown = !items.empty();
  for (auto& item : items) {
    QORMathBox box = item.primitive->GetBox();
    isKnown &= !box.IsEmpty();
    all.AddInside(box);
  }
  if (!isKnown) all.AddInside(Base::Measure());
  return all;
}

template class QORPrimitives<QOR3DRep>;
template class QORPrimitives<QOR2DRep>;

// ---- faces

static int lodUsage = 0;

void QORVisuController::SetLODUsageMode(int mode) { lodUsage = mode; }

void QORVisSetLODMode(int mode) { lodUsage = mode; }

QORSurfacicRep::~QORSurfacicRep() {
  for (auto& level : levels) level.face->Release();
}

void QORSurfacicRep::AddLOD(QORGraphicPrimitive* face, const QORGraphicAttributeSet& set, float deviation) {
  if (!face) return;
  face->AddRef();
  levels.push_back({face, set, deviation});
}

// The coarsest level whose deviation nobody can see stands for all faces.
void QORSurfacicRep::Draw(QORRender& render) {
  const Level* best = nullptr;
  if (lodUsage && !levels.empty()) {
    float pixel = render.GetPixelFromModelRatio(GetBoundingElement().GetCenter());
    for (auto& level : levels)
      if (level.sag <= pixel / 2 && (!best || level.sag > best->sag)) best = &level;
  }
  if (!best) return QORPrimitives::Draw(render);
  render.SetSubElement(0);
  render.SetCurrentAttribute(best->set);
  best->face->Draw(render);
}

QORLodGeometry QORSurfacicRep::GroupFaces() const {
  QORLodGeometry all;
  for (int i = 1; i <= GetGPNumber(); ++i) {
    auto* face = dynamic_cast<QOR3DFaceGP*>(GetGP(i));
    if (!face) continue;
    int first = int(all.vertices.size());
    for (auto& p : face->GetPoints()) all.vertices.insert(all.vertices.end(), {p.x, p.y, p.z});
    for (std::size_t point = 0; point < face->GetPoints().size(); ++point) {
      const QORMathVectorf& n = face->GetNormal(int(point));
      all.normals.insert(all.normals.end(), {n.x, n.y, n.z});
    }
    for (int corner : face->GetCorners()) all.triangles.push_back(first + 3 * corner);
  }
  all.triangleCount = int(all.triangles.size() / 3);
  return all;
}

QORGraphicAttributeSet QORSurfacicRep::DominantAttribute() const {
  std::vector<std::pair<QORGraphicAttributeSet, std::size_t>> sizes;
  for (int i = 1; i <= GetGPNumber(); ++i) {
    auto* face = dynamic_cast<QOR3DFaceGP*>(GetGP(i));
    if (!face) continue;
    auto known = std::find_if(sizes.begin(), sizes.end(), [&](auto& one) { return one.first == GetGPAttributeSet(i); });
    if (known == sizes.end()) known = sizes.insert(known, {GetGPAttributeSet(i), 0});
    known->second += face->GetCorners().size();
  }
  auto most = std::max_element(sizes.begin(), sizes.end(), [](auto& a, auto& b) { return a.second < b.second; });
  return most == sizes.end() ? GetGraphicAttributeSet() : most->first;
}
