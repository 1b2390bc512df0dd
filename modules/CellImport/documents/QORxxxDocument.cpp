#include "CellImport/documents/QORxxxDocument.h"

#include <filesystem>

#include "CellImport/documents/converters.h"
#include "CellImport/facets/building.h"
#include "CellImport/facets/readers.h"
#include "ForeignPrefs/foreign_settings.h"
#include "features/QORISpecObject.h"
#include "scene/QORVisuController.h"
#include "scene/rep_files.h"
#include "system/environment.h"
#include "system/files.h"

QOR_REGISTER(QORxxxDocument, DataExtension, "RoamsceneFormats", "xxx")
QOR_REP_DOCUMENT(QORxxxDocument)

int (*QORxxxDocument::MirelFgrMain)(char*, char*) = nullptr;

float ReadUnit(const char* setting) {
  float unit = 1;
  foreign::Repository()->ReadSetting(setting, &unit, 1);
  return unit;
}

static std::string SuffixOf(const std::string& path) {
  std::string extension = std::filesystem::path(path).extension().string();
  return extension.empty() ? "" : extension.substr(1);
}

static std::string FindCached(const std::string& source, const char* suffix) {
  QORString cached;
  int found = 0;
  bool isDone = !OpenToReadInCache(source.c_str(), suffix, cached, found);
  return isDone && found ? cached.Characters() : "";
}

// ---- what was converted

void QORxxxDocument::LoadCachedFile(const std::string& file, const std::string& suffix) {
  QORVisuController::SetLODUsageMode(1);
  QORVisSetLODMode(1);
  if (suffix == sFgrExtension) Show(QORReadFgr(file.c_str(), 7));
  if (suffix == sVrmlExtension) Show(QORReadVrml(file.c_str()));
  if (suffix == sStlExtension)
    Show(QORNavReadSTL(file.c_str(), MergePoints | MakeLevels, double(ReadUnit("STLUnits"))));
}

// The library builds the picture through our functions.
void QORxxxDocument::LoadPdb(const std::string& file) {
  std::error_code failed;
  std::string name = file;
  if (!std::filesystem::file_size(file, failed) || failed) name = std::filesystem::path(file).replace_extension();
  if (!MirelFgrMain) MirelFgrMain = reinterpret_cast<int (*)(char*, char*)>(QORGetEntryPoint(Library, EntryPoint));
  if (!MirelFgrMain) return;
  BeginFGR();  // what an earlier file left is not shown here
  MirelFgrMain(name.data(), nullptr);
  QOR3DBagRep* built = getBagRepfromSO();
  if (built) built->AddRef();
  Show(built);
}

bool QORxxxDocument::LoadFirstCached(const std::string& source) {
  for (const char* suffix : {sFgrExtension, sPdbExtension, sVrmlExtension, sStlExtension}) {
    std::string cached = FindCached(source, suffix);
    if (cached.empty() || !std::filesystem::is_regular_file(cached)) continue;
    suffix == sPdbExtension ? LoadPdb(cached) : LoadCachedFile(cached, suffix);
    return true;
  }
  return false;
}

// ---- robot cells, and all that the command in "VMKNAV_CONVCOMMAND" converts

void QORxxxDocument::Load(const char* path, unsigned char) {
  const char* command = QORGetEnv("VMKNAV_CONVCOMMAND");
  std::string suffix = SuffixOf(path);
  if (suffix.empty()) return;
  if (qor::IsSameSuffix(suffix, sPdbExtension)) return LoadPdb(path);
  if (LoadFirstCached(path) || !command || !*command) return;
  std::vector<std::string> arguments{command, path}, outputs;
  for (const char* made : {sFgrExtension, sPdbExtension, sVrmlExtension, sStlExtension}) {
    QORString output;
    OpenToWriteInCache(path, made, output);
    arguments.push_back(output.Characters());
  }
  outputs.assign(arguments.begin() + 2, arguments.end());
  std::error_code ignored;
  if (!converters::Run(arguments, path).hasRun) {
    for (const std::string& output : outputs) std::filesystem::remove(output, ignored);
    return;
  }
  for (const char* made : {sFgrExtension, sPdbExtension, sVrmlExtension, sStlExtension})
    QORCacheManager::SaveCache(made, 0);
  LoadFirstCached(path);
}

// ---- one converter, one output

QORxxxDocument::Output QORxxxDocument::FindOutput(const std::string& source,
                                                  const std::vector<std::string>& suffixes) const {
  if (!converters::IsCacheActive()) return {converters::TemporaryName(source, suffixes, sFgrExtension), false, false};
  if (std::string cached = FindCached(source, sFgrExtension); !cached.empty()) return {cached, true, true};
  QORString output;
  OpenToWriteInCache(source.c_str(), sFgrExtension, output);
  return {output.Characters(), true, false};
}

void QORxxxDocument::TakeOutput(const Output& output, const std::string& source, bool isWritten) {
  std::error_code ignored;
  if (isWritten && output.isCached) QORCacheManager::SaveCache(sFgrExtension, 0);
  bool isThere = !output.isCached || !FindCached(source, sFgrExtension).empty();
  if (isWritten && isThere && std::filesystem::is_regular_file(output.path)) LoadCachedFile(output.path, sFgrExtension);
  if (!output.isCached || !isWritten) std::filesystem::remove(output.path, ignored);
}
