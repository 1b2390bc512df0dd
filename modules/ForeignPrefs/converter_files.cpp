#include "ForeignPrefs/converter_files.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <locale>

#include "ForeignPrefs/foreign_settings.h"
#include "system/numbers.h"

// Numbers have a decimal point in every locale.
template <class Write>
static char* WriteFile(const char* name, Write write) {
  std::string path = std::filesystem::path(foreign::TemporaryFolder()) / name;
  qor::EnglishStream<std::ofstream> file(path);
  write(file);
  return strdup(path.c_str());
}

void WriteProESettings(char*& path) {
  path = WriteFile("DezODuZazConfigs.txt", [](std::ofstream& file) {
    file << std::fixed << std::setprecision(6);
    file << "#chordal deviation allowed\nCHORDDEVIATION=" << foreign::ReadNumber("ProEChordalDeviation");
    file << "\n#angular deviation allowed\nANGULARDEVIATION=" << foreign::ReadNumber("ProEAngularDeviation");
    file << "\n#quilt reading allowed\nQUILTREADING="
         << (foreign::ReadSwitch("ProEQuiltReading") == 1 ? "TRUE" : "FALSE") << "\n";
  });
}

void WriteUGSettings(char*& path) {
  path = WriteFile("ZUZeZuzConfigs.txt", [](std::ofstream& file) {
    file << "SURFACEDISTANCETOLERANCE=" << foreign::ReadNumber("UGSurfaceChordalDeviation")
         << "\nSURFACEANGULARTOLERANCE=" << foreign::ReadNumber("UGSurfaceAngularDeviationE") << "\n";
  });
}
