#include "scene/render/QORRender.h"

#include <cmath>
#include <ranges>
#include <tuple>
#include <utility>

#include "scene/QOR3DViewpoint.h"
#include "scene/displays/QORRepPath.h"
#include "scene/images/QORPixelImage.h"
#include "scene/render/giving_way.h"
#include "scene/viewers/QORSupport.h"

namespace qor {
float View::GetPixelSize(const QORMathPointf& at) const {
  return perspective ? std::abs(ToEye(at).z) / scale : 1 / scale;
}

void View::GetRay(float x, float y, QORMathPointf& origin, QORMathVectorf& direction) const {
  QORMathVectorf aside = (x - centerX) / scale * right + (y - centerY) / scale * up;
  origin = perspective ? eye : eye + aside;
  direction = perspective ? sight + aside : sight;
  direction.Normalize();
}
}  // namespace qor

QORRender::QORRender(const QORViewpoint& viewpoint, float width, float height)
    : viewpoint(viewpoint), view(viewpoint.GetView(width, height)), width(width), height(height) {}

const QOR3DViewpoint* QORRender::Get3DViewpoint() const { return dynamic_cast<const QOR3DViewpoint*>(&viewpoint); }

qor::View QORRender::GetViewHere() const {
  if (!placed) return view;
  auto inside = [&](const QORMathVectorf& v) {
    auto along = [&](int i) { return v * matrix.GetAxis(i) / (matrix.GetAxis(i) * matrix.GetAxis(i)); };
    return QORMathVectorf(along(0), along(1), along(2));
  };
  qor::View here = view;
  for (auto* direction : {&here.right, &here.up, &here.sight}) {
    *direction = inside(*direction);
    direction->Normalize();
  }
  here.eye = QORMathOf + inside(view.eye - matrix.GetOrigin());
  return here;
}

float QORRender::GetPixelFromModelRatio(const QORMathPointf& at) const { return view.GetPixelSize(matrix * at); }

float QORRender::GetMMFromModelRatio(const QORMathPointf& at) const {
  return GetPixelFromModelRatio(at) / QORSupport::MillimetresOfPixel;
}

int QORRender::IsDrawable(const QORGraphicAttributeSet& set, const QOR3DBoundingSphere& sphere) const {
  if (!set.IsShown()) return 0;
  if (sphere.IsEmpty() || sphere.IsInfinite()) return 1;
  QORMathPointf center = view.ToEye(matrix * sphere.GetCenter());
  float radius = sphere.GetRadius();
  if (view.perspective && center.z <= radius) return center.z > -radius;
  QORMathPointf middle = view.ToPicture(center);
  float reach = sphere.GetPixelSize() + radius * view.scale / (view.perspective ? center.z - radius : 1);
  return middle.x + reach >= 0 && middle.x - reach <= width && middle.y + reach >= 0 && middle.y - reach <= height;
}

// ---- primitives

bool QORRender::IsWanted(Kind kind) {
  return attribute.IsShown() && (wanted.empty() || wanted.count(subElement)) && Takes(kind);
}

std::span<const QORMathPointf> QORRender::Place(std::span<const QORMathPointf> given) {
  if (!placed) return given;
  points.clear();
  for (auto& point : given) points.push_back(matrix * point);
  return points;
}

void QORRender::DrawPolyline(std::span<const QORMathPointf> given, int closed) {
  if (given.size() < 2) return;
  std::vector<QORMathPointf> ends;
  for (std::size_t i = 1; i < given.size(); ++i) ends.insert(ends.end(), {given[i - 1], given[i]});
  if (closed) ends.insert(ends.end(), {given.back(), given.front()});
  DrawSegments(ends);
}

void QORRender::DrawSegments(std::span<const QORMathPointf> ends) {
  if (IsWanted(Kind::Line)) PutSegments(Place(ends).first(ends.size() / 2 * 2));
}

void QORRender::DrawTriangles(std::span<const QORMathPointf> given, std::span<const QORMathVectorf> directions,
                              std::span<const int> corners) {
  if (given.empty() || !IsWanted(Kind::Face)) return;
  if (!placed) return PutTriangles(given, directions, corners);
  std::vector<QORMathVectorf> turned;
  for (auto& direction : directions) {
    turned.push_back(matrix * direction);
    turned.back().Normalize();
  }
  PutTriangles(Place(given), turned, corners);
}

void QORRender::DrawMarker(const QORMathPointf& at, int symbol) {
  if (IsWanted(Kind::Point)) PutMarker(matrix * at, symbol);
}

void QORRender::DrawText(const QORMathPointf& at, const std::u16string& text, int anchor, int framed) {
  if (!text.empty() && IsWanted(Kind::Text)) PutText(matrix * at, text, anchor, framed);
}

void QORRender::DrawImage(const QORMathPointf& at, const QORPixelImage& image, float right, float up, float w,
                          float h) {
  if (IsWanted(Kind::Text))
    PutImage(matrix * at, image, right, up, w > 0 ? w : float(image.GetWidth()), h > 0 ? h : float(image.GetHeight()));
}

// ---- representations

// What a representation around lays down goes before what this one does.
QORRender::Inherited QORRender::With(const QORRep& rep) const {
  Inherited all = inherited;
  const QORGraphicAttributeSet& own = rep.GetGraphicAttributeSet();
  int added = rep.GetInheritanceMode() & ~all.mode;
  if (added & QORRep::InheritColor && own.GetColor() != QORGraphicAttributeSet::White) {
    all.attribute.SetColor(own.GetColor());
    all.attribute.second = own.second;
    all.mode |= QORRep::InheritColor;
  }
  if (added & QORRep::InheritThickness) all.attribute.SetThickness(own.GetThickness());
  if (added & QORRep::InheritLineType) all.attribute.SetLineType(own.GetLineType());
  all.mode |= added & ~QORRep::InheritColor;
  return all;
}

QORGraphicAttributeSet QORRender::GetEffectiveAttribute() const {
  QORGraphicAttributeSet set = attribute;
  if (inherited.mode & QORRep::InheritColor) {
    set.SetColor(inherited.attribute.GetColor());
    set.second = inherited.attribute.second;
  }
  if (inherited.mode & QORRep::InheritThickness) set.SetThickness(inherited.attribute.GetThickness());
  if (inherited.mode & QORRep::InheritLineType) set.SetLineType(inherited.attribute.GetLineType());
  return set;
}

// What people work in is seen although what holds it is hidden.
static bool IsHidden(const std::vector<QORRep*>& reps) {
  for (const QORRep* rep : reps | std::views::reverse) {
    const QORGraphicAttributeSet& look = rep->GetGraphicAttributeSet();
    if (look.GetType() == qor::SeenThrough) return false;
    if (!look.IsShown()) return true;
  }
  return false;
}

void QORRender::DrawRep(QORRep& rep) {
  const QORGraphicAttributeSet& own = std::as_const(rep).GetGraphicAttributeSet();
  if (rep.IsDestroyed() || !Enters(rep)) return;
  auto before = std::tuple(matrix, placed, inherited, attribute, subElement);
  if (const QOR4x4Matrix* place = rep.GetMatrix()) {
    matrix = matrix * *place;
    placed = true;
  }
  inherited = With(rep);
  attribute = own;
  subElement = 0;
  reps.push_back(&rep);
  if (IsHidden(reps))
    for (QORRep* child : rep.GetChildren()) DrawRep(*child);
  else
    highlighting ? rep.DrawPath(*this) : rep.DrawShading(*this);
  reps.pop_back();
  std::tie(matrix, placed, inherited, attribute, subElement) = before;
}

void QORRender::DrawReps(std::vector<QORRep_var> held) {
  for (QORRep* rep : held) DrawRep(*rep);
}

void QORRender::DrawPath(const QORRepPath& path, int highlighted) {
  QORRep* leaf = path.GetLeafRep();
  if (!leaf) return;
  auto before = std::tuple(matrix, placed, highlighting);
  highlighting = highlighted;
  QORRepPath walk(path);
  walk.InitToTopRep();
  while (QORRep* rep = walk.NextChildRep()) {
    const QOR4x4Matrix* own = rep == leaf ? nullptr : rep->GetMatrix();
    if (!own) continue;
    matrix = matrix * *own;
    placed = true;
  }
  wanted = path.GetSubElements();
  DrawRep(*leaf);
  wanted.clear();
  std::tie(matrix, placed, highlighting) = before;
}
