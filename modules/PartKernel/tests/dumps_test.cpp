#include <gtest/gtest.h>
#include <stdlib.h>

#include <functional>

#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/QORMfBRepCheck.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/testing/Written.h"
#include "PartKernel/tests/forms.h"
#include "geometry/QORCell.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORNamingReference.h"
#include "naming/QORProcReport.h"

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
            ". scope *      (6) , Second (#)  <Updated>  [ father :PartBody (#,Body) ] , body : \n"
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
      {[&] { Dump::DumpFTR(block, 1); }, "Block (#)  ----------------------> Part/PartBody/Block <---"},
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
      {[&] { Dump::DumpAttr(nullptr, block); },
       " *** WARNING ***  attribut Support Invalide \n. *** Not Valuated ***\n"},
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

// A block with a hole, whose first edge is cut.
struct NamingDumps : testing::Test, BodyModel {
  using Dump = QORMfBRepDump;

  NamingDumps() {
    body->Update(nullptr);
    scope = QORMfBRepUtils::GetScope(cut);
  }

  QORISpecObject_var block = Add("Block", {0, 0, 0, 40, 30, 20}), hole = BodyModel::Cut("Hole", {20, 15, 0, 5, 20}),
                     cut = Add("Cut", {1, 2});
  QORBrpScope* scope;
};

TEST_F(NamingDumps, LeadBackToWhereANodeWasMade) {
  Written written;
  for (int level : {1, 2, 3, 4})
    for (int option : {0, 1}) EXPECT_EQ(Dump::DumpGraph(Graph(), level, option), CheckOK) << level << option;
  EXPECT_EQ(written.text.find("ERROR"), std::string::npos) << written.text;
  written.Take();

  Dump::DumpScope(scope, 3, 1, 0);
  Dump::DumpScope(scope, 0, 3, 0);
  Dump::DumpNode(scope->GetNode(1), scope, 4, 0);
  Dump::DumpNode(scope->GetNode(3), nullptr, 4, 0);
  EXPECT_EQ(written.Take(),
            ". 3 scope *      (8) , Solid.3 (#,Cut_ResultOUT)  <Updated>  [ father :Cut (#) ] , body : \n"
            "+ ---  Dump Scope ----- <Location> ----------------\n"
            ". Scope * <----   (8) , Solid.3 (#,Cut_ResultOUT)  <Updated>  [father : Cut (#) ] , Body : \n"
            ".    node * ->Face(Block,1)<-\n"
            ".    node * ->Face(Block,6)<-\n"
            ".    node * ->Face(Cut_ResultOUT,,Face(Block,1),Face(Block,3))<-\n"
            ".    node * ->Face(Block,4)<-\n"
            ".    node * ->Face(Block,5)<-\n"
            ".    node * ->Face(Block,3)<-\n"
            ".    node * ->Face(Block,2)<-\n"
            ".    node * ->Face(Hole,1)<-\n"
            "- ---  Dump Scope ----- <Location> ----------------\n"
            ".    node * <Modification , RSur> (pointed objects :QORZRKFace)  [label : ]\n"
            ".     - faces [  ] , fathers [*] \n"
            ".  Histo nodes * <-M- * <-G \n"
            ". CreatingScope : name,*BrpEle,#le :  (Cut_ResultOUT,#,*) <-M-  (Block,#,*) <-G- \n"
            ".  is in Scopes : (CS *,#) \n"
            ".    node * <Generation , RSur> (pointed objects :QORZRKFace)\n"
            ".     - creatingScope : *   ,  Solid.3 : (# , Solid.3) , Body : \n"
            ".     - faces [  ] , fathers [*,*] \n"
            ".  Histo nodes * <-G- [*,*]\n"
            ". CreatingScope : name,*BrpEle,#le :  (Cut_ResultOUT,#,*) <-G- [(Block,#,*),(Block,#,*)]\n"
            ".  is in Scopes : (CS *,#) \n");
  EXPECT_EQ(Dump::DumpGraph(nullptr, 1, 0), CheckGraphNull);
  EXPECT_EQ(written.Take(), "\n. *** WARNING *** DUMP Graph :  Graph is NULL \n");

  // A node that stands for nothing.
  scope->CreateNode();
  EXPECT_EQ(QORMfBRepCheck::CheckTopoGN(cut, scope, QORMfBRepUtils::GetBodyOfScope(scope), CheckMode::Names), CheckKO);
  EXPECT_NE(written.Take().find(" No Object Pointed by node *"), std::string::npos);
  QORListPtrQORBrpScope faulty;
  QORRawCollint codes;
  EXPECT_EQ(Dump::DumpGraph(Graph(), 1, 1, faulty, codes), CheckKO);
  ASSERT_EQ(codes.Size(), 1);
  EXPECT_TRUE(faulty[1] == scope && codes[1] == CheckScopeKO);
  EXPECT_EQ(QORMfBRepCheck::CheckContainer(container, CheckMode::Both, ""), CheckKO);
}

TEST_F(NamingDumps, NeedAJournalThatTellsOfEachFace) {
  QORProcReport report(Graph());
  QORBody_var solid = QORMfBRepUtils::GetBodyOfScope(scope), before;
  QORIShapeInOutAccess_var(cut)->GetBodyIN(before);
  QORReportAppliElt result(0, solid, 0), itself(0, solid, 0), input(0, before, 0);
  auto check = [&](QORReportAppliElt& operand) {
    QORReportAppliElt* operands[] = {&operand};
    return TextOfError<QORMfErrCheckJournalTopoKO>(
        [&] { QORMfBRepCheck::CheckJournalTopo(cut, &report, &result, nullptr, 0, operands, 1, 1); });
  };
  EXPECT_EQ(check(itself), "no error");
  EXPECT_EQ(check(input).find(" Topological Journal KO for feature (#"), 0u);  // the new face comes from nothing
}

// Whoever looks for a lost selection sees where it was sought and its name.
TEST_F(NamingDumps, TellWhatCannotBeFound) {
  using Resolver = QORMfBRepResolve;
  QORBrpScope* before = QORMfBRepUtils::GetScope(block);
  std::unique_ptr<QORReportSelect> lost;
  for (const QORCell_var& edge : QORMfBRepUtils::GetBodyOfScope(before)->cells(1)) {
    std::unique_ptr<QORReportSelect> selector(Resolver::GetSelector(before, edge, BRepType::Functional));
    if (!Resolver::IsSolvable(selector.get(), scope)) lost = std::move(selector);
  }
  ASSERT_TRUE(lost);
  Written written;
  Dump::ForceDebug(MFDebug_ResolutionGNKO);
  QORListValQORBaseUnknown_var selections;
  EXPECT_NE(TextOfError<QORError>([&] { Resolver::ResolveBRep(lost.get(), scope, selections); }), "no error");
  std::string failure = written.Take(),
              place = "scope *      (8) , Solid.3 (#,Cut_ResultOUT)  <Updated>  [ father :Cut (#) ] , body : \n",
              name = "selector :  <0x> : ->Edge(Face(Block,1),Face(Block,3))<-\n";
  EXPECT_EQ(failure.find("*** ERROR *** . Resolution BRep KO (QORReportConnexityError) : "), 0u);
  EXPECT_TRUE(failure.ends_with("*** ERROR *** . " + place + "*** ERROR *** . " + name)) << failure;

  Dump::ForceDebug(MFDebug_ResolutionGN);
  EXPECT_EQ(Resolver::GetConnexity(lost.get(), scope), 2);  // not known, and no failure
  EXPECT_EQ(written.Take(), "*** Resolution GN *** (cells)\n. " + place + ". " + name);
  Dump::RazDebug();
}

TEST_F(NamingDumps, DescribeSelectionsWhole) {
  Written written;
  QORIDump_var(scope->GetNode(7))->Dump(DumpLevel::BlockWithoutTitle);  // picked nowhere yet
  EXPECT_NE(written.Take().find("_selectingFeature : *** Null Pointer ***  !=  selectingScope Feature : Solid.3 "),
            std::string::npos);
  QORBody_var solid = QORMfBRepUtils::GetBodyOfScope(scope);
  QORIBRepAccess_var face, round;
  for (const QORCell_var& cell : solid->cells(2))
    (QORCylinder_var(cell->geometry()) ? round : face) = QORMfBRepUtils::GetBRepAccess(cell, scope, 0);
  auto dump = [&](const QORIBRepAccess_var& selection, int level) {
    QORIDump_var(selection)->Dump(level);
    return written.Take();
  };
  QORIBRepAccess_var edge = QORMfBRepUtils::GetBRepAccess(solid->cells(1).Next(), scope, 1),
                     axis = QORMfBRepUtils::CreateAxisAccess(round);
  EXPECT_EQ(dump(face, DumpLevel::Block),
            "\n"
            "+ --- Dump Objet de selection -----------\n"
            ". -> RSur {QORBrpObject,0x}\n"
            ".    node * <Generation>  [ 1 QORZRKFace,tag ]\n"
            ". creatingScope   : * <Actif> , feature : Block (#)  , body : \n"
            ". _valid : 1, _BRepElementType : 0, _selectorR : 0x , _NamingContext : 0x\n"
            ". selectingScope  : * <Actif> , feature : Solid.3 (#,Cut_ResultOUT)  , body : \n"
            ". selectingFeature : Solid.3 (#,Cut_ResultOUT)  ----------------------> Part/PartBody/Cut/Solid.3 <---\n"
            ". _selectingCell  :  <QORZRKFace,QORZRKFace>\n"
            ". _nodes  (0)\n"
            ". _cells (0)\n"
            ". delegue au QORGeometry : , adhere a [QORPlane,QORSurface]\n"
            ".  plane : o(  40.000,   0.000,   0.000)  n(   1.000,   0.000,   0.000) \n"
            ". selector :  <0x> : ->Face(Block,2)<-\n"
            "- --- Dump Objet de selection ---------- \n"
            "\n");
  EXPECT_EQ(dump(face, DumpLevel::LineWithLabel),
            " -> RSur Detected : node *  selectingCell . selector :  <0x> : ->Face(Block,2)<-\n"
            "\n");
  EXPECT_EQ(dump(edge, DumpLevel::BlockWithoutLabel),
            "\n"
            "+ --- Dump Objet de selection -----------\n"
            ". -> REdge <QORREdgeImpl,QORREdgeImpl> {0x,0x}\n"
            ".  _nodes (2) : [*,*]\n"
            ". _valid : 1, _BRepElementType : 1, _selectorR : 0x , _NamingContext : 0x\n"
            ". _selectingScope   : * <Actif> , feature :Solid.3 (#,Cut_ResultOUT)  , body : \n"
            ". selectingFeature : Solid.3 (#,Cut_ResultOUT)  ----------------------> Part/PartBody/Cut/Solid.3 <---\n"
            ". _selectingCell  :  <QORZRKEdge,QORZRKEdgeLine>\n"
            ". _cells (0)\n"
            ". delegue au QORGeometry : , adhere a [QORLine,QORCurve]\n"
            ".  line : o(   0.000,   0.000,  20.000)  v(   0.000,   1.000,   0.000)\n"
            "- --- Dump Objet de selection -----------\n"
            "\n");
  EXPECT_EQ(dump(edge, DumpLevel::Line),
            " -> REdge Detected : node (*,*)  selectingCell                       [SelectingFeature : Solid.3 "
            "(#,Cut_ResultOUT)  ----------------------> Part/PartBody/Cut/Solid.3 <---] \n");
  EXPECT_EQ(dump(axis, DumpLevel::Block),
            "+ --- Dump Objet de selection Sous Element -----------\n"
            ". -> Sous Element  <QORAxisImpl,QORAxisImpl> {0x,0x}\n"
            ". _valid : 1 , _rsur : 0x\n"
            ". -> RSur {QORBrpObject,0x}\n"
            ".    node * <Modification>  [ 1 QORZRKFace,tag ]\n"
            ". creatingScope   : * <Actif> , feature : Solid.2 (#,Hole_ResultOUT)  , body : \n"
            ". _valid : 1, _BRepElementType : 0, _selectorR : 0x , _NamingContext : 0x\n"
            ". selectingScope  : * <Actif> , feature : Solid.3 (#,Cut_ResultOUT)  , body : \n"
            ". selectingFeature : Solid.3 (#,Cut_ResultOUT)  ----------------------> Part/PartBody/Cut/Solid.3 <---\n"
            ". _selectingCell  :  <QORZRKFace,QORZRKFace>\n"
            ". _nodes  (0)\n"
            ". _cells (0)\n"
            ". delegue au QORGeometry : , adhere a [QORCylinder,QORElementarySurface,QORSurface]\n"
            ".  cylinder : o(  20.000,  15.000,   0.000)  v(   0.000,   0.000,   1.000)  r(   5.000)\n"
            ". selector :  <0x> : ->Face(Hole,1)<-\n"
            ".  line : o(  20.000,  15.000,   0.000)  v(   0.000,   0.000,   1.000)\n"
            "- --- Dump Objet de selection Sous Element -----------\n");
  EXPECT_EQ(dump(axis, DumpLevel::Line), " -> QORAxisImpl Detected : support node *  selectingCell \n");

  _SEQUENCE_octet identifier;
  unsigned char flag = 1;
  Dump::ForceDebug(MFDebug_Connector);
  QORMfBRepUtils::GetAccessIdentifier(face, identifier, flag);
  Dump::RazDebug();
  std::string stored = written.Take();
  EXPECT_EQ(stored.substr(stored.find(". feature de resolution")),
            ". feature de resolution  <0x> : Solid.3  # (QORMfSolidGeom,Solid)  (scope : *)\n"
            ". label :  <0x> : ->Face(Block,2)<-\n"
            "- ---- Creation Connecteur ----------------\n");
}

TEST_F(NamingDumps, CountFeaturesAndSumThemUp) {
  Written written;
  Dump::DumpContainer(container, 3, 0, "");
  EXPECT_EQ(written.Take(),
            "\n"
            "+ ---  Dump Container Feature ---------------------------------------\n"
            ". --> Stats sur le container  : nb de features / types\n"
            ". 1 features MechanicalPart (   9.091%)\n"
            ". 1 features MechanicalTool (   9.091%)\n"
            ". 3 features TestForm (  27.273%)\n"
            ". 3 features Solid (  27.273%)\n"
            ". 3 features Literal (  27.273%)\n"
            "5 Total type of features \n"
            "11 Total of features \n"
            "- ---  Dump Container Feature ---------------------------------------\n"
            "\n");
  Dump::DumpContainer(container, 2, 0, "Block");
  EXPECT_EQ(written.Take(),
            "\n"
            "+ ---  Dump Container Feature ---------------------------------------\n"
            ". --> Filtrage sur mot cle : Block\n"
            ". 2  Block (#)   [father : PartBody (#,Body) ]  <Updated>  (scope : *,Body :)\n"
            "- ---  Dump Container Feature ---------------------------------------\n"
            "\n");
  QORListValQORISpecObject_var faulty;
  QORRawCollint codes;
  Dump::DumpPart(container, 2, 2, faulty, codes);
  EXPECT_EQ(written.Take(),
            "\n"
            ". part : Part (#)  <NotUpdated>   (Graph GN : *, address 0x)\n"
            ". --- Tool (PartBody (#,Body) , <Updated> ) -------------\n"
            ".    --> ResultIN [Block (#) ]. *** Not Valuated ***\n"
            ".    --> ResultOUT [Block (#) ] ---> : Solid.1 (#,Block_ResultOUT) \n"
            ".    --> ResultIN [Hole (#) ] ---> ResultOUT [Block (#) ]\n"
            ".    --> ResultOUT [Hole (#) ] ---> : Solid.2 (#,Hole_ResultOUT) \n"
            ". 3  Cut (#)  [father : PartBody (#,Body) ]  *** ERROR ***  Scope not found\n"
            ".    --> ResultIN [Cut (#) ] ---> ResultOUT [Hole (#) ]\n"
            ".    --> ResultOUT [Cut (#) ] ---> : Solid.3 (#,Cut_ResultOUT) \n");
  QORUnicodeString card;
  QORListValQORUnicodeString lines;
  Dump::DumpFeatureCarte(block, Graph(), card, lines, 2);
  EXPECT_EQ(card, "$    3     2 0 1 0 0 0 0 0 1     6 1     6 1     0 1     0");
  ASSERT_EQ(lines.Size(), 6);
  EXPECT_EQ(lines[6], "#    3 Face(Block,6)");
  EXPECT_EQ(written.Take(), "");
}

TEST(Dumps, WriteGeometryByItsValues) {
  using Dump = QORMfBRepDump;
  auto factory = qor::CreateGeoFactory();
  QORMathPlane plane({1, 2, 3}, {0, 0, 1});

  struct {
    std::function<void()> dump;
    const char* expected;
  } cases[] = {
      {[] { Dump::DumpPoint(QORMathPoint(25, 0, 20)); }, ".  point : (  25.000,   0.000,  20.000) \n"},
      {[] { Dump::DumpVector(QORMathVector(0, -1.5, 0)); }, ".  vector : (   0.000,  -1.500,   0.000) \n"},
      {[&] { Dump::DumpGeometry(factory->createPlane(plane)); },
       ".  plane : o(   1.000,   2.000,   3.000)  n(   0.000,   0.000,   1.000) \n"},
      {[&] { Dump::DumpGeometry(factory->createCircle(plane, 5)); },
       ".  circle : o(   1.000,   2.000,   3.000)  r(   5.000)\n"},
      {[&] {
         Dump::DumpCone({0, 0, 0}, {0, 0, 1}, 2, {0, 0, 9}, 0.5);
       },
       ".  cone : o(   0.000,   0.000,   0.000)  v(   0.000,   0.000,   1.000)  sr(   2.000) a(   0.000,   0.000,   "
       "9.000) sa(   0.500)\n"},
      {[&] { Dump::DumpDelegatedGeometry(factory->createLine(QORMathO, QORMathI)); },
       ". delegue au QORGeometry : , adhere a [QORLine,QORCurve]\n.  line : o(   0.000,   0.000,   0.000)  v(   "
       "1.000,   0.000,   0.000)\n"},
      {[] { Dump::DumpDelegatedGeometry(nullptr); }, ". *** WARNING ***  ne delegue pas a la geometry\n"},
      {[] { Dump::DumpSolid(nullptr); }, ".  body is NULL \n"},
  };

  Written written;
  for (auto& [dump, expected] : cases) {
    dump();
    EXPECT_EQ(written.Take(), expected);
  }
}
