// The words of a scenario for displays: places in a viewer, the view, colours and pictures.
#include <map>

#include "NumKit/QORMathTransformation.h"
#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/history/turn.h"
#include "commands/scenarios/spots.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "products/QORIMovable.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/displays/QORVisManager.h"
#include "scene/manipulators/QOR3DManipulator.h"
#include "scene/render/RayRender.h"
#include "scene/viewers/QORViewer.h"

namespace qor {
static QORViewer& Viewer() {
  if (QORViewer* viewer = QORViewer::GetCurrentViewer()) return *viewer;
  throw ScriptError("there is no viewer");
}

static void ReadNumbers(const Driver::Words& words, std::size_t from, std::span<double> numbers) {
  if (words.size() < from + numbers.size()) throw ScriptError("a number is missing");
  for (double& number : numbers) number = Driver::ReadNumber(words[from++]);
}

// ---- places

static Spot SpotAt(QORViewer& viewer, float x, float y) {
  float width, height;
  viewer.GetGraphicSize(&width, &height);
  if (x < 0 || y < 0 || x >= width || y >= height)
    throw ScriptError("this lies outside the picture; \"view\" brings all that is shown into it");
  return {&viewer, x, y};
}

static Spot SpotAt(QORViewer& viewer, const QORMathPoint& point) {
  float width, height;
  viewer.GetGraphicSize(&width, &height);
  View view = viewer.GetMain3DViewpoint()->GetView(width, height);
  QORMathPointf pixel = view.ToPicture(view.ToEye(QORMathPointf(point)));
  return SpotAt(viewer, pixel.x, pixel.y);
}

// ---- viewers of a plane

namespace {
struct ShownIcon {
  std::string name;
  QORMathPointf origin, middle;  // in the plane
};
}  // namespace

// Objects that stand somewhere by themselves, with what holds them.
static void ListIcons(const QORRep& rep, const QOR4x4Matrix& place, std::vector<ShownIcon>& icons) {
  QOR4x4Matrix inside = rep.GetMatrix() ? place * *rep.GetMatrix() : place;
  QORIAlias_var object = QORBaseUnknown_var(rep.GetModelIdentificator().GetObject());
  if (object && rep.GetMatrix()) {
    QORMathPoint middle = (rep.GetBox().GetStartPoint() + rep.GetBox().GetEndPoint()) / 2;
    icons.push_back({object->GetAlias().ToUtf8(), inside.GetOrigin(), place * QORMathPointf(middle)});
  }
  for (const QORRep* child : rep.GetChildren()) ListIcons(*child, inside, icons);
}

static std::vector<ShownIcon> IconsOf(QORViewer& viewer) {
  std::vector<ShownIcon> icons;
  QORVisManager::GetVisManager()->Commit();
  ListIcons(viewer.GetMain2DViewpoint()->GetRoot(), {}, icons);
  return icons;
}

static Spot SpotInPlane(QORViewer& viewer, const QORMathPointf& point) {
  float width, height;
  viewer.GetGraphicSize(&width, &height);
  View view = viewer.GetMain2DViewpoint()->GetView(width, height);
  QORMathPointf pixel = view.ToPicture(view.ToEye(point));
  return SpotAt(viewer, pixel.x, pixel.y);
}

static Spot SpotOfIcon(QORViewer& viewer, const std::string& name) {
  for (const ShownIcon& icon : IconsOf(viewer))
    if (icon.name == name) return SpotInPlane(viewer, icon.middle);
  throw ScriptError("the viewer shows no \"" + name + "\"");
}

static Spot EmptySpot(QORViewer& viewer) {
  float width, height;
  viewer.GetGraphicSize(&width, &height);
  for (float y = 4; y < height; y += 20)
    for (float x = 4; x < width; x += 20)
      if (!viewer.Pick(x, y).reps) return {&viewer, x, y};
  throw ScriptError("the viewer has no empty space");
}

// What a ray meets first, from wherever it starts: also what no picture shows, such as the inside of a hole.
static Spot SpotOnRay(QORViewer& viewer, const Driver::Words& words) {
  double ray[6];
  ReadNumbers(words, 1, ray);
  Picked picked = MeetRay(*viewer.GetMain3DViewpoint(), QORMathPoint(ray), QORMathVector(ray + 3));
  if (!picked.path) throw ScriptError("the ray meets nothing");
  Spot spot;
  spot.at.path = picked.path;
  spot.at.placed = true;
  picked.point.GetCoord(spot.at.point);
  std::copy_n(ray + 3, 3, spot.at.sight);
  return spot;
}

// "x y z", the same behind a component in whose own frame it lies, "pixel x y" from the lower left corner, "middle x y"
// from the middle, "corner x y" from the upper right one, "through x y z dx dy dz", or nothing for empty space; "of"
// names another viewer than the current one. In a viewer of a plane "x y", or the name of an icon that it shows.
static std::optional<Spot> ReadViewerSpot(Driver& driver, const Driver::Words& given) {
  Driver::Words words = given;
  bool named = false;
  QORViewer* viewer = QORViewer::GetCurrentViewer();
  if (words.size() > 1 && words[words.size() - 2] == "of") {
    viewer = dynamic_cast<QORViewer*>(QORDialog::FindAnywhere(words.back().c_str()));
    words.resize(words.size() - 2);
    named = true;
  }
  if (!viewer) return std::nullopt;
  if (words.empty()) return EmptySpot(*viewer);
  if (words[0] == "through") return SpotOnRay(*viewer, words);
  double numbers[3] = {};
  if (dynamic_cast<QOR2DViewpoint*>(viewer->GetMainViewpoint())) {
    if (words.size() == 1 && named) return SpotOfIcon(*viewer, words[0]);
    if (words.size() == 2) {
      ReadNumbers(words, 0, std::span(numbers).first(2));
      return SpotInPlane(*viewer, QORMathPointf(float(numbers[0]), float(numbers[1]), 0));
    }
  }
  if (words.size() == 4) {
    QORIMovable_var component = Take(driver.ReadPath(words[0])->SearchObject(QORIMovable::ClassName()));
    if (!component) throw ScriptError("this has no place");
    ReadNumbers(words, 1, numbers);
    return SpotAt(*viewer, component->WorldPlace() * QORMathPoint(numbers));
  }
  if (words.size() != 3) return std::nullopt;
  static const std::map<std::string, float> origins = {{"pixel", 0}, {"middle", 0.5f}, {"corner", 1}};
  if (auto origin = origins.find(words[0]); origin != origins.end()) {
    ReadNumbers(words, 1, std::span(numbers).first(2));
    float width, height;
    viewer->GetGraphicSize(&width, &height);
    return SpotAt(*viewer, origin->second * width + float(numbers[0]), origin->second * height + float(numbers[1]));
  }
  ReadNumbers(words, 0, numbers);
  return SpotAt(*viewer, QORMathPoint(numbers));
}

// What is dragged here may come from another widget, and what is dragged from here may be dropped elsewhere.
static bool TakeMouseInViewer(const Spot& spot, Gesture gesture, int modifier) {
  static Weak<QORViewer> pressed, over;
  constexpr unsigned all = QORDropCopy | QORDropMove | QORDropLink;
  Weak<QORViewer> viewer = dynamic_cast<QORViewer*>(spot.widget.Get());
  if (!viewer) return false;
  auto tell = [&](void (QORViewer::*what)(float, float, int)) {
    if (viewer) (viewer.Get()->*what)(spot.x, spot.y, modifier);
  };
  if (IsDragging()) {
    if (over && over.Get() != viewer.Get()) over->DragLeave();
    over = viewer;
    DragTo(viewer, int(spot.x), int(spot.y), modifier);
    if (gesture == Gesture::Drag) {
      viewer->DragOver(spot.x, spot.y, 0, all);
      return true;
    }
    EndDrag([&] { return viewer->Drop(spot.x, spot.y, 0, all); });
  }
  if (gesture != Gesture::Release) tell(&QORViewer::MovePointer);
  if (gesture == Gesture::Click || gesture == Gesture::DoubleClick || gesture == Gesture::Press) {
    tell(&QORViewer::PressButton);
    pressed = viewer;
  }
  if (gesture == Gesture::Click || gesture == Gesture::DoubleClick || gesture == Gesture::Release) {
    if (pressed) pressed->ReleaseButton(spot.x, spot.y, modifier);
    pressed = nullptr;
  }
  if (gesture == Gesture::DoubleClick) tell(&QORViewer::DoubleClick);
  if (gesture == Gesture::Menu) tell(&QORViewer::OpenMenu);
  return true;
}

QOR_AT_LOAD {
  EnterSpots(ReadViewerSpot);
  EnterMouse(TakeMouseInViewer);
};

// ---- the view

static void SetView(Driver&, const Driver::Words& words) {
  static const std::map<std::string, QORMathDirectionf> sights = {
      {"front", {0, 1, 0}}, {"back", {0, -1, 0}},  {"left", {1, 0, 0}},     {"right", {-1, 0, 0}},
      {"top", {0, 0, -1}},  {"bottom", {0, 0, 1}}, {"corner", {-1, -1, -1}}};
  QORViewer& viewer = Viewer();
  QOR3DViewpoint& space = *viewer.GetMain3DViewpoint();
  if (!words.empty()) {
    auto named = sights.find(words[0]);
    double numbers[3];
    if (named == sights.end()) ReadNumbers(words, 0, numbers);
    QORMathDirectionf sight =
        named == sights.end() ? QORMathDirectionf(QORMathDirection(QORMathVector(numbers))) : named->second;
    space.SetSightDirection(sight);
    space.SetUpDirection(std::abs(sight.z) > 0.999f ? QORMathDirectionf(0, 1, 0) : QORMathDirectionf(0, 0, 1));
  }
  viewer.Reframe();
}
QOR_WORD(view, "[front|back|left|right|top|bottom|corner|x] [y z]: looks along there, with all in the picture", SetView)
QOR_WORD(turn, "right up: turns the view about its target, by degrees", [](Driver&, const Driver::Words& words) {
  constexpr float degree = 0.01745329252f;
  double angles[2];
  ReadNumbers(words, 0, angles);
  Viewer().TurnView(float(angles[0]) * degree, float(angles[1]) * degree);
})
QOR_WORD(zoom, "factor: comes nearer to what lies under the mouse, or goes away below 1",
         [](Driver&, const Driver::Words& words) { Viewer().ZoomView(float(Driver::ReadNumber(words[0]))); })

// ---- manipulators

static void Manipulate(Driver&, const Driver::Words& words) {
  auto* inSpace = dynamic_cast<QOR3DManipulator*>(QORManipulator::Find(words[0]));
  if (!inSpace) throw ScriptError("there is no such manipulator");
  double numbers[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1};
  words.size() == 4 ? ReadNumbers(words, 1, std::span(numbers).subspan(9)) : ReadNumbers(words, 1, numbers);
  Turn::Get().BeginGesture();
  Turn::Get().Input([&] { inSpace->Drag(QORMathTransformation(numbers, 12)); });
  Turn::Get().EndGesture();
}
QOR_WORD(manipulate,
         "manipulator x y z …: moves it there, or by the columns of a rotation and a translation, whatever the view",
         Manipulate)

// ---- pictures

QOR_WORD(size, "width height: of the picture in the viewer, whatever the window",
         [](Driver&, const Driver::Words& words) {
           double sides[2];
           ReadNumbers(words, 0, sides);
           Viewer().SetGraphicSize(float(sides[0]), float(sides[1]));
         })
QOR_WORD(image, "file [viewer]: writes what the viewer shows, as .png or .bmp; without a name the current one",
         [](Driver&, const Driver::Words& words) {
           auto* named =
               words.size() > 1 ? dynamic_cast<QORViewer*>(QORDialog::FindAnywhere(words[1].c_str())) : &Viewer();
           if (!named) throw ScriptError("there is no such viewer");
           if (!named->GetImage().WriteToFile(words[0].c_str())) throw ScriptError("the file cannot be written");
         })

static std::string Icons(Driver&, const Driver::Words& words) {
  auto* viewer = dynamic_cast<QORViewer*>(QORDialog::FindAnywhere(words[0].c_str()));
  if (!viewer) throw ScriptError("there is no such viewer");
  std::string text;
  for (const ShownIcon& icon : IconsOf(*viewer)) {
    char place[64];
    std::snprintf(place, sizeof place, " %g %g", icon.origin.x, icon.origin.y);
    AddToList(text, icon.name + place);
  }
  return text;
}
QOR_READING(icons, "viewer: what stands in a viewer of a plane, and where", Icons)

static std::string Colour(Driver& driver, const Driver::Words& words) {
  Spot spot = ReadSpot(driver, words);
  auto* viewer = dynamic_cast<QORViewer*>(spot.widget.Get());
  if (!viewer) throw ScriptError("colours are those of a viewer, at \"x y z\", \"pixel x y\" or \"middle x y\"");
  const QORPixelImage& image = viewer->GetImage();
  if (!(spot.x >= 0 && spot.x < image.GetWidth() && spot.y >= 0 && spot.y < image.GetHeight()))
    throw ScriptError("the place lies outside of the picture");
  const unsigned char* pixel = image.GetPixel(int(spot.x), int(spot.y));
  return std::to_string(pixel[0]) + " " + std::to_string(pixel[1]) + " " + std::to_string(pixel[2]);
}
// Shades differ a little with the size of the picture.
QOR_READING(colour, "place…: red, green and blue in the picture there, from 0 to 255", Colour, 3)
}  // namespace qor
