#include "FinishModel/services/library_table.h"

#include <map>
#include <sstream>
#include <vector>

#include "FinishModel/services/material_services.h"
#include "FinishModel/shared/model.h"
#include "features/QORIContainer.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "neighbours/materials/density.h"
#include "system/errors.h"
#include "system/numbers.h"

namespace {
struct Row {
  int number = 0;
  std::string family, material;
  double density = 0;
  unsigned color = 0;
};

std::string Trimmed(const std::string& text) {
  size_t first = text.find_first_not_of(" \t\r"), last = text.find_last_not_of(" \t\r");
  return first == std::string::npos ? "" : text.substr(first, last - first + 1);
}

Row ReadRow(const std::string& line) {
  Row row;
  std::istringstream cells(line);
  std::string number, density, color;
  for (std::string* cell : {&number, &row.family, &row.material, &density, &color}) {
    std::getline(cells, *cell, '|');
    *cell = Trimmed(*cell);
  }
  using Words = qor::EnglishStream<std::istringstream>;
  char hash = 0;
  bool understood =
      Words(number) >> row.number && Words(density) >> row.density && Words(color) >> hash >> std::hex >> row.color;
  if (!understood || hash != '#' || row.number < 1 || row.family.empty() || row.material.empty())
    qor::Raise(new QORInputError("WrongRow", "QORMatMaterial"));
  return row;
}

std::vector<Row> ReadRows(std::istream& table) {
  std::vector<Row> rows;
  for (std::string line; std::getline(table, line);)
    if (!Trimmed(line).empty() && line[0] != '#') rows.push_back(ReadRow(line));
  return rows;
}

QORIMaterialFeature_var MakeMaterial(QORDocument* library, const Row& row) {
  QORIMaterialFeature_var material = qor::Take(CreateMaterial(row.material.c_str(), library));
  neighbours::SetDensity(material, row.density);
  material->SetLabel(row.material.c_str());
  PaintIcon(material, row.color);
  return material;
}
}  // namespace

// Materials are made in the order of their numbers, with one made and removed for each number that no row has. Families
// come last, so that they take no place between.
void FillLibrary(QORDocument* library, std::istream& table) {
  std::vector<Row> rows = ReadRows(table);
  std::map<int, Row> byNumber;
  for (const Row& row : rows)
    if (!byNumber.emplace(row.number, row).second) qor::Raise(new QORInputError("WrongRow", "QORMatMaterial"));
  std::map<int, QORIMaterialFeature_var> made;
  for (int number = 1; !byNumber.empty() && number <= byNumber.rbegin()->first; ++number) {
    auto row = byNumber.find(number);
    QORIMaterialFeature_var material = MakeMaterial(library, row == byNumber.end() ? Row() : row->second);
    if (row == byNumber.end())
      materials::RemoveFeature(material);
    else
      made[number] = material;
  }

  QORIMaterialDocument_var document = QORBaseUnknown_var(library);
  QORILibraryFeature_var root = qor::Take(document->GetRootFeature());
  QORIFeatureFactory_var factory = QORISpecObject_var(root)->GetFeatContainer();
  QORIFamilyFeature_var first = qor::Take(root->GetFamily(1));
  std::map<std::string, QORIFamilyFeature_var> families;
  for (const Row& row : rows) {
    QORIFamilyFeature_var& family = families[row.family];
    if (!family) {
      family = factory->CreateFeature(row.family.c_str(), "FamilyFeature");
      family->SetLabel(row.family.c_str());
      root->SetFamily(family, 0);
    }
    made[row.number]->SetIconPosition(float(50 + 120 * (family->GetMaterialCount() % 4)),
                                      float(-110 - 110 * (family->GetMaterialCount() / 4)));
    family->SetMaterial(made[row.number], 0);
  }
  if (rows.size()) materials::RemoveFeature(first);
}
