#include "CellImport/assemblies/attributes.h"

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "CellImport/assemblies/building.h"
#include "ForeignPrefs/foreign_settings.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORCkeImportServices.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORIParmPublisher.h"
#include "products/QORIPrdProperties.h"
#include "system/environment.h"
#include "system/files.h"
#include "system/numbers.h"
#include "system/whole_files.h"

static QORIParmPublisher_var ParametersOf(const QORIProduct_var& product) {
  QORIPrdProperties_var properties = product;
  return properties ? properties->GetParameterSet() : nullptr;
}

void MarkRobotCell(const QORIProduct_var& product, const char* type, const char* path) {
  std::string_view given = type;
  if (given != "MrlDevice" && given != "MrlWorkcell" && given != "MrlPart") return;
  QORIParmPublisher_var set = ParametersOf(product);
  QORISpecObject_var owner = set;
  QORICkeParmFactory_var factory = owner ? owner->GetFeatContainer() : nullptr;
  if (!factory) return;
  set->Append(factory->MakeText("FileType", type));
  set->Append(factory->MakeText("MrlFullPathFileName", path));
}

// ---- names of the user

static std::string Strip(const std::string& text) { return QORUnicodeString(text).Strip().ToUtf8(); }

static std::map<std::string, std::string> ReadCorrespondence() {
  std::map<std::string, std::string> table;
  const char* path = QORGetEnv("VMKNAVATTRIBUTECORRESPONDENCE");
  std::ifstream file(path ? path : "");
  for (std::string line; std::getline(file, line);) {
    std::size_t tab = Strip(line).find('\t');
    if (line[0] == '\t' || tab == std::string::npos || !tab) continue;
    table.emplace(Strip(Strip(line).substr(0, tab)), Strip(Strip(line).substr(tab + 1)));
  }
  return table;
}

void QORGetNameCorrespondence(const QORUnicodeString& name, QORUnicodeString& own) {
  static const auto table = ReadCorrespondence();
  auto known = table.find(name.ToUtf8());
  own = known == table.end() ? name : QORUnicodeString(known->second);
}

// ---- attributes of a part

static const std::pair<const char*, void (QORIProduct::*)(const QORUnicodeString&)> ownTexts[] = {
    {"PartNumber", &QORIProduct::SetIdentifierText},
    {"Revision", &QORIProduct::SetRevision},
    {"Definition", &QORIProduct::SetDefinition},
    {"Nomenclature", &QORIProduct::SetNomenclature},
    {"DescriptionRef", &QORIProduct::SetReferenceDescription}};

static bool TakeAsOwnText(const QORIProduct_var& product, const QORICkeParm_var& parameter) {
  std::string bare = parameter->Name().ToUtf8();
  if (bare.size() > 2 && bare.front() == '`' && bare.back() == '`') bare = bare.substr(1, bare.size() - 2);
  QORUnicodeString full, plain;
  QORGetNameCorrespondence(parameter->Name(), full);
  QORGetNameCorrespondence(bare, plain);
  for (auto& [name, set] : ownTexts) {
    if (!(full == name) && !(plain == name)) continue;
    (product->*set)(parameter->AsShown());
    return true;
  }
  return false;
}

void ImportAttributes(const QORIProduct_var& product, const char* path, const QORUnicodeString& suffix) {
  QORString cached(path);
  int found = 1;
  if (!qor::IsSameSuffix(suffix.ToUtf8(), "fgr") && OpenToReadInCache(path, "fgr", cached, found)) found = 0;
  if (!found) return;
  auto beside = std::filesystem::path(cached.Characters()).replace_extension("cmis");
  std::error_code failed;
  if (!std::filesystem::is_regular_file(beside, failed)) return;
  char* file = nullptr;
  QORIParmPublisher_var set = ParametersOf(product);
  if (!set || QORMisc::GetAttributes(beside.c_str(), file) || !file) return;
  constexpr int userAccess = 4;
  HRESULT status = QORCkeImportServices::CreateParmAndFormulasFromFile(file, set, userAccess);
  std::free(file);
  if (status != S_OK) return;
  QORListValQORISpecObject_var parameters;
  set->GetDirectChildren(QORICkeParm::ClassName(), parameters);
  for (const QORISpecObject_var& parameter : parameters)
    if (TakeAsOwnText(product, parameter)) set->RemoveChild(parameter);
}

// ---- their files

static std::string ReadLine(std::istream& file) {
  std::string line;
  std::getline(file, line);
  if (!line.empty() && line.back() == '\r') line.pop_back();
  return line;
}

int QORMisc::GetAttributes(const char* path, char*& file) {
  constexpr int missing = 1, closed = 2, damaged = 3, unwritten = 5;
  if (!path) return missing;
  std::ifstream attributes(path);
  if (!attributes) return closed;
  std::string lines;
  bool isInside = false, isOver = false;
  while (!isOver && attributes.peek() != EOF) {
    std::string line = ReadLine(attributes);
    bool begins = line == "**attributes", ends = line == "**endattributes";
    if ((begins && isInside) || (ends && !isInside)) return damaged;
    if (isInside && !ends) lines += line + "\n";
    isInside = (isInside || begins) && !ends;
    isOver = ends;
  }
  if (isInside) return damaged;
  if (lines.empty()) return 0;
  std::string out = foreign::TemporaryFolder() + "/ExternalProperties.txt";
  std::fputs(lines.c_str(), stdout);
  if (!qor::ReplaceFile(out, {lines})) return unwritten;
  file = strdup(out.c_str());
  return 0;
}

int QORMisc::GetAxis(const char* path, int& count, QORRawCollPV& axes) {
  constexpr int missing = 1, closed = 2, damaged = 3;
  count = 0;
  axes.RemoveAll();
  if (!path) return missing;
  qor::EnglishStream<std::ifstream> file(path);
  if (!file) return closed;
  auto refuse = [&] {
    for (void* axis : axes) delete[] static_cast<float*>(axis);
    axes.RemoveAll();
    return damaged;
  };
  bool isInside = false;
  while (file.peek() != EOF) {
    std::string line = ReadLine(file);
    if (line == "**endaxis" ? !isInside : isInside && !line.starts_with("name ")) return refuse();
    if (line == "**endaxis") isInside = false;
    if (line != "**axis") continue;
    isInside = true;
    auto* numbers = new float[12];
    axes.Append(numbers);
    for (int i = 0; i < 12; ++i) file >> numbers[i];
    if (!file || !ReadLine(file).empty()) return refuse();
  }
  if (isInside) return refuse();
  count = axes.Size();
  return 0;
}
