// Settings, catalogs, environment, traces, tables.
#include <gtest/gtest.h>

#include <fstream>

#include "system/catalogs.h"
#include "system/environment.h"
#include "system/files.h"
#include "system/hash.h"
#include "system/places.h"
#include "system/settings.h"
#include "system/traces.h"

namespace {
struct SelectSettings : QORSettingRepository {
  SelectSettings() : QORSettingRepository("SelectSettings") {}
};

int Read(QORSettingRepository* settings, const char* key, int value = -1) {
  settings->ReadSetting(key, &value);
  return value;
}

void Write(const std::string& path, const char* text) { std::ofstream(path) << text; }
}  // namespace

TEST(Settings, AreSharedByNameAndRolledBack) {
  SelectSettings own;
  auto* byName = QORSettingRepository::GetRepository("SelectSettings");
  EXPECT_EQ(Read(byName, "DeleteMode"), -1) << "a missing key leaves the variable alone";
  unsigned int mode = 0x20, high = 0xFFFFFFFF;
  own.WriteSetting("DeleteMode", &mode);
  own.WriteSetting("Mask", &high);
  EXPECT_EQ(Read(byName, "DeleteMode"), 32);
  EXPECT_EQ(byName->ReadSetting("Mask", &mode), 1);
  EXPECT_EQ(mode, high);
  own.Commit();
  int other = 5;
  own.WriteSetting("DeleteMode", &other);
  own.Rollback();
  EXPECT_EQ(Read(byName, "DeleteMode"), 32);

  int colour[3] = {1, 2, 3};
  EXPECT_EQ(own.ReadSetting("DeleteMode", colour, 3), 1) << "one integer is no colour";
  char state = 'x';
  own.Lock("DeleteMode");
  own.GetLock("DeleteMode", &state);
  EXPECT_NE(state, 0);
  EXPECT_FALSE(own.WriteSetting("DeleteMode", &other));
  own.Unlock("DeleteMode");
  EXPECT_TRUE(own.WriteSetting("DeleteMode", &other));
  own.Lock("DeleteMode");
  own.Rollback();
  EXPECT_TRUE(own.WriteSetting("DeleteMode", &other)) << "locks go back too";
}

TEST(Settings, AreSavedAndReadAgain) {
  Write(qor::UserFolder("settings") + "/Stored.txt", "Name\ta\\tb\\\\\t\nLength\t0.1\n\tLocked\n");
  auto* stored = QORSettingRepository::GetRepository("Stored");
  QORUnicodeString texts[3];
  EXPECT_EQ(stored->ReadSetting("Name", texts, 3), 2);
  EXPECT_EQ(texts[0], "a\tb\\");
  double length = 0;
  EXPECT_EQ(stored->ReadSetting("Length", &length), 1);
  EXPECT_EQ(length, 0.1);
  EXPECT_FALSE(stored->WriteSetting("Locked", &length));
  EXPECT_TRUE(stored->SaveRepository());
  EXPECT_EQ(qor::ReadFile((qor::UserFolder("settings") + "/Stored.txt").c_str()),
            "Length\t0.1\nName\ta\\tb\\\\\t\n\tLocked\n");

  setenv("QORAdminPath", qor::UserFolder("admin").c_str(), 1);
  Write(qor::UserFolder("admin") + "/Stored.txt", "Length\t2\n\tLength\n");
  const double gap = 5;
  stored->WriteSetting("Gap", &gap);
  for (const char* locked : {"Gap", "Length"}) stored->Lock(locked);
  stored->ResetToAdminValues();
  EXPECT_EQ(Read(stored, "Length"), 2);
  EXPECT_EQ(Read(stored, "Gap"), gap) << "what the user has locked stays";
  EXPECT_EQ(stored->ReadSetting("Name", texts), 0);
  EXPECT_FALSE(stored->Unlock("Length")) << "the administrator's lock holds";
}

TEST(Catalogs, GiveMessagesOrTheDefault) {
  std::string path = qor::ResourceFolder() + "/SystemTestsCatalog.txt";
  Write(path, "# a comment\nMoved = /p2 moved to /p1, not /p3 \\nÉtat\nEmpty =\n");
  QORUnicodeString parameters[] = {"/p2", "Pad.1"};
  const char* catalog = "SystemTestsCatalog";
  EXPECT_EQ(QORMsgCatalog::BuildMessage(catalog, "Moved", parameters, 2), "Pad.1 moved to /p2, not /p3 \nÉtat");
  EXPECT_EQ(QORMsgCatalog::BuildMessage(catalog, "Empty", nullptr, 0, "default"), "");
  EXPECT_EQ(QORMsgCatalog::BuildMessage(catalog, "Missing", nullptr, 0, "default"), "default");
  EXPECT_EQ(QORMsgCatalog::BuildMessage("NoCatalog", "Moved", nullptr, 0, ""), "");
  EXPECT_TRUE(QORMsgCatalog().LoadMsgCatalog(catalog));
  EXPECT_FALSE(QORMsgCatalog().LoadMsgCatalog("NoCatalog"));
  QORDeleteFile(path.c_str());
}

TEST(Environment, TellsEmptyFromUnset) {
  setenv("SystemTests", "", 1);
  ASSERT_TRUE(QORGetEnv("SystemTests"));
  QORString value = "before";
  EXPECT_TRUE(QORGetEnvValue("SystemTests", &value));
  EXPECT_TRUE(value.IsNull());
  EXPECT_EQ(QORPutEnv("SystemTests=a=b"), 0);
  EXPECT_STREQ(QORGetEnv("SystemTests"), "a=b");
  QORPutEnv("SystemTests=");
  EXPECT_FALSE(QORGetEnvValue("SystemTests"));
}

TEST(Environment, NamesTheLanguageByNumber) {
  for (auto [language, number] : {std::pair("fr_FR.UTF-8", 0x040Cu), {"de", 0x0407u}, {"C", 0x0409u}}) {
    setenv("LANG", language, 1);
    EXPECT_EQ(qor::LocaleNumber(), number) << language;
  }
}

TEST(Traces, ChannelsOfOneNameShareTheirSwitch) {
  setenv("QORTraces", "SystemTestsOn,Other", 1);
  std::string written;
  qor::SetTraceSink([&](const char* channel, const char* text) { written += std::string(channel) + ":" + text; });
  EXPECT_TRUE(QORTrace("SystemTestsOn").IsActive());
  QORTrace first("SystemTests"), second("SystemTests");
  int* active = nullptr;
  traopen("SystemTests", 2, &active, "STDERR", 1, "");
  first.Put("lost");
  first.Activate();
  EXPECT_TRUE(second.IsActive() && *active);
  second.Put("kept");
  EXPECT_EQ(written, "SystemTests:kept");
  written.clear();
  _traputl(second.GetHandle(), 2, "l", -3, '\n');
  _traputx(second.GetHandle(), 2, "x", 255, '\n');
  _traputf(second.GetHandle(), 2, "f", 0.5f, '\n');
  EXPECT_EQ(written, "SystemTests:l -3\nSystemTests:x 0xff\nSystemTests:f 0.5\n");
  qor::SetTraceSink(nullptr);
}

TEST(Tables, KeepTheOrderOfInsertion) {
  int items[4];
  QORHashTable table(1001);
  for (int i : {2, 0, 3, 1}) EXPECT_TRUE(table.Insert(&items[i]));
  EXPECT_FALSE(table.Insert(&items[3]));
  EXPECT_EQ(table.Remove(&items[0]), &items[0]);
  EXPECT_EQ(table.Locate(&items[0]), nullptr);
  ASSERT_EQ(table.Size(), 3);
  EXPECT_EQ(table[2], &items[3]);
  EXPECT_TRUE(table.Insert(&items[0]));
  EXPECT_EQ(table[4], &items[0]);

  QORHashDico names(10);
  names.Insert("b", &items[1]);
  names.Insert("a", &items[0]);
  EXPECT_FALSE(names.Insert("b", &items[2]));
  EXPECT_EQ(names.Locate(std::string("b").c_str()), &items[1]);
  EXPECT_STREQ(names.GetName(2), "a");
  EXPECT_EQ(names.Remove("b"), &items[1]);
  EXPECT_EQ(names[1], &items[0]);
}
