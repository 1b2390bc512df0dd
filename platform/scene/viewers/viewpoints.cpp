#include <array>
#include <cmath>

#include "NumKit/QORMathBox.h"
#include "scene/QOR2DBagRep.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/displays/QORVisManager.h"
#include "scene/render/ReachRender.h"
#include "scene/render/giving_way.h"
#include "scene/representations/room.h"
#include "scene/viewers/QORSupport.h"
#include "scene/viewers/QORViewer.h"

QOR_REGISTER(QORViewpoint, Implementation, "Visualization")
QOR_REGISTER(QOR3DViewpoint, Implementation, "Visualization")
QOR_REGISTER(QOR2DViewpoint, Implementation, "Visualization")

// Holds what a viewpoint shows, and tells it of changes. Picks may keep it longer than the viewpoint lives.
template <class Bag>
class Root : public Bag {
 public:
  explicit Root(QORViewpoint* viewpoint) : viewpoint(viewpoint) {}

  static void Close(Bag* root) {
    static_cast<Root*>(root)->viewpoint = nullptr;
    root->RemoveAllChildren();
    root->Release();
  }

 protected:
  void OnTouch() override {
    if (viewpoint) viewpoint->Touch();
  }

 private:
  QORViewpoint* viewpoint;
};

void QORViewpoint::Leave() {
  QORVisManager::GetVisManager()->DetachFrom(this);
  if (viewer) viewer->RemoveViewpoint(this);
}

void QORViewpoint::Touch() {
  if (viewer) viewer->Touch();
}

void QORViewpoint::BeginModification() { ++depth; }

void QORViewpoint::EndModification(int) {
  if (--depth || !std::exchange(changed, false)) return;
  Touch();
  GetDefaultCallbackManager(this)->DispatchCallbacks(VIEWPOINT_MODIFIED, nullptr, qor::Unknown(this));
}

// ---- space

QOR3DViewpoint::QOR3DViewpoint() : root(new Root<QOR3DBagRep>(this)) {}

QOR3DViewpoint::QOR3DViewpoint(const QORMathPointf& origin, const QORMathDirectionf& sight, const QORMathDirectionf& up,
                               float, float, int projection)
    : QOR3DViewpoint() {
  look.origin = {origin.x, origin.y, origin.z};
  look.sight = {sight.x, sight.y, sight.z};
  look.up = {up.x, up.y, up.z};
  look.projection = projection == Parallel;
}

QOR3DViewpoint::~QOR3DViewpoint() {
  Leave();
  Root<QOR3DBagRep>::Close(root);
}

QORRep& QOR3DViewpoint::GetRoot() { return *root; }

int QOR3DViewpoint::AddRep(QORRep* rep) { return root->AddChild(rep); }

int QOR3DViewpoint::RemoveRep(QORRep* rep) { return root->RemoveChild(rep); }

qor::View QOR3DViewpoint::GetView(float width, float height) const {
  qor::View view;
  view.eye = GetOrigin();
  view.sight = GetSight();
  view.right = view.sight ^ QORMathVectorf(GetUpDirection());
  if (view.right.Norm() < 1e-6f) view.right = view.sight ^ QORMathVectorf(0.36f, 0.48f, 0.8f);
  view.right.Normalize();
  view.up = view.right ^ view.sight;
  view.perspective = look.projection == Perspective;
  view.scale = view.perspective ? height / 2 / std::tan(look.angle / 2) : look.zoom / QORSupport::MillimetresOfPixel;
  view.centerX = width / 2;
  view.centerY = height / 2;
  return view;
}

void QOR3DViewpoint::Multiply(const QOR4x4Matrix& motion) {
  auto moved = [&](const Triple& t) {
    QORMathPointf p = motion * Point(t);
    return Triple{p.x, p.y, p.z};
  };
  auto turned = [&](const Triple& t) {
    QORMathDirectionf d(motion * QORMathVectorf(Direction(t)));
    return Triple{d.x, d.y, d.z};
  };
  Look changed = look;
  changed.origin = moved(look.origin);
  changed.target = moved(look.target);
  changed.sight = turned(look.sight);
  changed.up = turned(look.up);
  Change(look, changed);
}

static double SizeOf(const QORMathBox& box) {
  return box.IsEmpty() ? 0 : box.GetStartPoint().DistanceTo(box.GetEndPoint());
}

// How large something is that only shows where others lie; 0 for these.
using SizeAround = double (*)(const QORRep&);

static double SizeOfSurroundings(const QORRep& rep) {
  return rep.GetGraphicAttributeSet().GetType() == qor::Surroundings ? SizeOf(rep.GetBox()) : 0;
}

static double SizeWithoutEnds(const QORRep& rep) {
  return rep.GetGraphicAttributeSet().GetType() == qor::EndlessSurroundings ? HUGE_VAL : SizeOfSurroundings(rep);
}

static QOR3DViewpoint::Content Measure(const QORRep& root, SizeAround sizeAround) {
  auto measure = [&](double largest) {
    return qor::MeasureWithout(root, [&](const QORRep& rep) { return sizeAround(rep) > largest; });
  };
  const double size = SizeOf(measure(0));
  const bool isBare = size < 0.01;
  if (isBare) return {root.GetBox(), isBare, HUGE_VAL};
  return {measure(size), isBare, size};
}

QOR3DViewpoint::Content QOR3DViewpoint::MeasureContent() const { return Measure(*root, SizeWithoutEnds); }

void QOR3DViewpoint::Reframe(float width, float height) {
  Reframe(Measure(*root, SizeOfSurroundings).room, width, height);
  SetUnmoved();
}

// The corners of the room are soon told. But they may lie outside of the picture while all that is drawn is in it. What
// takes no room, such as the compass, keeps its place in any picture.
float QOR3DViewpoint::GetReach(const Content& content, float width, float height) const {
  qor::ReachRender render(*this, width, height, [&](const QORRep& rep) {
    return rep.GetBox().IsEmpty() || SizeWithoutEnds(rep) > content.largestAround;
  });
  const QORMathPointf low(content.room.GetStartPoint()), high(content.room.GetEndPoint());
  std::array<QORMathPointf, 8> corners;
  for (int i = 0; i < 8; ++i)
    corners[std::size_t(i)] = {i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z};
  render.DrawSegments(corners);
  if (render.reach <= 1) return render.reach;
  render.reach = 0;
  render.DrawRep(*root);
  return render.reach;
}

// A tenth of the picture stays free. In perspective the viewer steps back, else the scene shrinks.
void QOR3DViewpoint::Reframe(const QORMathBox& box, float width, float height) {
  if (box.IsEmpty()) return;
  QORMathPoint middle = (box.GetStartPoint() + box.GetEndPoint()) / 2;
  QORMathVectorf half(QORMathVector(box.GetEndPoint() - middle));
  qor::View view = GetView(width, height);
  float reach = std::max(half.Norm(), 0.01f), distance = 2 * reach, scale = 1e6f;
  for (int corner = 0; corner < 8; ++corner) {
    QORMathVectorf to(corner & 1 ? half.x : -half.x, corner & 2 ? half.y : -half.y, corner & 4 ? half.z : -half.z);
    float aside = std::max(std::abs(to * view.right) / width, std::abs(to * view.up) / height) / 0.45f;
    aside = std::max(aside, 0.001f / height);
    distance = std::max(distance, aside * view.scale - to * view.sight);
    scale = std::min(scale, 1 / aside);
  }
  if (!view.perspective) distance = 2 * reach;
  QORMathPointf target(middle), origin = target - distance * view.sight;
  Look changed = look;
  changed.target = {target.x, target.y, target.z};
  changed.origin = {origin.x, origin.y, origin.z};
  if (!view.perspective) changed.zoom = scale * QORSupport::MillimetresOfPixel;
  Change(look, changed);
}

QOR3DViewpoint& QOR3DViewpoint::operator=(const QOR3DViewpoint& other) {
  Change(look, other.look);
  return *this;
}

// ---- a plane

QOR2DViewpoint::QOR2DViewpoint(int zoomType) : zoomType(zoomType), root(new Root<QOR2DBagRep>(this)) {}

QOR2DViewpoint::~QOR2DViewpoint() {
  Leave();
  Root<QOR2DBagRep>::Close(root);
}

QORRep& QOR2DViewpoint::GetRoot() { return *root; }

int QOR2DViewpoint::AddRep(QORRep* rep) { return root->AddChild(rep); }

int QOR2DViewpoint::RemoveRep(QORRep* rep) { return root->RemoveChild(rep); }

qor::View QOR2DViewpoint::GetView(float width, float height) const {
  qor::View view;
  if (zoomType == Free) view.eye = {look.x, look.y, 0};
  view.scale = zoomType == Free ? look.scale : 1 / QORSupport::MillimetresOfPixel;
  view.centerX = width / 2;
  view.centerY = height / 2;
  return view;
}

void QOR2DViewpoint::Reframe(float width, float height, float, float) {
  Reframe(root->GetBoundingElement(), width, height);
}

void QOR2DViewpoint::Reframe(const QOR2DBoundingBox& box, float width, float height) {
  if (box.IsEmpty() || box.IsInfinite()) return;
  const QORMathPoint2Df &low = box.GetLow(), &high = box.GetHigh();
  float scale = std::min(width / std::max(high.x - low.x, 1e-3f), height / std::max(high.y - low.y, 1e-3f));
  Change(look, {(low.x + high.x) / 2, (low.y + high.y) / 2, scale});
}
