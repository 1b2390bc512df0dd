#include <gtest/gtest.h>
#include <stdlib.h>

#include <regex>

#include "PartKernel/dumps/QORMfBRepCheck.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/tests/fixtures.h"
#include "PartKernel/traces/QORMfTrace.h"

// The variable is read once in a process, so each value has one of its own.
TEST(DebugSwitch, ReadsWhatTheVariableChooses) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  struct {
    const char* value;
    int nothing, active, error, update;
    unsigned long word;
    int updateAfterwards;
  } cases[] = {{"abc", 0, 1, 0, 0, 0, 0},
               {"104", 0, 1, 1, 0, 0, 0},
               {"3", 0, 1, 0, 1, 0x40401, 1},
               {"5", 1, 1, 1, 1, 0xFFFFB, 1}};
  for (auto& c : cases) {
    auto holds = [&] {
      setenv("QORMfDebug", c.value, 1);
      using Dump = QORMfBRepDump;
      return Dump::Debug(0) == c.nothing && Dump::Debug(MFDebug_Actif) == c.active &&
             Dump::Debug(MFDebug_Error) == c.error && Dump::Debug(MFDebug_Update) == c.update &&
             Dump::GetDebug() == c.word && Dump::Debug(MFDebug_Update) == c.updateAfterwards;
    };
    EXPECT_EXIT(_exit(holds() ? 0 : 1), testing::ExitedWithCode(0), "") << c.value;
  }
}

TEST(DebugSwitch, TheProgramSetsOneBitAtATime) {
  QORMfBRepDump::ForceDebug(MFDebug_Error | MFDebug_Update);
  EXPECT_EQ(QORMfBRepDump::GetDebug(), MFDebug_Actif | MFDebug_Error);
  EXPECT_FALSE(QORMfBRepDump::Debug(MFDebug_Actif | MFDebug_Update));
  QORMfBRepDump::RazDebug(MFDebug_Error);
  EXPECT_FALSE(QORMfBRepDump::Debug(MFDebug_Error));
  QORMfBRepCheck::ForceCheck(MFCheck_GN);
  EXPECT_TRUE(QORMfBRepCheck::Check(MFCheck_GN) && !QORMfBRepCheck::Check(MFCheck_Actif | MFCheck_Feature));
  QORMfBRepCheck::RazCheck();
}

TEST(UpdateTrace, SaysWhatBecameOfEachFeature) {
  struct Written : QORMfTrace {
    void Output(const char* piece) override { text += piece; }
    std::string text;
  } written;
  QORMfTrace::s_tee = &written;
  for (unsigned long mask : {MFDebug_Update, MFDebug_Error}) QORMfBRepDump::ForceDebug(mask);
  Model model;
  auto first = model.MakeStep("First"), second = model.MakeStep("Second", {first});
  first->SetDisplayName("Shown");
  for (int round = 0; round < 2; ++round) second->Update(nullptr);
  At(first)->SetSpecObject(At(first)->GetKey("Inputs"), second);
  Flush(qor::Guard([&] { second->Update(nullptr); }));
  QORMfBRepDump::RazDebug();
  QORMfTrace::s_tee = nullptr;
  EXPECT_EQ(std::regex_replace(written.text, std::regex("#\\d+"), "#"),
            ">>> UPDATE OK <<< Shown (#,First)  ----------------------> Shown <---\n"
            ">>> UPDATE OK <<< Second (#)  ----------------------> Second <---\n"
            "--- UPDATED ---  Second (#)  ----------------------> Second <---\n"
            "*** Update Error *** Second (#)  ----------------------> Second <---\n"
            "*** Update Error *** Shown (#,First)  ----------------------> Shown <---\n"
            "*** ERROR ***  UPDATE CYCLE *** Second (#)  ----------------------> Second <---\n"
            ". cycle : ( nb Elem : 2)\n"
            ".    elem 1 : Shown (#,First) \n"
            ".    elem 2 : Second (#) \n");
}
