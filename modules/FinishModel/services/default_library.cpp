// Finds the default library: a file below the directories of "QORStartupPath", for each language in a folder of its
// own.
#include <cstdio>
#include <cstring>
#include <memory>
#include <sstream>

#include "FinishModel/services/material_services.h"
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "features/QORIPersistent.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "panels/QORDlgDialog.h"
#include "panels/main_window.h"
#include "system/catalogs.h"
#include "system/environment.h"
#include "system/errors.h"
#include "system/files.h"

// --- The language: a line "name code locale number" of the file "SUPPLANG", between "*NT*" and "*END*" ---

using OpenFilePtr = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

static OpenFilePtr OpenLanguages() {
  OpenFilePtr file(nullptr, std::fclose);
  const char* directories = QORGetEnv("QORReffilesPath");
  std::istringstream list(std::string(directories ? directories : "").substr(0, 1023));
  for (std::string directory; !file && std::getline(list, directory, ';');) {
    std::string path = directory + "\\NLS\\SUPPLANG";
    if (!directory.empty() && path.size() <= 255) file.reset(qor::OpenFile(path.c_str(), "r"));
  }
  return file;
}

static std::string FindLanguage() {
  OpenFilePtr file = OpenLanguages();
  char locale[8], line[256];
  std::snprintf(locale, sizeof locale, "%04X", qor::LocaleNumber() & 0xFFFF);
  bool begun = false;
  while (file && std::fgets(line, sizeof line, file.get())) {
    if (!begun) {
      begun = std::strstr(line, "*NT*");
      continue;
    }
    if (std::strstr(line, "*END*")) break;
    std::istringstream fields(line);
    std::string name, code, number;
    if (fields >> name >> code >> number && number == locale) return name.starts_with("English") ? "" : name;
  }
  return "";
}

// --- The file ---

static const char* const ofEnglish = "materials\\Catalog.QORMaterial";

static void TellMissing(const char* directories) {
  materials::Trace("(GetMaterialCatalog) ERROR: No catalog found in startup path.\n");
  QORUnicodeString text = materials::Message("NoDefaultLibrary", "Default material library cannot be read");
  materials::Tell("applyNotify", text + directories + "\n\\" + ofEnglish, materials::Message("OpenLibProblem", "Open"));
}

static void TellOtherLanguage(const char* directories, const std::string& language) {
  QORUnicodeString places[] = {directories, ("\\materials\\" + language + "\\Catalog.QORMaterial").c_str()};
  QORMsgCatalog catalog;
  if (!catalog.LoadMsgCatalog("QORMatMaterial"))
    return materials::Tell("applyNotify", places[0] + "\n" + places[1], "Open");
  QORUnicodeString text = catalog.BuildMessage("NoLibForLanguage", places, 2);
  materials::Tell("applyNotify", text.IsEmpty() ? "Material library cannot be read" : text,
                  materials::Message("OpenLibProblem", "Open"));
}

// Empty when there is none; the user knows by then.
static QORString FindDefaultLibrary(const char* directories) {
  static const std::string language = FindLanguage();
  std::string ofLanguage = "materials\\" + (language.empty() ? "" : language + "\\") + "Catalog.QORMaterial";
  QORString path;
  if (QORFindPath(ofLanguage.c_str(), directories, path) == 0) return path;
  if (language.empty() || QORFindPath(ofEnglish, directories, path) != 0) {
    TellMissing(directories);
    return "";
  }
  TellOtherLanguage(directories, language);
  return path;
}

// A file that cannot be read is an error, and leaves no document behind.
static QORDocument* OpenLibrary(const QORUnicodeString& name) {
  auto* window = dynamic_cast<QORDlgDialog*>(qor::MainWindow());
  if (window) window->SetBusyCursor();
  features::Journal::Pause pause;  // the library opens by the way: undo does not close it
  QORDocument* document = QORDocument::Create(name, "QORMaterial");
  QORError* error = qor::Guard([&] {
    QORIPersistent_var(document)->Load(name.ConvertToChar(), 0);
    QORInit_var(document)->Init(0);
  });
  if (window) window->SetBusyCursor(0);
  if (!error) return document;
  document->Close();
  qor::Raise(error);
}

QORDocument* GetMaterialCatalog(bool* opened) {
  static QORUnicodeString storageName;  // once found, it stays
  const char* directories = QORGetEnv("QORStartupPath");
  if (storageName.IsEmpty() && directories) storageName = FindDefaultLibrary(directories).CastToCharPtr();
  if (storageName.IsEmpty()) return nullptr;
  QORDocument* open = GetDocumentFromStorageName(storageName);
  if (opened) *opened = !open;
  return open ? open : OpenLibrary(storageName);
}
