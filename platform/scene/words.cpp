// The words of a scenario for displays: what the mouse does in space, and pictures of it.
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "commands/scenarios/mouse.h"
#include "scene/QOR3DViewpoint.h"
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

// "pick through x y z dx dy dz" takes what a ray from that point meets first; all else is as the frame has it.
static const Driver::Word pickPath = Driver::GetWord("pick");

static void Pick(Driver& driver, const Driver::Words& words) {
  if (words.empty() || words[0] != "through") return pickPath(driver, words);
  double ray[6];
  ReadNumbers(words, 1, ray);
  Picked picked = MeetRay(*Viewer().GetMain3DViewpoint(), QORMathPoint(ray), QORMathVector(ray + 3));
  if (!picked.path) throw ScriptError("the ray meets nothing");
  Pointed at;
  at.path = picked.path;
  at.placed = true;
  picked.point.GetCoord(at.point);
  std::copy_n(ray + 3, 3, at.sight);
  if (words.size() > 7 && words[7] == "add") at.modifier = QORInteractiveNotification::Add;
  if (words.size() > 7 && words[7] == "toggle") at.modifier = QORInteractiveNotification::Toggle;
  Click(at);
}
QOR_WORD(pick, "[path] [at x y z] [normal x y z] [add | toggle], or through x y z dx dy dz [add | toggle]", Pick)

// Twelve numbers are the columns of a rotation and a translation, three a translation alone.
static void Drag(Driver&, const Driver::Words& words) {
  auto* manipulator = words.empty() ? nullptr : QORManipulator::Find(words[0]);
  auto* inSpace = dynamic_cast<QOR3DManipulator*>(manipulator);
  if (!inSpace) throw ScriptError("there is no such manipulator");
  double numbers[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1};
  words.size() == 4 ? ReadNumbers(words, 1, std::span(numbers).subspan(9)) : ReadNumbers(words, 1, numbers);
  Turn::Get().Input([&] { inSpace->Drag(QORMathTransformation(numbers, 12)); });
}
QOR_WORD(drag, "manipulator, then a translation or the columns of a rotation and a translation", Drag)

QOR_WORD(image, "file, .png or .bmp", [](Driver&, const Driver::Words& words) {
  if (words.empty()) throw ScriptError("the name of a file is missing");
  if (!Viewer().GetImage().WriteToFile(words[0].c_str())) throw ScriptError("the file cannot be written");
})
}  // namespace qor
