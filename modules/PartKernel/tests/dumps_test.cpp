#include <gtest/gtest.h>
#include <stdlib.h>

#include <functional>
#include <regex>

#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/QORMfBRepCheck.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/tests/forms.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpScope.h"
#include "naming/QORNamingReference.h"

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

// What goes into the trace while it lives, without numbers and addresses.
struct Written : QORMfTrace {
  Written() { s_tee = this; }

  ~Written() override { s_tee = nullptr; }

  void Output(const char* piece) override { text += piece; }

  std::string Take() {
    return std::regex_replace(std::exchange(text, ""), std::regex("((0x|[#*]|tag|> :|:\\[) ?)[0-9a-f]+"), "$1");
  }

  std::string text;
};

TEST(UpdateTrace, SaysWhatBecameOfEachFeature) {
  Written written;
  for (unsigned long mask : {MFDebug_Update, MFDebug_Error}) QORMfBRepDump::ForceDebug(mask);
  Model model;
  auto first = model.MakeStep("First"), second = model.MakeStep("Second", {first});
  first->SetDisplayName("Shown");
  for (int round = 0; round < 2; ++round) second->Update(nullptr);
  At(first)->SetSpecObject(At(first)->GetKey("Inputs"), second);
  Flush(qor::Guard([&] { second->Update(nullptr); }));
  QORMfBRepDump::RazDebug();
  EXPECT_EQ(written.Take(),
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

TEST(DelegationTrace, TellsOnceWhichGeometryComesAndGoes) {
  BodyModel model;
  auto block = model.Add("Block", {0, 0, 0, 1, 1, 1});
  model.body->Update(nullptr);
  QORIBRepAccess_var face = QORMfBRepUtils::GetScope(block)->GetNode(1);
  face->RestoreDelegation();
  Written written;
  QORMfBRepDump::ForceDebug(MFDebug_Delegation);
  face->RemoveDelegation();
  face->RestoreDelegation();
  face->RestoreDelegation();
  QORMfBRepDump::RazDebug();
  EXPECT_EQ(written.Take(),
            ". >>> Remove Delegation OK <<<  : <0x> [select QORBrpObject (node *) , QORZRKPlane(tag) ]\n"
            ". >>> Add Delegation OK <<<  : <0x> [select QORBrpObject (node *) , QORZRKPlane(tag) ]\n");
}

TEST(Dumps, TellEverythingAboutAFeature) {
  BodyModel model;
  model.Add("Block", {0, 0, 0, 1, 1, 1});
  auto second = model.Add("Second", {2, 0, 0, 1, 1, 1});
  model.body->Update(nullptr);
  Written written;
  QORIDump_var dump = second;
  ASSERT_TRUE(!!dump);
  dump->Dump(0);
  EXPECT_EQ(written.Take(),
            "\n+ --- Dump Feature --------------------------------\n"
            ". Second (#)  <Actived>  <Updated>  {TestFormExt,0x}\n"
            ". father   : PartBody (#,Body) \n"
            ".  Associated Tool : PartBody (#,Body) \n"
            ".  (*,0x) \n"
            ". --- Implementation value ----------------------\n"
            ". implementation value (1 ) :[]\n"
            ". --- Attributs IN_OUT -----------------------------\n"
            ". Feat IN : Block (#) . Feat OUT : Solid.2 (#,Second_ResultOUT) \n"
            ". Attributs IN :\n"
            ".    --> ResultIN [Second (#) ] ---> ResultOUT [Block (#) ]\n"
            ". Attributs OUT :\n"
            ".    --> ResultOUT [Second (#) ] ---> : Solid.2 (#,Second_ResultOUT) \n"
            ". --- Properties --------------------------------\n"
            ". isAContextualFeature : 0 IsAFreeFormFeature : 0 Polarity : PrtAdd\n"
            ".  FavoriteSkecthes    : *** Empty ***\n"
            ".  BRepSpecifications  : *** Empty ***\n"
            "- --- Dump Feature --------------------------------\n\n");
  QORMfBRepDump::DumpFeature(nullptr, 0);
  EXPECT_NE(written.Take().find(". *** Null Pointer *** - --- Dump"), std::string::npos);
}

TEST(Dumps, TellWhichObjectIsMeant) {
  using Dump = QORMfBRepDump;
  BodyModel model;
  auto block = model.Add("Block", {0, 0, 0, 1, 1, 1});
  model.body->Update(nullptr);
  QORBrpScope* scope = QORMfBRepUtils::GetScope(block);
  QORBody_var body = QORMfBRepUtils::GetBodyOfScope(scope);
  QORCell_var edge = body->cells(1).Next();
  QORIBRepAccess_var onNode = scope->GetNode(1), onEdge = QORMfBRepUtils::GetBRepAccess(edge, scope, 1),
                     gone = QORMfBRepUtils::GetBRepAccess(edge, scope, 1);
  gone->SetValid(0);

  struct Orphan : qor::Object {
    QORBaseUnknown* GetImpl(int) const override { return nullptr; }
  };

  QORBaseUnknown_var other = qor::Take(new qor::Object), orphan = qor::Take(new Orphan), nothing;
  QORMfErrInternalError error("why");
  error.Setup("Pad.cpp", 12);
  auto reference = qor::Take(onNode->GetNamingReference());

  struct {
    std::function<void()> dump;
    const char* expected;
  } cases[] = {
      {[&] { Dump::DumpFTR(nullptr, 1); }, "*** Null Pointer *** "},
      {[&] { Dump::DumpFTR(block, 1); }, "Block (#)  ----------------------> Part/Body/Block <---"},
      {[&] { Dump::DumpOBJ(nothing, 0); }, " : *** Null Pointer *** "},
      {[&] { Dump::DumpOBJ(block, 0); }, "Block (#) "},
      {[&] { Dump::DumpOBJ(onNode, 0); }, " (*,0x) "},
      {[&] { Dump::DumpOBJ(onEdge, 0); }, " (QORREdgeImpl,0x) "},
      {[&] { Dump::DumpOBJ(gone, 0); }, " ( <*** SelectObject Invalid ***> QORREdgeImpl,0x) "},
      {[&] { Dump::DumpOBJ(edge, 0); }, " (tag ,QORZRKEdge,0x)"},
      {[&] { Dump::DumpOBJ(other, 0); }, " ( 0x,QORBaseUnknown) "},
      {[&] { Dump::DumpOBJ(orphan, 0); }, " ( 0x, *** Deleted Implementation *** ) "},
      {[&] { Dump::DumpOBJ("It", nothing); }, ". It : *** Null Pointer *** \n"},
      {[&] { Dump::DumpOBJ("It", block); }, ". It : Block (#) {TestForm,0x}\n"},
      {[&] { Dump::DumpOBJ("It", onNode); }, ". It <0x> : *\n"},
      {[&] { Dump::DumpOBJ("It", onEdge); }, ". It (SelectObject) :  <0x> : QORREdgeImpl\n"},
      {[&] { Dump::DumpOBJ("It", gone); }, ". It <*** SelectObject Invalid ***> :  <0x> : QORREdgeImpl\n"},
      {[&] { Dump::DumpOBJ("It", edge); }, ". It <0x> :  (QORZRKEdge)\n"},
      {[&] { Dump::DumpOBJ("It", other); }, ". It :  <0x> : QORBaseUnknown\n"},
      {[&] { Dump::DumpJN("It", reference); }, ". It <0x> : ->Face(Block,1)<-\n"},
      {[&] { Dump::DumpDeleg("It", nothing, edge); },
       ". It : [objet *** Null Pointer ***  , geometry *** Null Pointer *** ]\n"},
      {[&] { Dump::DumpDeleg("It", block, edge); }, ". It : [Block (#)  , QORZRKEdge(tag ) ]\n"},
      {[&] { Dump::DumpDeleg("It", block, nothing); }, ". It : [Block (#)  , geometry  *** Null Pointer *** \n"},
      {[&] { Dump::DumpDeleg("It", onNode, edge); }, ". It : <0x> [select QORBrpObject (node *) , QORZRKEdge(tag) ]\n"},
      {[&] { Dump::DumpDeleg("It", onEdge, nothing); },
       ". It : <0x> [select QORREdgeImpl , geometry  *** Null Pointer *** ]\n"},
      {[&] { Dump::DumpDeleg("It", other, edge); }, ""},
      {[&] { Dump::DumpScope("It", nothing, scope); },
       ". It : [objet *** Null Pointer ***  , scope *** Null Pointer *** ]\n"},
      {[&] { Dump::DumpScope("It", block, scope); }, ". It : [Block (#)  , scope : *  ]\n"},
      {[&] { Dump::DumpScope("It", block, nullptr); }, ". It : [Block (#)  , scope  *** Null Pointer *** ]\n"},
      {[&] { Dump::DumpERR("It", &error); },
       "*** ERROR *** . It (QORMfErrInternalError) : Internal Error in Mechanical Modeler.\n*** ERROR *** . (Pad.cpp "
       "@12)\n"},
      {[&] { error.Print(); },
       "*** ERROR *** . QORMfErrInternalError (why)\n*** ERROR *** .  (QORMfErrInternalError) : Internal Error in "
       "Mechanical Modeler.\n*** ERROR *** . (Pad.cpp @12)\n\n\n"},
      {[&] { Dump::DumpINTS("All", {}); }, ". All : *** Empty ***\n"},
      {[&] {
         Dump::DumpINTS("All", {7, 5});
       },
       ". All : ( nb Elem : 2)\n.    elem 1 : 7\n.    elem 2 : 5\n"},
      {[&] {
         Dump::DumpOBJS("All", {edge, nothing});
       },
       ". All : ( nb Elem : 2)\n.    elem 1 :  (tag ,QORZRKEdge,0x)\n.    elem 2 :  : *** Null Pointer *** \n"},
      {[&] { Dump::DumpNODES("All", {scope->GetNode(1)}); }, ". All : ( nb Elem : 1)\n.    elem 1 :  (*,0x) \n"},
  };

  Written written;
  for (auto& [dump, expected] : cases) {
    dump();
    EXPECT_EQ(written.Take(), expected);
  }
  QORString number, length;
  Dump::DumpInt(7, number);
  Dump::DumpAff(-1.5, length);
  EXPECT_EQ(number + length, "    7  -1.500");
}
