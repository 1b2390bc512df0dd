#include "scene/render/PixelRender.h"

#include <algorithm>
#include <ranges>

#include "NumKit/QORMathDirectionf.h"
#include "commands/selection/mouse.h"
#include "scene/displays/QORRepPath.h"
#include "scene/displays/QORVisManager.h"
#include "scene/manipulators/QORManipulator.h"
#include "scene/render/font.h"
#include "scene/render/giving_way.h"

namespace qor {
void PixelRender::Draw(const std::function<void()>& work) {
  for (Pass each : {Faces, Lines, TransparentFaces}) {
    pass = each;
    if (pass != TransparentFaces || leftTransparent) work();
  }
  if (leftTransparent) FinishTransparent();
  if (!leftHidden) return;
  pass = ThroughFaces;
  raster.BeginLayer();
  work();
  raster.EndLayer();
}

bool PixelRender::Takes(Kind kind) {
  auto& reps = GetReps();
  bool isSeenThrough = std::ranges::any_of(
      reps, [](const QORRep* rep) { return rep->GetGraphicAttributeSet().GetType() == SeenThrough; });
  leftHidden |= isSeenThrough;
  if (isSeenThrough || pass == ThroughFaces) return isSeenThrough && pass == ThroughFaces;
  return (kind == Kind::Face) == (pass != Lines);
}

// How much the depth changes over a slope of 45 degrees from one pixel to the next.
float PixelRender::GetDepthOfPixel(float depth) const {
  return (GetView().perspective ? std::abs(depth) : 1) / GetView().scale;
}

// Numbers are rounded: what lies in one place may differ a little in depth.
Raster::Leeway PixelRender::GetLeeway(float depth) const {
  return {GetDepthOfPixel(depth) / 2, GetCurrentAttribute().GetType() == GivingWay};
}

// ---- lines

// What lies nearer to the eye than this, in perspective, is cut off.
static constexpr float Nearest = 0.1f;

static QORMathPointf CutAtNearest(const QORMathPointf& a, const QORMathPointf& b) {
  return a + (Nearest - a.z) / (b.z - a.z) * (b - a);
}

// By type: which of 16 pixels in a row are drawn. Solid, dotted, dashed, dash and dot; others as dashed.
static unsigned PatternOf(int lineType) {
  static constexpr unsigned patterns[] = {0xFFFF, 0xFFFF, 0x9249, 0x3F3F, 0x3FC6};
  return patterns[lineType >= 0 && lineType < 5 ? lineType : 3];
}

void PixelRender::PutSegments(std::span<const QORMathPointf> ends) {
  unsigned pattern = PatternOf(lineType), step = 0;
  for (std::size_t i = 0; i + 1 < ends.size(); i += 2) {
    QORMathPointf a = GetView().ToEye(ends[i]), b = GetView().ToEye(ends[i + 1]);
    if (GetView().perspective) {
      if (a.z < Nearest && b.z < Nearest) continue;
      if (a.z < Nearest) a = CutAtNearest(a, b);
      if (b.z < Nearest) b = CutAtNearest(b, a);
    }
    QORMathPointf from = GetView().ToPicture(a), to = GetView().ToPicture(b);
    raster.Line(
        from, to, thickness, GetLeeway(from.z), [&] { return pattern >> step++ % 16 & 1; },
        [&](std::size_t place) { return Put(place, 1); });
  }
}

// ---- faces

// Light comes from above the left shoulder of the viewer; faces are lit on both sides.
static float ShadeOf(const View& view, QORMathVectorf normal) {
  static const QORMathVectorf light = QORMathDirectionf(-0.35f, 0.45f, -0.82f);
  QORMathVectorf seen(normal * view.right, normal * view.up, normal * view.sight);
  if (seen.z > 0) seen = -seen;
  return 0.3f + 0.7f * std::max(0.f, seen * light);
}

void PixelRender::PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf> normals,
                               std::span<const int> corners) {
  const View& view = GetView();
  std::vector<QORMathPointf> placed;
  std::vector<float> shades;
  for (auto& point : points) placed.push_back(view.ToEye(point));
  for (auto& normal : normals) shades.push_back(ShadeOf(view, normal));
  shades.resize(points.size(), shades.empty() ? 1 : shades[0]);

  auto draw = [&](const QORMathPointf(&p)[3], const float(&values)[3]) {
    QORMathPointf pixels[] = {view.ToPicture(p[0]), view.ToPicture(p[1]), view.ToPicture(p[2])};
    // Of faces in one place the highest level is seen, however their depths are rounded.
    if (raster.level)
      for (QORMathPointf& pixel : pixels) pixel.z -= float(raster.level) * GetDepthOfPixel(pixel.z) / 50;
    raster.Triangle(
        pixels, values, [&](float depth) { return 4 * GetDepthOfPixel(depth); },
        [&](std::size_t place, float shade, float depth) {
          if (pass != TransparentFaces) return Put(place, shade);
          PutTransparent(place, shade, depth);
          return false;
        },
        [&](std::size_t place, float shade) { PutHidden(place, shade); });
  };
  for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
    QORMathPointf kept[4];
    float values[4];
    int count = 0;
    for (int side = 0; side < 3; ++side) {
      int a = corners[i + std::size_t(side)], b = corners[i + std::size_t(side + 1) % 3];
      const QORMathPointf &from = placed[std::size_t(a)], &to = placed[std::size_t(b)];
      bool before = view.perspective && from.z < Nearest, after = view.perspective && to.z < Nearest;
      if (!before) {
        kept[count] = from;
        values[count++] = shades[std::size_t(a)];
      }
      if (before != after) {
        kept[count] = CutAtNearest(from, to);
        values[count++] = shades[std::size_t(a)];
      }
    }
    if (count >= 3) draw({kept[0], kept[1], kept[2]}, {values[0], values[1], values[2]});
    if (count == 4) draw({kept[0], kept[2], kept[3]}, {values[0], values[2], values[3]});
  }
}

// ---- what keeps its size

bool PixelRender::Find(const QORMathPointf& at, float right, float up, Spot& spot) const {
  QORMathPointf placed = GetView().ToEye(at);
  if (GetView().perspective && placed.z < Nearest) return false;
  QORMathPointf pixel = GetView().ToPicture(placed);
  float x = pixel.x + right, y = pixel.y + up;
  if (!HasPlace(pixel) || std::abs(x) > 1e6f || std::abs(y) > 1e6f) return false;
  spot = {int(std::floor(x)), int(std::floor(y)), pixel.z - 6 * GetDepthOfPixel(pixel.z)};
  return true;
}

static const char* PictureOf(int symbol) {
  static constexpr const char* pictures[] = {
      "....#...."
      "....#...."
      "....#...."
      "....#...."
      "#########"
      "....#...."
      "....#...."
      "....#...."
      "....#....",
      "#.......#"
      ".#.....#."
      "..#...#.."
      "...#.#..."
      "....#...."
      "...#.#..."
      "..#...#.."
      ".#.....#."
      "#.......#",
      "..#####.."
      ".#.....#."
      "#..###..#"
      "#.#...#.#"
      "#.#...#.#"
      "#.#...#.#"
      "#..###..#"
      ".#.....#."
      "..#####..",
      "..#####.."
      ".#.....#."
      "#.......#"
      "#.......#"
      "#.......#"
      "#.......#"
      "#.......#"
      ".#.....#."
      "..#####..",
      "........."
      "...###..."
      "..#####.."
      ".#######."
      ".#######."
      ".#######."
      "..#####.."
      "...###..."
      ".........",
      "........."
      ".#######."
      ".#######."
      ".#######."
      ".#######."
      ".#######."
      ".#######."
      ".#######."
      ".........",
      "....#...."
      ".#..#..#."
      "..#.#.#.."
      "...###..."
      "#########"
      "...###..."
      "..#.#.#.."
      ".#..#..#."
      "....#....",
  };
  return symbol >= 1 && symbol <= 7 ? pictures[symbol - 1] : nullptr;
}

QORRender::Sight PixelRender::FindSight(const QORMathPointf& at) const {
  Spot spot;
  Sight sight = Sight::Outside;
  if (!Find(at, 0, 0, spot)) return sight;
  for (int y = spot.y - Reach; y <= spot.y + Reach; ++y)
    for (int x = spot.x - Reach; x <= spot.x + Reach; ++x) {
      if (!raster.Has(x, y)) continue;
      if (raster.IsFree(x, y, spot.depth)) return Sight::Seen;
      sight = Sight::Hidden;
    }
  return sight;
}

void PixelRender::PutMarker(const QORMathPointf& at, int symbol) {
  Spot spot;
  if (!Find(at, 0, 0, spot)) return;
  const char* picture = PictureOf(symbol);
  int reach = picture ? GetReachOfMarker() : IsHighlighting() ? 2 : 0;
  for (int y = -reach; y <= reach; ++y)
    for (int x = -reach; x <= reach; ++x)
      if (!picture || picture[(Reach - y) * 9 + Reach + x] == '#')
        raster.Dot(spot.x + x, spot.y + y, spot.depth, GetLeeway(spot.depth),
                   [&](std::size_t place) { return Put(place, 1); });
}

void PixelRender::PutText(const QORMathPointf& at, const std::u16string& text, int anchor, int framed) {
  Spot spot;
  int width = LetterWidth * int(text.size());
  if (!Find(at, -float(width * (anchor % 3)) / 2, -float(LetterHeight * (anchor / 3)) / 2, spot)) return;
  auto dot = [&](int x, int y, int cover) {
    raster.Dot(spot.x + x, spot.y + y, spot.depth, GetLeeway(spot.depth), [&](std::size_t place) {
      Put(place, 1, cover);
      return true;  // also at the smooth edge of a letter, which a line behind it would else cross out
    });
  };
  int border = framed ? 2 : 0;
  for (int y = -LetterDepth - border; y < LetterHeight + border; ++y)
    for (int x = -border; x < width + border; ++x) {
      bool onFrame = framed && (x == -border || x == width + border - 1 || y == -LetterDepth - border ||
                                y == LetterHeight + border - 1);
      if (fillsTexts || onFrame) dot(x, y, 255);
    }
  if (fillsTexts) return;
  for (int start = 0; char16_t character : text) {
    const Letter& letter = FindLetter(character);
    for (int i = 0; i < int(letter.covered.size()); ++i)
      if (int cover = letter.covered[std::size_t(i)])
        dot(start + letter.left + i % letter.width, letter.top - 1 - i / letter.width, cover);
    start += LetterWidth;
  }
}

void PixelRender::PutImage(const QORMathPointf& at, const QORPixelImage& shown, float right, float up, float width,
                           float height) {
  Spot spot;
  if (!Find(at, right - width / 2, up - height / 2, spot)) return;
  for (int y = 0; y < int(height + 0.5f); ++y)
    for (int x = 0; x < int(width + 0.5f); ++x) {
      int column = std::min(int((float(x) + 0.5f) * shown.GetWidth() / width), shown.GetWidth() - 1);
      int row = std::min(int((float(y) + 0.5f) * shown.GetHeight() / height), shown.GetHeight() - 1);
      const unsigned char* from = shown.GetPixel(column, row);
      if (int cover = shown.GetFormat() == QORPixelImage::RGBA ? from[3] : 255)
        raster.Dot(spot.x + x, spot.y + y, spot.depth, GetLeeway(spot.depth),
                   [&](std::size_t place) { return Put(place, 1, cover, from); });
    }
}

// ---- pictures for people

bool PictureRender::Takes(Kind kind) {
  if (!PixelRender::Takes(kind)) return false;
  QORGraphicAttributeSet set = GetEffectiveAttribute();
  opacity = kind != Kind::Face || IsHighlighting() ? 255 : set.GetOpacity();
  leftTransparent |= opacity < 255;
  if ((opacity < 255) != (pass == TransparentFaces)) return false;
  int red, green, blue, alpha;
  if (IsHighlighting())
    colors.GetColor(IsHighlighting() == QORVisManager::Preselected ? QORColormap::Preselection : QORColormap::Highlight,
                    red, green, blue);
  else if (set.GetColor() == QORGraphicAttributeSet::Explicit)
    set.GetColorRGBA(red, green, blue, alpha);
  else
    colors.GetColor(int(set.GetColor()), red, green, blue);
  color[0] = static_cast<unsigned char>(red);
  color[1] = static_cast<unsigned char>(green);
  color[2] = static_cast<unsigned char>(blue);
  thickness = std::max({set.GetThickness(), 1, IsHighlighting() ? 3 : 1});
  lineType = set.GetLineType();
  return true;
}

void PictureRender::LeaveOut(const QORRepPath& path) {
  QORRepPath walk(path);
  std::vector<const QORRep*> reps;
  for (walk.InitToTopRep(); const QORRep* rep = walk.NextChildRep();) reps.push_back(rep);
  if (!reps.empty()) leftOut.insert(std::move(reps));
}

bool PictureRender::Enters(const QORRep& rep) {
  if (leftOut.empty()) return true;
  std::vector<const QORRep*> reps(GetReps().begin(), GetReps().end());
  reps.push_back(&rep);
  return !leftOut.count(reps);
}

void PictureRender::Blend(unsigned char* to, const float (&wanted)[3], int cover) {
  for (int i = 0; i < 3; ++i)
    to[i] = static_cast<unsigned char>((wanted[i] * float(cover) + float(to[i]) * float(255 - cover)) / 255 + 0.5f);
}

void PictureRender::PutHidden(std::size_t place, float shade) {
  constexpr int Faintly = 60;
  Blend(image.GetPixels() + place * image.GetBytesPerPixel(), {shade * color[0], shade * color[1], shade * color[2]},
        Faintly);
}

bool PictureRender::Put(std::size_t place, float shade, int cover, const unsigned char* own) {
  unsigned char* to = image.GetPixels() + place * image.GetBytesPerPixel();
  const unsigned char* from = own ? own : color;
  if (cover < 255) {
    Blend(to, {shade * from[0], shade * from[1], shade * from[2]}, cover);
    return false;
  }
  for (int i = 0; i < 3; ++i) to[i] = static_cast<unsigned char>(shade * from[i] + 0.5f);
  return true;
}

void PictureRender::PutTransparent(std::size_t place, float shade, float depth) {
  last.resize(std::size_t(image.GetWidth()) * std::size_t(image.GetHeight()));
  Layer layer{depth, {}, static_cast<unsigned char>(opacity), last[place]};
  for (int i = 0; i < 3; ++i) layer.color[i] = static_cast<unsigned char>(shade * color[i] + 0.5f);
  last[place] = &layers.emplace_back(layer);
}

// The farthest first. Of faces in one place the later covers the other: where bodies touch, rounded depths would
// speckle them.
void PictureRender::FinishTransparent() {
  std::vector<const Layer*> here;
  for (std::size_t place = 0; place < last.size(); ++place) {
    if (!last[place]) continue;
    here.clear();
    for (const Layer* layer = last[place]; layer; layer = layer->before) {
      const float behind = layer->depth + GetDepthOfPixel(layer->depth) / 50;
      here.insert(std::ranges::find_if(here, [&](auto* one) { return one->depth > behind; }), layer);
    }
    unsigned char* to = image.GetPixels() + place * image.GetBytesPerPixel();
    for (int i = 0; i < 3; ++i) {
      float seen = to[i];
      for (const Layer* layer : here | std::views::reverse)
        seen += (float(layer->color[i]) - seen) * float(layer->cover) / 255;
      to[i] = static_cast<unsigned char>(seen + 0.5f);
    }
  }
  layers.clear();
  last.clear();
}

// ---- what can be picked

void ItemRender::DrawAll(QORRep& root) {
  Draw([&] {
    raster.level = 0;
    DrawRep(root);
  });
  depths = raster.GetDepths();
}

bool ItemRender::Enters(const QORRep& rep) {
  return rep.GetGraphicAttributeSet().IsPickable() && !(IsDragging() && QORManipulator::IsHandle(rep));
}

// What people work in comes last, and covers what lies in the same place.
void ItemRender::DrawReps(std::vector<QORRep_var> held) {
  auto leadsToWork = [&](const QORRep* rep) {
    return std::ranges::count(toWork, rep->GetModelIdentificator().GetObject()) > 0;
  };
  const auto& around = GetReps();  // the first one belongs to the viewpoint
  if (!std::all_of(around.begin() + 1, around.end(), leadsToWork)) return PixelRender::DrawReps(std::move(held));
  auto next = std::ranges::stable_partition(held, std::not_fn(leadsToWork)).begin();
  PixelRender::DrawReps({held.begin(), next});
  ++raster.level;
  PixelRender::DrawReps({next, held.end()});
}

bool ItemRender::Takes(Kind kind) {
  if (!PixelRender::Takes(kind) || !GetCurrentAttribute().IsPickable()) return false;
  if (kind == Kind::Text && texts == WithoutTexts) return false;
  if (leftOut.subElement == GetSubElement() && leftOut.reps == GetReps()) return false;
  items.resize(size);
  int type = GetCurrentAttribute().GetType();
  Item::Rank rank = type == GoingFirst ? Item::GoesFirst : type == GivingWay ? Item::GivesWay : Item::Stays;
  if (known.empty() || known.back().subElement != GetSubElement() || known.back().kind != kind ||
      known.back().rank != rank || known.back().reps != GetReps())
    known.push_back({GetReps(), GetSubElement(), kind, rank, type == GivingWayOnEdge, raster.level});
  return true;
}

// Whether a border with four sides, each told by its ends, looks like a line: it is narrow beside its length, or less
// than a pixel across.
static bool IsOnEdge(std::span<const QORMathPointf> ends, const View& view) {
  if (ends.size() < 8) return false;
  QORMathPointf corners[4];
  for (std::size_t i = 0; i < 4; ++i) corners[i] = view.ToPicture(view.ToEye(ends[2 * i]));
  auto across = [&](int from, int to) {
    return QORMathVectorf(corners[to].x - corners[from].x, corners[to].y - corners[from].y, 0);
  };
  QORMathVectorf one = across(0, 2), other = across(1, 3);
  float length = std::max(one.Norm(), other.Norm());
  return (one ^ other).Norm() / 2 < length * std::max(1.f, length / 10);
}

void ItemRender::PutSegments(std::span<const QORMathPointf> ends) {
  if (GetCurrentAttribute().GetType() == GivingWayOnEdge && IsOnEdge(ends, GetView()))
    known.back().rank = Item::IsPlaneOnEdge;
  PixelRender::PutSegments(ends);
}

// What gives way covers no line or point that was drawn before it either, unless that gives way still more; a plane on
// edge covers nothing at all.
bool ItemRender::Put(std::size_t place, float, int, const unsigned char*) {
  int& item = items[place];
  auto rank = known.back().rank;
  const Item* below = item ? &known[std::size_t(item) - 1] : nullptr;
  if (rank == Item::GivesWay && known.back().kind == Kind::Point) middles.emplace_back(known.size() - 1, place);
  // Whoever looks below the end of a line means the point there, and no other line of its drawing that ends there too.
  if (below && !leftOut.reps.empty() && below->kind == Kind::Point && known.back().kind == Kind::Line &&
      known.back().reps == leftOut.reps)
    return false;
  if (rank > Item::Stays && below && below->kind != Kind::Face && below->rank <= rank) return false;
  item = int(known.size());
  return rank != Item::IsPlaneOnEdge;
}

// The rim of a hole of few pixels runs close by the marker of the origin, which counts only by its middle.
int ItemRender::GetReachOfMarker() const { return GetCurrentAttribute().GetType() == GivingWay ? 0 : Reach; }

std::vector<ItemRender::Seen> ItemRender::Find(int x, int y) const {
  auto at = [&](int column, int row) -> const Item* {
    std::size_t place = std::size_t(row) * std::size_t(width) + std::size_t(column);
    if (column < 0 || row < 0 || column >= width || place >= items.size() || !items[place]) return nullptr;
    return &known[std::size_t(items[place]) - 1];
  };
  auto distance = [&](const Seen& one) { return (one.x - x) * (one.x - x) + (one.y - y) * (one.y - y); };
  auto covers = [&](const Seen& front, const Seen& back) {
    if (front.item->rank != back.item->rank || std::abs(front.x - back.x) > 1 || std::abs(front.y - back.y) > 1)
      return false;
    auto depthOf = [&](const Seen& one) {
      return depths[std::size_t(one.y) * std::size_t(width) + std::size_t(one.x)];
    };
    float depth = depthOf(front), room = 4 * GetDepthOfPixel(depth);
    return depth + (front.item->level > back.item->level ? -room : room) < depthOf(back);
  };
  // A person hits a point within three pixels, a line within two, which may hide the face that he means.
  const std::pair<Kind, int> reaches[] = {{Kind::Point, 3}, {Kind::Line, 2}, {Kind::Text, 0}, {Kind::Face, 2}};
  std::vector<Seen> found;
  for (auto [kind, reach] : reaches) {
    std::vector<Seen> near;
    for (int row = y - reach; row <= y + reach; ++row)
      for (int column = x - reach; column <= x + reach; ++column)
        if (const Item* item = at(column, row); item && item->kind == kind) near.push_back({item, column, row});
    if (kind == Kind::Point)
      for (auto [number, place] : middles)
        near.push_back({&known[number], int(place % std::size_t(width)), int(place / std::size_t(width))});
    std::ranges::stable_sort(near, {}, [&](const Seen& one) { return std::pair(one.item->rank, distance(one)); });
    std::erase_if(near, [&](const Seen& one) { return distance(one) > reach * reach; });
    if (kind == Kind::Point || kind == Kind::Line)
      for (std::size_t i = 1; i < near.size(); ++i)
        if (covers(near[i], near[0])) std::rotate(near.begin(), near.begin() + long(i), near.begin() + long(i) + 1);
    for (const Seen& one : near)
      if (!std::ranges::count(found, one.item, &Seen::item)) found.push_back(one);
  }
  std::ranges::stable_partition(found, [](const Seen& one) { return one.item->rank != Item::IsPlaneOnEdge; });
  bool isEmpty = !at(x, y) && !found.empty() && found[0].item->kind == Kind::Face;
  return isEmpty ? std::vector<Seen>() : found;
}
}  // namespace qor
