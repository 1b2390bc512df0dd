// Which foreign files can be inserted into a product, and how they become products: meshes and parts as shapes,
// assemblies through the layout that a converter writes.
#include <cstdlib>
#include <filesystem>

#include "CellImport/assemblies/building.h"
#include "CellImport/assemblies/import.h"
#include "CellImport/assemblies/layout.h"
#include "CellImport/documents/converters.h"
#include "CellImport/made_by_name.h"
#include "ForeignPrefs/converter_files.h"
#include "ForeignPrefs/foreign_settings.h"
#include "ForeignPrefs/mesh_formats.h"
#include "features/QORISpecObject.h"
#include "products/QORPrdCommonFileSelection.h"
#include "system/environment.h"

class QOREVMKShapeFileSelection : public QORPrdCommonFileSelection {
  QOR_CLASS(QOREVMKShapeFileSelection, QORBaseUnknown)

  QOREVMKShapeFileSelection() {
    for (const foreign::MeshFormat& format : foreign::meshFormats) suffixes.Append(format.suffix);
    if (QORGetEnvValue("VMKNAV_CONVCOMMAND")) suffixes.Append("prt");
    if (QORGetEnvValue("IDEASInteractive")) suffixes.Append("mf");
  }
};
QOR_REGISTER(QOREVMKShapeFileSelection, DataExtension, "RoamsceneFormats", "VMKSHAPEFILESELECTION")
QOR_ANSWERS(QOREVMKShapeFileSelection, QORIProductFileSelection)
QOR_ANSWERS(QOREVMKShapeFileSelection, QORIProductSelection)

class QOREForeignFileSelection : public QORPrdCommonFileSelection {
  QOR_CLASS(QOREForeignFileSelection, QORBaseUnknown)

  QOREForeignFileSelection() {
    for (const char* suffix : {"QORPSLayout", "asm", "asm*", "prt*"}) suffixes.Append(suffix);
    if (!QORGetEnvValue("VMKNAV_CONVCOMMAND")) suffixes.Append("prt");
    if (QORGetEnvValue("IDEASInteractive")) suffixes.Append("mf1");
  }

  HRESULT UnkeepAll() override {
    kept.RemoveAll();
    return QORPrdCommonFileSelection::UnkeepAll();
  }

  HRESULT ExtractProducts(QORIContainer* container, QORIProduct* father,
                          QORListValQORBaseUnknown_var*& products) override {
    auto made = std::make_unique<QORListValQORBaseUnknown_var>();
    products = nullptr;
    for (int i = 1; i <= GetSelectionCount(); ++i) {
      QORIProduct* product = nullptr;
      QORImportForeignAssembly(container, father, (*files)[i], product, kept[i], nullptr, 0);
      if (product) made->Append(qor::Take(product));
    }
    if (!made->Size()) return E_FAIL;
    products = made.release();
    return S_OK;
  }

 protected:
  void Keep(const QORUnicodeString& file, const QORUnicodeString& suffix) override {
    QORPrdCommonFileSelection::Keep(file, suffix);
    kept.Append(suffix == "asm*" ? QORUnicodeString("asm") : suffix == "prt*" ? QORUnicodeString("prt") : suffix);
  }

 private:
  Texts kept;  // the suffix of each file
};
QOR_REGISTER(QOREForeignFileSelection, DataExtension, "RoamsceneFormats", "FOREIGNFILESELECT")
QOR_ANSWERS(QOREForeignFileSelection, QORIProductFileSelection)
QOR_ANSWERS(QOREForeignFileSelection, QORIProductSelection)

MADE_BY_NAME(QOREVMKShapeFileSelection, "VMKSHAPEFILESELECTION")
MADE_BY_NAME(QOREForeignFileSelection, "FOREIGNFILESELECT")

// ---- converters that write a layout

static constexpr double origin[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0};

static std::string LayoutFile() { return foreign::TemporaryFolder() + "/Layout.QORPSLayout"; }

// An earlier import may have left one.
static std::string NewLayoutFile() {
  std::error_code ignored;
  std::filesystem::remove(LayoutFile(), ignored);
  return LayoutFile();
}

// Converted parts go to a folder of the user, or into the cache.
static void AddOutputOptions(std::vector<std::string>& arguments, const char* mode, const char* folder) {
  if (!foreign::ReadSwitch(mode))
    arguments.insert(arguments.end(), {"-d", foreign::ReadText(folder)});
  else if (converters::IsCacheActive())
    arguments.push_back("-cache");
}

static void ConvertAndRead(const std::vector<std::string>& arguments, const std::string& path,
                           const std::string& layout) {
  if (converters::Run(arguments, path).hasRun) ReadLayout(layout.c_str());
}

static void ImportProEAssembly(const std::string& path) {
  std::string layout = NewLayoutFile();
  char* settings = nullptr;
  WriteProESettings(settings);
  std::vector<std::string> arguments{"DezODuZaz", "-c", settings, "-i", path, "-o", layout};
  std::free(settings);
  AddOutputOptions(arguments, "ProEAssociativeMode", "ProEOutputPath");
  ConvertAndRead(arguments, path, layout);
}

static void ImportUGPart(const std::string& path) {
  std::string layout = NewLayoutFile();
  char* settings = nullptr;
  WriteUGSettings(settings);
  std::vector<std::string> arguments{"ZUZeZuz", "-i", path, "-c", settings, "-ops", layout};
  std::free(settings);
  AddOutputOptions(arguments, "UGAssociativeMode", "UGOutputPath");
  ConvertAndRead(arguments, path, layout);
}

// The part's own file is its shape, or what it was converted to.
static void ImportProEPart(const std::string& path) {
  if (foreign::ReadSwitch("ProEAssociativeMode") == 1) {
    AddPart(path.c_str(), origin, nullptr, nullptr, nullptr, 1);
    return;
  }
  std::string output = foreign::ReadText("ProEOutputPath") + "/" + converters::PlainName(path, {"prt"}, "fgr");
  std::error_code ignored;
  std::filesystem::remove(output, ignored);
  char* settings = nullptr;
  WriteProESettings(settings);
  bool hasRun = converters::Run({"DezODuZaz", "-c", settings, "-i", path, "-o", output}, path).hasRun;
  std::free(settings);
  if (hasRun && std::filesystem::is_regular_file(output)) AddPart(output.c_str(), origin, nullptr, nullptr, nullptr, 1);
}

static void ImportPart(const std::string& path) {
  IsProEFile(path.c_str()) ? ImportProEPart(path) : ImportUGPart(path);
}

static void ImportIdeas(const std::string& path) {
  constexpr int failed = 1;
  NewLayoutFile();
  std::string output = std::filesystem::path(path).replace_extension("fgr");
  converters::Result result = converters::Run({"ZUVERIzIdu", "-i", path, "-o", output}, path);
  if (result.hasRun && result.status != failed) ReadLayout(LayoutFile().c_str());
}

HRESULT QORImportForeignAssembly(QORIContainer* container, QORIProduct* father, const QORUnicodeString& path,
                                 QORIProduct*& product, const QORUnicodeString& suffix, char**, int) {
  static const std::pair<const char*, void (*)(const std::string&)> imports[] = {
      {"asm", ImportProEAssembly},
      {"prt", ImportPart},
      {"mf1", ImportIdeas},
      {"QORPSLayout", [](const std::string& file) { ReadLayout(file.c_str()); }}};
  SetRootContainer(container, father);
  for (auto& [kind, import] : imports)
    if (suffix == kind) import(std::filesystem::absolute(path.ToUtf8()));
  FinishImport(product);
  return S_OK;
}
