#include "scene/viewers/QORViewer.h"

#include <algorithm>
#include <functional>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "commands/selection/Collecting.h"
#include "commands/selection/mouse.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORISpecObject.h"
#include "products/QORIProduct.h"
#include "scene/Picked.h"
#include "scene/QOR2DRep.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORNavigation2DViewer.h"
#include "scene/QORNavigation3DViewer.h"
#include "scene/displays/QORVisManager.h"
#include "scene/manipulators/plane_selection.h"
#include "scene/render/BoxRender.h"
#include "scene/render/PixelRender.h"
#include "scene/render/RayRender.h"
#include "scene/render/TrapRender.h"
#include "scene/viewers/Mouse.h"

QOR_REGISTER(QORViewer, Implementation, "Visualization")
QOR_REGISTER(QORNavigation3DViewer, Implementation, "Visualization")
QOR_REGISTER(QORNavigation2DViewer, Implementation, "Visualization")

// What was drawn last. A picture is made when somebody looks: without a screen most changes are never drawn.
struct QORViewer::Pictures {
  QOR3DViewpoint space;
  QOR2DViewpoint plane;
  long changes = 1;  // since the beginning

  std::unique_ptr<QORPixelImage> image;
  long imageOf = 0;

  struct Items {
    QORViewpoint* viewpoint;
    std::unique_ptr<qor::ItemRender> seen, belowTexts;  // the latter once somebody wants it
    // The same for what one item hides: as long as the mouse goes along that, nothing is drawn anew.
    std::pair<const qor::ItemRender::Item*, std::unique_ptr<qor::ItemRender>> below;
  };

  std::vector<Items> items;  // the foremost first
  long itemsOf = 0;
  bool itemsForDrop = false;  // without what nothing can be dropped on
  qor::ItemRender::Way toWork;
  QORRepPath_var furtive;
};

// All viewers draw on the same one, as each drawing clears it and nobody reads it later.
static qor::Raster& GetRaster(int width, int height) {
  static std::unique_ptr<qor::Raster> raster;
  if (!raster || raster->width != width || raster->height != height)
    raster = std::make_unique<qor::Raster>(width, height);
  return *raster;
}

static std::vector<QORViewer*>& All() {
  static std::vector<QORViewer*> all;
  return all;
}

QORViewer::QORViewer(QORDialog* parent, const QORString& name, unsigned long style, int width, int height)
    : QORDlgControl(parent, name, style),
      width(float(width)),
      height(float(height)),
      pictures(std::make_unique<Pictures>()),
      mouse(std::make_unique<Mouse>()),
      main(&pictures->space) {
  All().push_back(this);
  AddViewpoint(&pictures->space, Background);
  AddViewpoint(&pictures->plane, Background);
}

void QORViewer::OfferHandles(QORCSO* selection) { handles = std::make_unique<PlaneSelection>(this, selection); }

QORViewer::~QORViewer() {
  std::erase(All(), this);
  for (auto& placed : viewpoints)
    for (QORViewpoint* one : std::vector(placed)) RemoveViewpoint(one);
}

QORNavigation2DViewer::QORNavigation2DViewer(QORDialog* parent, const QORString& name, unsigned long style, int width,
                                             int height, int)
    : QORViewer(parent, name, style, width, height) {
  SetMainViewpoint(GetMain2DViewpoint());
}

void QORNavigation2DViewer::SetGraphicSize(float width, float height) {
  float formerWidth, formerHeight;
  GetGraphicSize(&formerWidth, &formerHeight);
  QOR2DViewpoint& plane = *GetMain2DViewpoint();
  QORMathPoint2Df center = plane.GetCenter();
  float half = 0.5f / plane.GetScale();
  plane.SetCenter({center.x + half * (width - formerWidth), center.y - half * (height - formerHeight)});
  QORViewer::SetGraphicSize(width, height);
}

QORMathPoint2Df QORNavigation2DViewer::GetModelCoordinates(const QORMathPoint2Df& pixel) const {
  float width, height;
  GetGraphicSize(&width, &height);
  QORMathPointf origin;
  QORMathVectorf sight;
  GetMain2DViewpoint()->GetView(width, height).GetRay(pixel.x, pixel.y, origin, sight);
  return {origin.x, origin.y};
}

QORViewer* QORViewer::GetCurrentViewer() {
  auto* layout = QORFrmLayout::GetCurrentLayout();
  QORFrmWindow* window = layout ? layout->GetCurrentWindow() : nullptr;
  return window ? window->GetViewer() : nullptr;
}

void QORViewer::GetGraphicSize(float* w, float* h) const {
  *w = width;
  *h = height;
}

void QORViewer::SetGraphicSize(float w, float h) {
  if (w == width && h == height) return;
  width = w;
  height = h;
  Touch();
  // A window finds its size only after its viewer was made: when people first see the picture, it is to be full.
  const bool isFramed = pictures->space.IsUnmoved() && framing != AwaitsFirst;
  if (!pictures->image && isFramed && w > 0 && h > 0) pictures->space.Reframe(w, h);
}

void QORViewer::SetBackground(int red, int green, int blue) {
  const int given[] = {red, green, blue};
  std::copy_n(given, 3, background);
  Touch();
}

// ---- viewpoints

QOR3DViewpoint* QORViewer::GetMain3DViewpoint() const { return &pictures->space; }

QOR2DViewpoint* QORViewer::GetMain2DViewpoint() const { return &pictures->plane; }

void QORViewer::SetMain3DViewpoint(const QOR3DViewpoint& look) { pictures->space = look; }

void QORViewer::AddViewpoint(QORViewpoint* one, int placement) {
  if (!one || one->GetViewer() == this) return;
  if (one->GetViewer()) one->GetViewer()->RemoveViewpoint(one);
  viewpoints[placement == Foreground].push_back(one);
  one->SetViewer(this);
  Touch();
}

void QORViewer::RemoveViewpoint(QORViewpoint* one) {
  if (!one || one->GetViewer() != this) return;
  for (auto& placed : viewpoints) std::erase(placed, one);
  one->SetViewer(nullptr);
  if (main == one) main = nullptr;
  Touch();
}

QORViewpoint* QORViewer::FindViewpointOf(const QORRep& rep) const {
  for (QORViewpoint* layer : GetLayers())
    if (rep.LiesIn(layer->GetRoot())) return layer;
  return nullptr;
}

int QORViewer::AddRep(QORRep* rep) {
  if (dynamic_cast<QOR2DRep*>(rep)) return pictures->plane.AddRep(rep);
  return pictures->space.AddRep(rep);
}

int QORViewer::RemoveRep(QORRep* rep) { return pictures->plane.RemoveRep(rep) + pictures->space.RemoveRep(rep); }

QOR2DIndicator* QORViewer::SetIndicator(QOR2DIndicator* indicator, int placement) {
  return std::exchange(indicators[placement == Foreground], indicator);
}

static bool IsEmpty(QOR3DViewpoint& space) { return space.GetRoot().GetBox().IsEmpty(); }

void QORViewer::FramePlane() {
  if (pictures->plane.GetZoomType() == QOR2DViewpoint::Free) pictures->plane.Reframe(width, height);
}

void QORViewer::Reframe() {
  QORVisManager::GetVisManager()->Commit();
  pictures->space.Reframe(width, height);
  FramePlane();
  framing = IsEmpty(pictures->space) ? AwaitsFirst : Stays;
}

void QORViewer::FollowContent() {
  pictures->space.SetUnmoved();
  framing = AwaitsFirst;
}

void QORViewer::KeepView() { framing = Stays; }

void QORViewer::KeepContentInSight() {
  QOR3DViewpoint& space = pictures->space;
  if (framing == Stays || !(width > 0 && height > 0)) return;
  if (IsEmpty(space)) return space.SetUnmoved();  // nobody chooses how to look at nothing
  if (!space.IsUnmoved()) return KeepView();
  const QOR3DViewpoint::Content content = space.MeasureContent();
  const bool comesFirst = framing == AwaitsFirst;
  framing = content.isBare ? AwaitsFirst : Follows;
  const float reach = space.GetReach(content, width, height);
  constexpr float small = 0.5f;
  if (reach <= 1 && (content.isBare || (!comesFirst && reach >= small))) return;
  space.Reframe(content.room, width, height);
  space.SetUnmoved();
  FramePlane();
}

// Of a solid around a place, the next walls on both sides show their backs there.
static bool IsInSolid(QOR3DViewpoint& space, const QORMathPointf& place) {
  const QORMathBox& room = space.GetRoot().GetBox();
  if (room.IsEmpty() || !room.IsContaining(QORMathPoint(place.x, place.y, place.z), 0)) return false;
  auto isBehindWall = [&](const QORMathVectorf& along) {
    qor::RayRender ray(space, place, along);
    ray.facesOnly = true;
    ray.DrawRep(space.GetRoot());
    return ray.met && ray.fromBehind;
  };
  return isBehindWall(space.GetSightDirection()) && isBehindWall(-space.GetSightDirection());
}

// People keep the view that they chose. But an eye around which a solid grew would see nothing but its walls: it goes
// back until it has that before it.
void QORViewer::LeaveSolid() {
  QOR3DViewpoint& space = pictures->space;
  if (space.GetProjectionType() == QOR3DViewpoint::Parallel) return;
  const QORMathPointf eye = space.GetOrigin();
  const bool wasFree = freeEye && freeEye->DistanceTo(eye) == 0;
  freeEye = eye;
  if (!IsInSolid(space, eye)) return;
  freeEye.reset();
  if (!wasFree) return;  // people went there
  const QORMathVectorf sight = space.GetSightDirection();
  float back = std::max((space.GetTarget() - eye) * sight, 1.f);
  while (IsInSolid(space, eye - back * sight)) back *= 2;
  space.SetOrigin(eye - 2 * back * sight);
}

// A point alone is shown with some of what lies around it.
static QORMathBox WithSurroundings(QORMathBox box, const QORMathBox& all) {
  auto sizeOf = [](const QORMathBox& one) { return (one.GetEndPoint() - one.GetStartPoint()).Norm(); };
  if (sizeOf(box) < 0.01) box.Inflate(std::max(sizeOf(all) / 20, 1.0));
  return box;
}

void QORViewer::ReframeOnOverlays() {
  qor::BoxRender room(pictures->space);
  QORVisManager::GetVisManager()->ForEachOverlay(&pictures->space, [&](QORRepPath& path, int look) {
    if (look != QORVisManager::Preselected) room.DrawPath(path);
  });
  if (room.box.IsEmpty()) return Reframe();
  Reframe(WithSurroundings(room.box, pictures->space.GetRoot().GetBox()));
}

void QORViewer::Reframe(const QORMathBox& box) {
  pictures->space.Reframe(box, width, height);
  KeepView();
}

// ---- drawing

void QORViewer::Touch() {
  TouchOverlays();
  ++pictures->changes;
}

void QORViewer::TouchOverlays() {
  outdated = true;
  pictures->imageOf = 0;
}

void QORViewer::Draw(int force) {
  QORVisManager::GetVisManager()->Commit();
  if (!force && !outdated) return;
  // Whoever drags or picks something finds it where it was.
  if (!qor::IsMouseHeld() && !qor::CurrentCommands().IsStateCommandAtWork()) {
    KeepContentInSight();
    LeaveSolid();
  }
  outdated = false;
  QORDlgControl::Touch();  // a window repaints it
  GetDefaultCallbackManager(this)->DispatchCallbacks(VIEWER_UPDATE, nullptr, qor::Unknown(this));
}

void QORViewer::DrawAll() {
  QORVisManager::GetVisManager()->Commit();  // once for all: it looks at all that any viewer shows
  for (QORViewer* viewer : std::vector(All()))
    if (std::count(All().begin(), All().end(), viewer) && viewer->outdated) viewer->Draw(0);
}

void QORViewer::DrawFurtive(QORRepPath* path) {
  pictures->furtive = path;
  TouchOverlays();
}

std::vector<QORViewpoint*> QORViewer::GetLayers() const {
  std::vector<QORViewpoint*> all;
  for (auto& placed : viewpoints) all.insert(all.end(), placed.begin(), placed.end());
  return all;
}

// Each layer covers those behind it. What lies over the scene is seen through it: its lines clearly, its faces faintly.
// What is highlighted as a whole need not be drawn in the scene too.
void QORViewer::DrawInto(QORPixelImage& image) {
  QORVisManager::GetVisManager()->Commit();
  int bytes = image.GetBytesPerPixel();
  const unsigned char pixel[] = {background[0], background[1], background[2], 255};
  for (int x = 0; x < image.GetWidth(); ++x) std::copy_n(pixel, bytes, image.GetPixel(x, 0));
  for (int y = 1; y < image.GetHeight(); ++y)
    std::copy_n(image.GetPixel(0, 0), image.GetWidth() * bytes, image.GetPixel(0, y));

  qor::Raster& raster = GetRaster(image.GetWidth(), image.GetHeight());
  for (QORViewpoint* viewpoint : GetLayers()) {
    auto forEachOverlay = [&](auto&& work) { QORVisManager::GetVisManager()->ForEachOverlay(viewpoint, work); };
    raster.Clear();
    qor::PictureRender scene(*viewpoint, raster, image, colors), over(*viewpoint, raster, image, colors);
    forEachOverlay([&](QORRepPath& path, int look) {
      if (look != QORVisManager::Plain && path.GetSubElements().empty()) scene.LeaveOut(path);
    });
    scene.Draw([&] { scene.DrawRep(viewpoint->GetRoot()); });
    raster.SeeThrough();
    over.Draw([&] {
      forEachOverlay([&](QORRepPath& path, int look) { over.DrawPath(path, look); });
      if (QORRepPath* path = pictures->furtive; path && path->GetViewpoint() == viewpoint) over.DrawPath(*path, 0);
    });
    for (QORRep* rep : viewpoint->GetRoot().GetChildren()) {
      if (!rep->IsBeforeAll()) continue;
      raster.Clear();
      qor::PictureRender front(*viewpoint, raster, image, colors);
      front.Draw([&] { front.DrawRep(*rep); });
    }
  }
}

const QORPixelImage& QORViewer::GetImage() {
  QORVisManager::GetVisManager()->Commit();
  auto& image = pictures->image;
  if (!image || image->GetWidth() != int(width) || image->GetHeight() != int(height)) {
    image = std::make_unique<QORPixelImage>(int(width), int(height));
    pictures->imageOf = 0;
  }
  if (pictures->imageOf != pictures->changes) DrawInto(*image);
  pictures->imageOf = pictures->changes;
  return *image;
}

// ---- picking

static QORViewer::WorkFinder findWork = nullptr;

void QORViewer::SetWorkFinder(WorkFinder finder) { findWork = finder; }

static QORPathElement FindWork() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORPathElement active = editor ? editor->GetActivePath() : QORPathElement();
  return findWork ? findWork(active) : active;
}

static qor::ItemRender::Way FindWayToWork() {
  QORPathElement work = FindWork();
  qor::ItemRender::Way way;
  work.InitToTopElement();
  while (const QORBaseUnknown* object = work.NextChildElement()) way.push_back(object);
  return way;
}

static std::unique_ptr<qor::ItemRender> DrawItemsOf(QORViewpoint& viewpoint, float width, float height,
                                                    qor::ItemRender::Texts texts,
                                                    const qor::ItemRender::Item& leftOut = {}) {
  qor::Raster& raster = GetRaster(int(width), int(height));
  raster.Clear();
  auto render = std::make_unique<qor::ItemRender>(viewpoint, raster, texts, FindWayToWork());
  render->LeaveOut(leftOut);
  render->DrawAll(viewpoint.GetRoot());
  return render;
}

void QORViewer::DrawItems() {
  QORVisManager::GetVisManager()->Commit();
  qor::ItemRender::Way toWork = FindWayToWork();
  if (pictures->itemsOf == pictures->changes && pictures->itemsForDrop == qor::IsDragging() &&
      pictures->toWork == toWork)
    return;
  for (QORViewer* viewer : All()) {  // people pick in one at a time, and it takes megabytes
    viewer->pictures->items.clear();
    viewer->pictures->itemsOf = 0;
  }
  std::vector<QORViewpoint*> layers = GetLayers();
  for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer)
    pictures->items.push_back({*layer, DrawItemsOf(**layer, width, height, qor::ItemRender::WithTexts), nullptr, {}});
  pictures->itemsOf = pictures->changes;
  pictures->itemsForDrop = qor::IsDragging();
  pictures->toWork = toWork;
}

qor::Picked QORViewer::Pick(float x, float y) {
  return Pick(x, y, [](const qor::Picked&) { return true; });
}

// Whoever drags something points at the faces that he sees, also through a plane. That takes it where nothing else is.
// Where planes cross, nobody can tell which of them he would get: then what lies there comes first, too.
static std::vector<qor::ItemRender::Seen> FindMeant(const qor::ItemRender& render, int column, int row) {
  using Seen = qor::ItemRender::Seen;
  std::vector<Seen> seen = render.Find(column, row);
  auto isBorder = [](const Seen& one) { return one.item->isBorder; };
  auto isInSight = [&](const Seen& one) {
    return isBorder(one) && one.item->rank != qor::ItemRender::Item::IsPlaneOnEdge;
  };
  if (qor::IsDragging() && !std::ranges::all_of(seen, isBorder)) std::erase_if(seen, isBorder);
  if (std::ranges::count_if(seen, isInSight) > 1) std::ranges::stable_partition(seen, std::not_fn(isBorder));
  return seen;
}

// Lines and points take more room than they fill, and texts cover what they tell of. So what lies beside or below can
// be meant, too, where they do not suit. What can only be dragged, such as a dimension, leaves clicks to others.
qor::Picked QORViewer::Pick(float x, float y, const std::function<bool(const qor::Picked&)>& suits) {
  DrawItems();
  int column = int(std::floor(x)), row = int(std::floor(y));
  for (auto& [viewpoint, render, belowTexts, below] : pictures->items) {
    auto seen = FindMeant(*render, column, row);
    if (seen.empty()) continue;
    auto isGrabbed = [](const qor::Picked& picked) {
      QORManipulator* own = QORManipulator::Find(picked);
      return picked.father || (own && !own->TakesOnlyDrags());
    };
    qor::Picked likeliest = qor::Meet(*this, x, y, viewpoint, seen[0].item);
    if (isGrabbed(likeliest) || suits(likeliest)) return likeliest;
    if (std::ranges::any_of(seen, [](const auto& one) { return one.item->kind == QORRender::Kind::Text; })) {
      if (!belowTexts) belowTexts = DrawItemsOf(*viewpoint, width, height, qor::ItemRender::WithoutTexts);
      std::ranges::copy(FindMeant(*belowTexts, column, row), std::back_inserter(seen));
    }
    for (const auto& one : seen) {
      if (one.item == seen[0].item) continue;
      qor::Picked other = qor::Meet(*this, float(one.x) + 0.5f, float(one.y) + 0.5f, viewpoint, one.item);
      if (!other.path || isGrabbed(other) || !suits(other)) continue;
      other.x = x;
      other.y = y;
      return other;
    }
    return likeliest;
  }
  return qor::Meet(*this, x, y, main, nullptr);
}

// The line or point below the one that was picked there; nothing is seen through a face.
qor::Picked QORViewer::PickBelow(const qor::Picked& above) {
  auto find = [&](const qor::ItemRender& render) {
    auto seen = render.Find(int(std::floor(above.x)), int(std::floor(above.y)));
    return seen.empty() || seen[0].item->kind == QORRender::Kind::Face ? nullptr : seen[0].item;
  };
  auto drawn = std::ranges::find(pictures->items, above.viewpoint, &Pictures::Items::viewpoint);
  const auto* item = drawn == pictures->items.end() ? nullptr : find(*drawn->seen);
  if (!item) return {};
  auto& [hiding, render] = drawn->below;
  if (hiding != item) render = DrawItemsOf(*above.viewpoint, width, height, qor::ItemRender::WithTexts, *item);
  hiding = item;
  return qor::Meet(*this, above.x, above.y, above.viewpoint, find(*render));
}

// Of a part that stands in an assembly several times, people work in one.
static bool LiesIn(QORPathElement path, QORPathElement active) {
  QORBaseUnknown* workedIn = active.GetLeafElement();
  active.InitToTopElement();
  while (QORBaseUnknown* object = active.NextChildElement())
    if ((object == workedIn || QORIProduct_var(QORBaseUnknown_var(object))) && !path.FindElement(object)) return false;
  return true;
}

// Whoever works in a part works in one of its bodies, perhaps in a set there.
static bool LiesInBodyAtWork(QORPathElement path, const QORPathElement& active) {
  QORPathElement work = FindWork();
  QORBaseUnknown* body = work.FindElement(active.GetLeafElement()) ? work.GetFollowingElement() : nullptr;
  return !body || path.FindElement(body);
}

// Whoever works in an object traps what lies in it: a shape, not its faces, and as a whole what he could work in, such
// as a component or sketch. A panel that gathers edges or the like gets those alone, of the body that its shape will
// come into. Null for all that lies elsewhere.
static QORPathElement_var ObjectOf(const qor::TrapRender::Item& item, QORViewpoint* viewpoint,
                                   const qor::Collecting* gathering) {
  QORRepPath reps(viewpoint);
  for (QORRep* rep : item.reps) reps.AddRep(rep);
  reps.SetSubElement(item.subElement);
  QORPathElement_var path = qor::Take(QORVisManager::GetVisManager()->Decode(reps));
  if (!path) return nullptr;
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORPathElement active = editor ? editor->GetUIActiveObject() : QORPathElement(), object;
  bool isWithin = !path->FindElement(active.GetTopElement());  // such as the pages of a library
  if (!isWithin && !LiesIn(*path.operator->(), active)) return nullptr;
  if (gathering) return gathering->Suits(path) && LiesInBodyAtWork(*path.operator->(), active) ? path : nullptr;
  path->InitToTopElement();
  while (QORBaseUnknown* step = path->NextChildElement()) {
    object.AddChildElement(step);
    if (isWithin && QORIUIActivate_var(QORBaseUnknown_var(step))) break;
    isWithin |= step->IsEqual(active.GetLeafElement());
  }
  return qor::Take(object.GetSubPath(QORISpecObject::ClassName()));
}

namespace {
struct Trapped {
  QORPathElement_var object;
  bool hasFaces, isInside;
};
}  // namespace

// Where an object has faces, they alone tell whether it is inside: arrows and planes of a component keep their size
// beside its body, and may reach far out of it.
std::vector<QORPathElement_var> QORViewer::PickWithin(const std::array<float, 4>& trap) {
  QORVisManager::GetVisManager()->Commit();
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  const qor::Collecting* gathering = editor ? qor::Collecting::In(*editor->GetCSO()) : nullptr;
  std::vector<Trapped> all;
  for (QORViewpoint* layer : GetLayers()) {
    qor::TrapRender render(*layer, width, height, trap);
    render.DrawRep(layer->GetRoot());
    for (const qor::TrapRender::Item& item : gathering ? render.TakeItems() : render.TakeSolids()) {
      QORPathElement_var object = ObjectOf(item, layer, gathering);
      if (!object) continue;
      bool isFace = item.kind == QORRender::Kind::Face;
      auto known = std::ranges::find(all, object, &Trapped::object);
      if (known == all.end())
        all.push_back({object, isFace, item.isInside});
      else if (isFace == known->hasFaces)
        known->isInside &= item.isInside;
      else if (isFace)
        *known = {object, true, item.isInside};
    }
  }
  std::vector<QORPathElement_var> inside;
  for (const Trapped& one : all)
    if (one.isInside) inside.push_back(one.object);
  return inside;
}
