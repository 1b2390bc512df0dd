// The page for files of other systems, and what converters read of it.
#include <gtest/gtest.h>

#include <clocale>
#include <filesystem>

#include "ForeignPrefs/QORForeignPrefsFrame.h"
#include "ForeignPrefs/converter_files.h"
#include "panels/QORFrmDialog.h"
#include "system/files.h"

static std::string Written(void (*write)(char*&)) {
  char* path = nullptr;
  write(path);
  std::string text = qor::ReadFile(path);
  std::filesystem::remove(path);
  std::free(path);
  return text;
}

TEST(ForeignFiles, ConvertersReadNumbersWithAPoint) {
  std::string before = std::setlocale(LC_NUMERIC, nullptr);
  std::setlocale(LC_NUMERIC, "de_DE.UTF-8");
  EXPECT_EQ(Written(WriteProESettings),
            "#chordal deviation allowed\nCHORDDEVIATION=0.000000\n#angular deviation allowed\n"
            "ANGULARDEVIATION=0.000000\n#quilt reading allowed\nQUILTREADING=FALSE\n");
  EXPECT_EQ(Written(WriteUGSettings), "SURFACEDISTANCETOLERANCE=0.1\nSURFACEANGULARTOLERANCE=0\n");
  std::setlocale(LC_NUMERIC, before.c_str());
}

TEST(ForeignFiles, TheirPageWritesAtOnce) {
  QORFrmDialog dialog(nullptr, "Options");
  auto* page = new QORForeignPrefsFrame(&dialog, "SettingFrame");
  page->Build();
  page->SetUserSettingsValue();
  dialog.SetVisibility(QORDialog::Shown);
  QORDialog* path = dialog.Find("ProEOutputPathEditor");
  EXPECT_FALSE(path->IsSensitive());
  dialog.Find("ProEAssociativeMode")->UserCheck(0);
  EXPECT_TRUE(path->IsSensitive());
  dialog.Find("STLUnitsEdt")->UserType("25.4");
  EXPECT_FLOAT_EQ(foreign::ReadNumber("STLUnits"), 25.4f);
  foreign::Repository()->Rollback();
  EXPECT_FLOAT_EQ(foreign::ReadNumber("STLUnits"), 1);
  EXPECT_FALSE(dialog.Find("OrientVerticalCombo"));
}
