// Documents of parts made elsewhere, which programs of others convert.
#include <cstdio>
#include <cstdlib>

#include "CellImport/documents/QORxxxDocument.h"
#include "CellImport/documents/converters.h"
#include "ForeignPrefs/converter_files.h"
#include "features/QORISpecObject.h"
#include "products/QORIShapeManager.h"
#include "system/environment.h"

static bool HasCommand() { return QORGetEnvValue("VMKNAV_CONVCOMMAND"); }

// Pro/ENGINEER and Unigraphics give their parts the same suffix.
class QORprtDocument : public QORxxxDocument {
  QOR_CLASS(QORprtDocument, QORBaseUnknown)

  const char* GiveDocSuffix() const override { return "prt"; }

  void Load(const char* path, unsigned char flag) override {
    if (HasCommand()) return QORxxxDocument::Load(path, flag);
    Output output = FindOutput(path, {"prt"});
    if (output.isReady) return LoadCachedFile(output.path, sFgrExtension);
    bool isProE = IsProEFile(path);
    char* settings = nullptr;
    isProE ? WriteProESettings(settings) : WriteUGSettings(settings);
    converters::Result result = converters::Run(
        {isProE ? "DezODuZaz" : "ZUZeZuz", "-c", settings, "-i", path, isProE ? "-o" : "-ofgr", output.path}, path);
    std::free(settings);
    TakeOutput(output, path, result.hasRun);
  }
};
QOR_REGISTER(QORprtDocument, DataExtension, "RoamsceneFormats", "prt")
QOR_REP_DOCUMENT(QORprtDocument)

// These files are read by the shape manager of their type.
class QORmf1Document : public QORxxxDocument {
  QOR_CLASS(QORmf1Document, QORBaseUnknown)

  const char* GiveDocSuffix() const override { return "mf1"; }

  void Load(const char* path, unsigned char flag) override {
    if (HasCommand()) return QORxxxDocument::Load(path, flag);
    Output output = FindOutput(path, {"mf1", "mf"});
    if (output.isReady) return LoadCachedFile(output.path, sFgrExtension);
    QORIShapeManager_var manager = qor::Take(qor::CreateByName((std::string("ShapeMng_") + GiveDocSuffix()).c_str()));
    if (!manager) std::printf("failed to load %s document\n", GiveDocSuffix());
    bool isWritten = manager && manager->ConvertFile(path, output.path.c_str()) == S_OK;
    TakeOutput(output, path, isWritten);
  }
};
QOR_REGISTER(QORmf1Document, DataExtension, "RoamsceneFormats", "mf1")
QOR_REP_DOCUMENT(QORmf1Document)

class QORmfDocument : public QORmf1Document {
  QOR_CLASS(QORmfDocument, QORBaseUnknown)

  const char* GiveDocSuffix() const override { return "mf"; }

  void Load(const char* path, unsigned char flag) override {
    std::puts("  QORmfDocument::Load");
    QORmf1Document::Load(path, flag);
  }
};
QOR_REGISTER(QORmfDocument, DataExtension, "RoamsceneFormats", "mf")
QOR_REP_DOCUMENT(QORmfDocument)
