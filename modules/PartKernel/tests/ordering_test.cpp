// The order in which constraints are solved, what carries blocs, and blocs while something is dragged.
#include <gtest/gtest.h>

#include <climits>
#include <filesystem>

#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIBlocFactory.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIMoveFamily.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/blocs/QORMfDrag.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/ordering/QORMfMixedGraph.h"
#include "PartKernel/solving/partition/partition_table.h"
#include "PartKernel/testing/models.h"
#include "features/LifeCycleObject.h"
#include "features/journal/Journal.h"
#include "geometry/QORPlane.h"
#include "products/QORIMove.h"
#include "solver/QORSolverSession.h"
#include "system/environment.h"
#include "system/files.h"

using Feature = QORISpecObject_var;

// --- The graph ---

namespace {
using Arcs = std::vector<std::pair<int, int>>;

std::string Listed(const QORRawCollint& numbers) {
  std::string text;
  for (int number : numbers) text += (text.empty() ? "" : " ") + std::to_string(number);
  return text;
}

// The level of each vertex, or those that the cycle concerns.
std::string Levels(int vertices, const Arcs& oriented, const Arcs& plain = {}) {
  QORMfMixedGraph graph;
  for (int i = 0; i < vertices; ++i) graph.AddVertex(nullptr);
  for (auto [start, end] : oriented) graph.AddOrientedArc(start, end);
  for (auto [end1, end2] : plain) graph.AddNonOrientedArc(end1, end2);
  for (int reduce : {1, 0}) {
    QORRawCollint cycle, levels;
    graph.LinkGraph();
    if (graph.AnyCycle(cycle)) return "cycle " + Listed(cycle);
    graph.NumberAndEvtReduceGraph(reduce);
    for (int i = 1; i <= vertices; ++i) levels.Append(graph.GetVertexNumber(i));
    if (!reduce) return Listed(levels);
  }
  return "";
}
}  // namespace

TEST(MixedGraph, PutsVerticesIntoLevels) {
  const struct {
    int vertices;
    Arcs oriented, plain;
    const char* levels;
  } cases[] = {
      {3, {}, {}, "1 1 1"},
      {3, {{1, 2}, {2, 3}, {1, 3}}, {}, "1 2 3"},
      {3, {{1, 2}, {2, 3}, {3, 1}}, {}, "cycle 1 2 3"},
      {5, {{1, 2}, {2, 3}, {3, 4}, {4, 2}, {1, 5}}, {}, "cycle 2 3 4 5"},  // the search did not reach the last one
      {2, {{1, 1}}, {}, "cycle 1"},
      {3, {{1, 2}}, {{2, 3}}, "1 2 2"},
      {4, {{1, 2}, {3, 4}}, {{2, 3}}, "1 2 2 3"},            // as one vertex
      {4, {{1, 2}, {3, 4}}, {{2, 3}, {4, 1}}, "cycle 1 2"},  // of levels
      {3, {{1, 2}}, {{1, 2}, {2, 3}}, "1 2 1"},              // what depends on another leaves its level
  };

  for (auto& [vertices, oriented, plain, levels] : cases)
    EXPECT_EQ(Levels(vertices, oriented, plain), levels) << levels;

  QORMfMixedGraph graph;
  for (int i = 0; i < 2; ++i) graph.AddVertex(nullptr);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(graph.AddOrientedArc(1, 2), 1);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(graph.AddNonOrientedArc(1, 2), i + 1);

  Arcs ladder;  // 2^100 ways lead to its end
  for (int i = 1; i < 300; i += 3)
    for (auto [a, b] : Arcs{{i, i + 1}, {i, i + 2}, {i + 1, i + 3}, {i + 2, i + 3}}) ladder.push_back({a, b});
  EXPECT_TRUE(Levels(301, ladder, {{1, 301}}).ends_with(" 200 200 201"));
}

// --- Blocs ---

namespace {
struct Blocs : testing::Test, PartModel {
  Feature Plane(double height, const char* name) {
    return MakeElement("Plane", Geometry()->createPlane(QORMathPlane({0, 0, height}, {0, 0, 1})), name);
  }

  QORICst_var Drive(const Feature& element1, const Feature& element2, double value) {
    return QORICstFactory_var(container)->CreateStdConstraint(CstType_Distance, element1, element2, value,
                                                              QORCstVal_Mode_Constrained);
  }

  static int HeightOf(const Feature& plane) {
    return int(std::lround(QORPlane_var(plane)->GetMathPlane().GetOrigin().GetZ()));
  }

  std::string Heights() const {
    std::string text;
    for (auto& plane : {low, middle, high}) text += (text.empty() ? "" : " ") + std::to_string(HeightOf(plane));
    return text;
  }

  // What a solve holds it must let go. Undo may hold more.
  std::string References() const {
    features::Journal::Get().Forget(0, INT_MAX);
    std::string counts;
    for (auto& feature : {part, low, middle, high}) {
      feature->AddRef();
      counts += std::to_string(feature->Release()) + " ";
    }
    return counts;
  }

  static std::string ErrorOn(const Feature& feature) {
    QORMfErrUpdate* error = QORIUpdateError_var(feature)->GetUpdateError();
    return error ? error->GetDiagnostic().ToUtf8() : "";
  }

  Feature part = MakePart(), low = Plane(0, "Low"), middle = Plane(30, "Middle"), high = Plane(70, "High");
  QORIBloc_var bloc = part;
};
}  // namespace

TEST_F(Blocs, KeepTheirStatesInFeatures) {
  QORIBloc_var shape = Make("MechanicalShapeFeature");
  EXPECT_EQ(QORIBloc_var(low)->IsFixed(), Unfixed);
  EXPECT_EQ(shape->IsFixed(), Unfixed);  // shapes come with that state
  Feature(shape)->GetAttribute("fixed")->ClearValue();
  At(shape)->Unset(At(shape)->GetKey("fixed"));
  EXPECT_EQ(shape->IsFixed(), Fixed);
  shape->SetFixed(QORBlocFix(7));
  EXPECT_EQ(shape->IsFixed(), 0);
  EXPECT_EQ(shape->IsRigid(), QORBlocRigid_Rigid);

  QORIBloc_var a = low, b = middle, c = high;
  a->AddBloc(a);
  EXPECT_EQ(a->ListBlocs().Size(), 0);
  bloc->AddBloc(a);
  b->AddBloc(a);  // from the part
  EXPECT_TRUE(a->GetFatherBloc() == b);
  c->AddBloc(a);  // brings the other one along
  EXPECT_TRUE(b->GetFatherBloc() == c);
  EXPECT_EQ(Names({Feature(c->ListInternalBlocs()[1]), Feature(c->ListInternalBlocs()[2])}), "Middle Low");
  EXPECT_EQ(a->ListFatherBlocs().Size(), 2);
  a->AddBloc(c);  // which holds it
  EXPECT_FALSE(c->GetFatherBloc());
  c->AddBloc(shape);
  a->AddBloc(shape);  // without what holds both
  EXPECT_TRUE(shape->GetFatherBloc() == a);
  EXPECT_EQ(a->ListFatherBlocs().Size(), 2);
}

TEST_F(Blocs, TellTheConstraintsAroundThem) {
  QORICst_var first = Drive(low, middle, 30), second = Drive(middle, high, 40);
  QORICst_var reference =
      QORICstFactory_var(container)->CreateStdConstraint(CstType_Reference, low, 0, QORCstVal_Mode_Constrained);
  auto around = [&](const Feature& element, const QORBaseUnknown_var& filter = nullptr) {
    QORListValQORBaseUnknown_var outsides, constraints = QORIBloc_var(element)->ListExternalCsts(outsides, filter);
    std::string text;
    for (int i = 1; i <= constraints.Size(); ++i)
      text += std::string(constraints[i] == first    ? "first"
                          : constraints[i] == second ? "second"
                                                     : "reference") +
              ":" + (outsides[i] ? Feature(outsides[i])->GetName().ToUtf8() : "") + " ";
    return text;
  };
  EXPECT_EQ(around(low), "first:Middle reference: ");
  EXPECT_EQ(around(middle), "first:Low second:High ");
  EXPECT_EQ(around(middle, high), "second:High ");

  QORListValQORBaseUnknown_var constraints, blocs;
  QORIBloc_var(low)->ListConnectedCsts(constraints, blocs);
  EXPECT_EQ(constraints.Size(), 3);
  EXPECT_EQ(blocs.Size(), 3);
  second->SetCstMode(QORCstVal_Mode_Measured);
  constraints = blocs = {};
  QORIBloc_var(low)->ListConnectedDrivingCsts(constraints, blocs);
  EXPECT_EQ(blocs.Size(), 2);
  EXPECT_EQ(bloc->GetCstsOnElement(2, blocs, middle).Size(), 2);
  EXPECT_EQ(bloc->GetCstsOnElement(QORCstVal_Mode_Constrained, 2, blocs, middle).Size(), 1);
}

TEST_F(Blocs, ConstraintsInALoopAreAnError) {
  // One plane carries the other, so nothing can change their distance.
  QORICst_var distance = Drive(low, middle, 40), other = Drive(low, high, 70);
  QORIExtBloc_var extension = part;
  QORListValQORICst_var ordered;
  QORRawCollint levels;
  QORListValQORBaseUnknown_var blocs;
  extension->OrderCsts({distance, other}, ordered, levels, blocs);
  EXPECT_EQ(Listed(levels), "2");
  EXPECT_EQ(blocs.Size(), 3);

  QORICst_var loop = Make("ConstraintPRT", "Loop");
  for (auto& plane : {low, low}) At(loop)->Append(At(loop)->GetKey("elts"), plane);
  At(loop)->Append(At(loop)->GetKey("values"), distance->GetValue());
  for (const char* attribute : {"ftype", "mode"})
    Feature(loop)->GetAttribute(attribute)->SetSpecObject(Feature(distance)->GetAttribute(attribute)->GetSpecObject());
  bloc->AddCst(loop);
  std::string error = TextOfError<QORMfErrUpdate>([&] { part->Update(nullptr); });
  EXPECT_FALSE(error.empty());
  for (const Feature& feature : {Feature(loop), Feature(distance), low, part}) EXPECT_EQ(ErrorOn(feature), error);
  EXPECT_EQ(Heights(), "0 30 70");
  EXPECT_FALSE(BlocSolve::solving || QORMfMovableAncestryFlag || BlocSolve::ordered);

  LifeCycleObject_var(loop)->remove(0);
  part->Update(nullptr);
  for (const Feature& feature : {Feature(distance), low, part}) EXPECT_EQ(ErrorOn(feature), "");
  EXPECT_EQ(Heights(), "0 40 70");
}

TEST_F(Blocs, WriteTheirOrderForDevelopers) {
  std::string file = std::filesystem::temp_directory_path() / ("order" + std::to_string(getpid()));
  QORPutEnv("SOLVER_TRACE_ON=yes");
  QORPutEnv(("SOLVER_TRACE_FILE=" + file).c_str());
  QORICst_var distance = Drive(low, middle, 40);
  part->Update(nullptr);
  for (const char* variable : {"SOLVER_TRACE_ON=", "SOLVER_TRACE_FILE="}) QORPutEnv(variable);
  auto take = [&](const char* suffix) {
    std::string text = qor::ReadFile((file + suffix).c_str());
    std::filesystem::remove(file + suffix);
    return text;
  };
  EXPECT_EQ(take("_cst"),
            "\n************************ Ordonnancement *************************\nNIVEAU 1\n  . " +
                Feature(distance)->GetName().ToUtf8() +
                "\n     --> Pattes : Low , Middle , NULL_var\n     --> Influence 1 : Low\n        --> Ancetres : \n"
                "                       Low\n     --> Influence 2 : Middle\n        --> Ancetres : \n"
                "                       Middle\n");
  EXPECT_NE(take("_gph").find("Nombre de niveaux : 1\n  + Niveau 1 : 1 - \n"), std::string::npos);
}

TEST_F(Blocs, FollowADragStepByStep) {
  QORICst_var distance = Drive(low, middle, 30), free = QORICstFactory_var(container)->CreateStdConstraint(
                                                     CstType_Distance, low, high, 0, QORCstVal_Mode_Measured);
  part->Update(nullptr);
  const std::string references = References();
  QORMfDrag::SetDragModeOn(bloc, middle);
  auto step = [&](double by) {
    QORMfDrag::SetMatrix(QORMathTransformation(QORMathVector(1, 2, by)));
    bloc->Solve(nullptr);
  };
  step(5);
  EXPECT_EQ(Heights(), "5 35 70");
  bloc->Solve(nullptr);  // the step was taken
  EXPECT_EQ(Heights(), "5 35 70");
  step(10);
  EXPECT_EQ(Heights(), "15 45 70");
  EXPECT_NEAR(free->GetRealValue(), 55, 1e-6);  // none without planes that stay parallel
  QORMfDrag::SetDragModeOff();
  EXPECT_EQ(References(), references);
  EXPECT_FALSE(QORSolverSession::DragIsActivated());
  EXPECT_FALSE(BlocSolve::solving || BlocSolve::dragRoot);
  distance->SetRealValue(20);
  part->Update(nullptr);
  EXPECT_EQ(std::abs(HeightOf(middle) - HeightOf(low)), 20);
  EXPECT_EQ(References(), references);

  QORICst_var other = Drive(low, middle, 50);
  EXPECT_NE(TextOfError<QORMfErrUpdate>([&] { part->Update(nullptr); }), "no error");
  LifeCycleObject_var(other)->remove(0);
  other = nullptr;
  part->Update(nullptr);
  EXPECT_EQ(References(), references);
}

TEST_F(Blocs, MoveFamiliesButNotWhatIsFixed) {
  QORIBloc_var(high)->SetFixed(Fixed);
  QORListValQORBaseUnknown_var failed, moved;
  QORIMoveFamily_var(part)->MoveMinimalFamily({middle, high}, QORMathTransformation(QORMathVector(0, 0, 3)), failed,
                                              moved);
  EXPECT_EQ(failed.Size(), 2);  // nothing carries a plane
  EXPECT_EQ(Heights(), "0 30 70");
  QORICst_var distance = Drive(high, middle, 50);
  part->Update(nullptr);
  EXPECT_EQ(Heights(), "0 20 70");
}

TEST_F(Blocs, OfAPartitionAnswerForTheirElement) {
  QORIBlocFactory_var factory = part;
  QORIBloc_var own = factory->CreateBloc(), import = factory->CreateBloc(), stranger = factory->CreateBloc();
  QORMfPartitionAddBloc(high, bloc, own);
  QORMfPartitionAddBlocPair(bloc, import);
  QORIBloc_var(high)->SetFixed(Fixed);
  EXPECT_EQ(import->IsFixed(), Fixed);
  EXPECT_EQ(stranger->IsFixed(), Unfixed);
  EXPECT_EQ(stranger->IsRigid(), QORBlocRigid_Rigid);
  QORIMove_var(import)->Move(QORMathTransformation(QORMathVector(0, 0, 3)));
  EXPECT_EQ(Heights(), "0 30 73");
  QORIBloc_var source;
  QORBaseUnknown_var element;
  EXPECT_TRUE(QORIPartition_var(own)->IsAPartition(source, element));
  EXPECT_TRUE(source == bloc && element == high);
  EXPECT_FALSE(QORIPartition_var(stranger)->IsAPartition(source, element));
  QORMfPartitionRemove(bloc);
  EXPECT_FALSE(QORIPartition_var(own)->IsAPartition(source, element));
}
