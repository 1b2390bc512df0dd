#include "CellImport/assemblies/layout.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "CellImport/assemblies/building.h"
#include "CellImport/facets/FacetedFile.h"
#include "ForeignPrefs/foreign_settings.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathTransformation.h"
#include "system/numbers.h"

// ---- how foreign assemblies stand

namespace {
struct Axis {
  int number, sign;
};

Axis ReadAxis(const char* setting, const Axis& other) {
  std::string text = foreign::ReadText(setting);
  int sign = text.starts_with("-") ? -1 : 1;
  char letter = text.empty() ? 0 : text.back();
  return letter >= 'x' && letter <= 'z' ? Axis{letter - 'x', sign} : other;
}

// Turns the vertical axis of the file upwards, and its front axis to x.
QORMathTransformation Orientation() {
  if (!foreign::IsOrientationOffered()) return {};
  Axis up = ReadAxis("OrientVertical", {2, 1}), front = ReadAxis("OrientFront", {0, 1});
  if (up.number == front.number) front = {(up.number + 1) % 3, 1};
  auto unit = [](const Axis& axis) {
    double at[3] = {};
    at[axis.number] = axis.sign;
    return QORMathVector(at[0], at[1], at[2]);
  };
  QORMathVector x = unit(front), z = unit(up), y = z ^ x;
  // Its rows are where the axes of the file go.
  return {
      QORMath3x3Matrix({x.GetX(), y.GetX(), z.GetX()}, {x.GetY(), y.GetY(), z.GetY()}, {x.GetZ(), y.GetZ(), z.GetZ()}),
      QORMathVector(0, 0, 0)};
}

struct Corrupted {};

class Layout {
 public:
  explicit Layout(const std::filesystem::path& path) : folder(path.parent_path()), file(path) {}

  bool IsOpen() const { return bool(file); }

  void Read();

 private:
  struct Assembly {
    std::string key;
    double place[12];
    int hasGeometry = 0;
  };

  std::string Line();
  std::string Beside(const std::string& name) const;
  void Expect(const char* keyword, const std::string& line);

  void Expect(const char* keyword) { Expect(keyword, Line()); }

  void ReadPlace(double (&place)[12]);
  Assembly ReadHeader();
  void ReadContents(const Assembly& assembly, int depth);
  void ReadPart();
  void PassOver(const std::string& key);
  [[noreturn]] void Refuse(const char* message);

  const std::filesystem::path folder;
  qor::EnglishStream<std::ifstream> file;
};
}  // namespace

std::string Layout::Line() {
  std::string line;
  std::getline(file, line);
  if (!line.empty() && line.back() == '\r') line.pop_back();
  return line;
}

// What is named without a whole path lies there.
std::string Layout::Beside(const std::string& name) const { return name.empty() ? name : (folder / name).string(); }

void Layout::Refuse(const char* message) {
  std::puts(message);
  throw Corrupted();
}

void Layout::Expect(const char* keyword, const std::string& line) {
  if (line == keyword) return;
  std::printf("ERROR: QORPSLayout file is corrupted, \"%s\" not found\n", keyword);
  throw Corrupted();
}

void Layout::ReadPlace(double (&place)[12]) {
  Expect("**XforMatrix");
  for (double& number : place)
    if (!(file >> number)) Refuse("ERROR: Error in reading QORPSLayout file");
}

Layout::Assembly Layout::ReadHeader() {
  Assembly assembly;
  Expect("**Name");
  assembly.key = Line();
  Expect("**Parent");
  Line();
  Expect("**Filename");
  Line();
  ReadPlace(assembly.place);
  Line();
  Expect("**attribs");
  std::string line = Line();
  if (line == "**Geometry") {
    assembly.key = Line();
    assembly.hasGeometry = 1;
    line = Line();
  }
  Expect("**endattribs", line);
  return assembly;
}

void Layout::ReadPart() {
  double place[12];
  Expect("**Name");
  Line();
  Expect("**Parent");
  Line();
  Expect("**Filename");
  std::string path = Beside(Line());
  ReadPlace(place);
  AddPart(path.c_str(), place, nullptr, nullptr, nullptr, 1);
  Line();
  Expect("**endpart");
}

void Layout::PassOver(const std::string& key) {
  while (file)
    if (Line() == "**ENDASM" && Line() == key) return;
  Refuse("ERROR: Error in reading QORPSLayout file");
}

// Of one that stands elsewhere already, or would hold itself, the contents are passed over.
void Layout::ReadContents(const Assembly& assembly, int depth) {
  constexpr int deepest = 1000;
  if (depth > deepest) Refuse("Error in reading QORPSLayout file");
  std::string path = assembly.hasGeometry ? Beside(assembly.key) : assembly.key;
  int result = PushAssemblyFileLevel(path.c_str(), assembly.place, 0, assembly.hasGeometry, nullptr, nullptr, nullptr);
  if (result != foreign::Created) return PassOver(assembly.key);
  for (std::string line = Line(); line != "**ENDASM"; line = Line()) {
    if (line == "Part") {
      ReadPart();
    } else if (line == "Assembly") {
      Assembly inner = ReadHeader();
      Expect("**endassembly");
      ReadContents(inner, depth + 1);
    } else {
      Refuse("Error in reading QORPSLayout file");
    }
  }
  if (Line() != assembly.key) Refuse("Error in reading QORPSLayout file");
  PopAssemblyLevel();
}

void Layout::Read() {
  std::string line = Line();
  if (line == "Version 1")
    line = Line();
  else if (line.starts_with("Version "))
    Refuse("QORPSLayout future version");
  Expect("BeginProductStructure", line);
  Expect("Assembly");
  QORMathTransformation orientation = Orientation();
  do {
    Assembly assembly = ReadHeader();
    (orientation * QORMathTransformation(assembly.place, 12)).GetCoef(assembly.place, 12);
    ReadContents(assembly, 0);
  } while (Line() != "EndOfProductStructure");
}

void ReadLayout(const char* path) {
  if (!path) return;
  Layout layout(path);
  if (!layout.IsOpen()) {
    std::printf("ERROR:%sfile cannot be opened \n", path);
    return;
  }
  try {
    layout.Read();
  } catch (const Corrupted&) {
    TellNotWhole(path, "LayoutDamaged");
  }
}
