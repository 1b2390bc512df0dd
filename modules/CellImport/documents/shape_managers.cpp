// I-DEAS files, alone and in archives, are converted by a program of their own.
#include <cstdlib>
#include <filesystem>
#include <set>

#include "CellImport/documents/converters.h"
#include "CellImport/made_by_name.h"
#include "ForeignPrefs/foreign_settings.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "products/QORIShapeManager.h"

class QORIDEASShapeMng : public QORPrdDftManager {
  QOR_CLASS(QORIDEASShapeMng, QORBaseUnknown)

  HRESULT ConvertFile(const char* input, const char* output) override {
    constexpr int failed = 1;
    converters::Result result = converters::Run({"ZUVERIzIdu", "-i", input, "-afgr", output}, input);
    return result.hasRun && result.status != failed ? S_OK : E_FAIL;
  }

  HRESULT ConvertDocument(const QORILinkableObject_var& object, const char* output) override {
    QORDocument_var document = object ? object->GetDocument() : nullptr;
    return document ? ConvertFile(document->GetStorageName().ConvertToChar(), output) : E_FAIL;
  }
};
QOR_REGISTER(QORIDEASShapeMng, DataExtension, "RoamsceneFormats", "ShapeMng_mf1")
QOR_ANSWERS(QORIDEASShapeMng, QORIShapeManager)

namespace {
// A folder that only the user can read. It goes with this object.
class PrivateFolder {
 public:
  PrivateFolder() : path(foreign::TemporaryFolder() + "/mf1-XXXXXX") {
    if (!mkdtemp(path.data())) path.clear();
  }

  ~PrivateFolder() {
    std::error_code ignored;
    if (!path.empty()) std::filesystem::remove_all(path, ignored);
  }

  std::string path;
};
}  // namespace

// The first file of the archive that is one of theirs. What only points somewhere else is none.
static std::string FindExtracted(const std::string& folder) {
  std::set<std::string> found;
  std::error_code failed;
  for (auto& entry : std::filesystem::directory_iterator(folder, failed))
    if (entry.symlink_status().type() == std::filesystem::file_type::regular &&
        entry.path().filename().string().find(".mf1") != std::string::npos)
      found.insert(entry.path());
  return found.empty() ? "" : *found.begin();
}

class QORmfShapeMng : public QORPrdDftManager {
  QOR_CLASS(QORmfShapeMng, QORBaseUnknown)

  // No name in the archive leads out of the folder, and none is taken for an option or another machine.
  HRESULT ConvertFile(const char* archive, const char* output) override {
    PrivateFolder folder;
    if (!output || folder.path.empty()) return E_FAIL;
    std::string whole = std::filesystem::absolute(archive);
    if (!converters::Run({"tar", "--force-local", "-x", "-f", whole, "-C", folder.path}, whole).hasRun) return E_FAIL;
    std::string extracted = FindExtracted(folder.path);
    QORIShapeManager_var manager = qor::Take(qor::CreateByName("ShapeMng_mf1"));
    return manager && !extracted.empty() ? manager->ConvertFile(extracted.c_str(), output) : E_FAIL;
  }
};
QOR_REGISTER(QORmfShapeMng, DataExtension, "RoamsceneFormats", "ShapeMng_mf")
QOR_ANSWERS(QORmfShapeMng, QORIShapeManager)

MADE_BY_NAME(QORIDEASShapeMng, "ShapeMng_mf1")
MADE_BY_NAME(QORmfShapeMng, "ShapeMng_mf")
