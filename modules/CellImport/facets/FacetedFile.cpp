#include "CellImport/facets/FacetedFile.h"

#include <cmath>
#include <filesystem>

#include "CellImport/facets/readers.h"
#include "commands/history/turn.h"
#include "features/QORISpecObject.h"
#include "system/catalogs.h"

FacetedFile::FacetedFile(const char* path, int flags, double unit)
    : stream(std::fopen(path, "rb")), bag(qor::Take(new QOR3DBagRep)) {
  constexpr std::size_t large = 264144;
  if (!stream) return;
  buffer.reset(new char[large]);
  std::setvbuf(stream.get(), buffer.get(), _IOFBF, large);
  mapping.SetUnit(unit);
  mapping.SetBagRepRoot(bag);
  mapping.SetFlagCondenseVertex((flags & MergePoints) != 0);
  mapping.SetFlagLevelOfDetail((flags & MakeLevels) != 0);
  QORNavMapping::SetCurrentMapping(&mapping);
  input.SetFileDescriptor(stream.get());
}

long FacetedFile::GetSize() const {
  long at = std::ftell(stream.get());
  std::fseek(stream.get(), 0, SEEK_END);
  long size = std::ftell(stream.get());
  std::fseek(stream.get(), at, SEEK_SET);
  return size;
}

void FacetedFile::Rewind() {
  std::rewind(stream.get());
  input.SetFileDescriptor(stream.get());
}

bool FacetedFile::IsSound(const Numbers& numbers) {
  constexpr double farthest = 1e15;
  for (double number : numbers)
    if (!(std::abs(number) < farthest)) return false;
  return true;
}

bool FacetedFile::Read(Numbers& numbers) {
  for (double& number : numbers)
    if (!input.Read(number)) return false;
  return IsSound(numbers);
}

bool FacetedFile::ReadNormal(Numbers& normal) {
  bool isSound = true;
  for (double& number : normal) {
    const char* word;
    if (input.Read(number)) continue;
    isSound = false;
    if (!input.Read(word)) return false;
  }
  if (!isSound || !IsSound(normal)) normal = {};
  return true;
}

void FacetedFile::AddFacet(RGBAColor color, const Numbers (&corners)[3], const Numbers& normal, const int* normals) {
  int points[3];
  for (int i = 0; i < 3; ++i) points[i] = mapping.AddPoint(corners[i].data(), 0);
  const float narrow[] = {float(normal[0]), float(normal[1]), float(normal[2])};
  QORMathVectorf given(narrow);
  if (given * given < 1e-14f) {
    auto at = [&](int i) { return mapping.GetPointList()[std::size_t(points[i])].position; };
    given = (at(1) - at(0)) ^ (at(2) - at(0));
  }
  mapping.AddFacet(color, 1, 1, points, normals, QORMathDirectionf(given));
}

bool FacetedFile::Finish(int type) {
  auto facets = qor::Take(mapping.EndFacetList(type));
  if (facets)
    mapping.AddChildToCurrentBag(facets);
  else
    Complain(" --- Cannot create solid graphic represensation\n");
  return true;
}

bool ReadLoop(FacetedFile& file, FacetedFile::Numbers (&corners)[3], int number) {
  QORNavFileInput& input = file.input;
  if (!input.ReadTokenUpCase("OUTER") || !input.ReadTokenUpCase("LOOP"))
    return Complain(" +++ Cannot read loop keyword. (%d)\n", number);
  for (int i = 0; i < 3; ++i)
    if (!input.ReadTokenUpCase("VERTEX") || !file.Read(corners[i]))
      return Complain(" --- ERROR : Cannot read Vertex %d coordinates. (%d)\n", i, number);
  if (!input.ReadTokenUpCase("ENDLOOP")) return Complain(" --- ERROR : Cannot read endloop keyword. (%d)\n", number);
  return true;
}

void TellNotWhole(const char* path, const char* reason, int count) {
  qor::Turn::Get().AtEnd([name = std::filesystem::path(path).filename().string(), reason, count] {
    QORUnicodeString texts[] = {name, std::to_string(count)};
    qor::TellUser(QORMsgCatalog::BuildMessage("FacetFiles", reason, texts, 2));
  });
}
