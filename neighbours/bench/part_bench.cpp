// What a large part costs: so many features, in bodies of ten prisms. And what it costs to select a face, an edge or a
// corner and to find it again, in solids of different size.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cmath>
#include <filesystem>
#include <map>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathConstants.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfPropagFactManager.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfSuperBRep.h"
#include "PartKernel/interfaces/selection_codes.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/selection/reference_words.h"
#include "PartKernel/testing/models.h"
#include "features/LifeCycleObject.h"
#include "features/QORICutAndPastable.h"
#include "features/QORIDescendants.h"
#include "features/QORIPersistent.h"
#include "features/journal/Journal.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORCell.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORNamingReference.h"
#include "neighbours/making.h"

namespace {
using Feature = QORISpecObject_var;

struct Part : PartModel {
  QORIPrtPart_var Face() const { return part; }

  Feature Prism(const std::vector<QORMathPoint2D>& corners) {
    QORISketch_var sketch = neighbours::MakeSketch(part, Face()->GetReferencePlanes()[1]);
    QORI2DWFFactory_var draw = sketch;
    for (size_t i = 0; i < corners.size(); ++i) draw->CreateLine(corners[i], corners[(i + 1) % corners.size()]);
    return neighbours::MakeSwept("Pad", sketch);
  }

  Feature part = MakePart();
};

// Made once for each size: most of the time goes into its solids.
struct LargePart : Part {
  static LargePart& Of(benchmark::State& state) {
    static auto& made = *new std::map<int, LargePart>;
    return made.try_emplace(int(state.range(0)), int(state.range(0))).first->second;
  }

  explicit LargePart(int features) {
    for (double y = 0; container->ListMembers("QORISpecObject").Size() < features; y += 20) {
      QORIMechanicalRootFactory_var(container)->CreateTool("");
      prisms.clear();
      for (double x = 0; x < 80; x += 8) prisms.push_back(Prism({{x, y}, {x + 10, y}, {x + 10, y + 10}, {x, y + 10}}));
    }
    part->Update(nullptr);
  }

  // The prisms behind it in its body depend on it.
  void Change(int followers) {
    neighbours::SetParameter(prisms[prisms.size() - 1 - size_t(followers)], "FirstLength", length += 0.01);
    part->Update(nullptr);
  }

  std::vector<Feature> prisms;  // of the last body
  double length = 20;
};

void UpdateOfNothing(benchmark::State& state) {
  auto& model = LargePart::Of(state);
  for (auto _ : state) model.part->Update(nullptr);
}

void UpdateAfterOneChange(benchmark::State& state) {
  auto& model = LargePart::Of(state);
  for (auto _ : state) model.Change(int(state.range(1)));
}

void UndoAndRedoOneChange(benchmark::State& state) {
  auto& model = LargePart::Of(state);
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  model.Change(0);
  journal.Commit();
  for (auto _ : state) {
    journal.Undo(step, step);
    journal.Redo(step, step);
  }
  journal.Forget(step, step);
}

const std::string path = std::filesystem::temp_directory_path() / "bench.QORPart";

void SavePart(benchmark::State& state) {
  auto& model = LargePart::Of(state);
  for (auto _ : state) model.document->Save(path.c_str());
  std::filesystem::remove(path);
}

void LoadPart(benchmark::State& state) {
  LargePart::Of(state).document->Save(path.c_str());
  for (auto _ : state) {
    auto* document = QORDocument::Create(path.c_str());
    document->Load(path.c_str());
    state.PauseTiming();
    document->Close();
    state.ResumeTiming();
  }
  std::filesystem::remove(path);
}

// One body of so many prisms, without their solids: into the clipboard, and from there into the part.
void CopyAndPasteBody(benchmark::State& state) {
  Part model;
  for (int i = 0; i < state.range(0); ++i) model.Prism({{0, 0}, {10, 0}, {10, 10}});
  QORICutAndPastable_var container = model.container;
  for (auto _ : state) {
    QORListValQORBaseUnknown_var boundary{model.Face()->GetMainTool()};
    QORIContainer_var clipboard = container->Extract(boundary, nullptr);
    QORListValQORBaseUnknown_var pasted =
        container->Paste(clipboard->ListMembers(QORIBasicTool::ClassName()), nullptr, nullptr);
    state.PauseTiming();
    for (const QORPathElement_var path : pasted) LifeCycleObject_var(path->GetLeafElement())->remove(0);
    state.ResumeTiming();
  }
}

// So many driving distances, in chains of ten prisms.
struct TiedPart : Part {
  explicit TiedPart(int distances) {
    for (double y = 0; distances > 0; y += 20) {
      QORIMechanicalRootFactory_var(container)->CreateTool("");
      std::vector<Feature> chain;
      for (double x = 0; x < 150; x += 15) chain.push_back(Prism({{x, y}, {x + 10, y}, {x + 10, y + 10}, {x, y + 10}}));
      part->Update(nullptr);
      for (size_t i = 1; i < chain.size() && distances > 0; ++i, --distances)
        QORICstFactory_var(container)->CreateStdConstraint(CstType_Distance, Side(chain[i - 1], 2), Side(chain[i], 4),
                                                           5, QORCstVal_Mode_Constrained);
    }
    part->Update(nullptr);
  }

  // The face that a line of the sketch drew.
  Feature Side(const Feature& prism, int line) {
    QORListValQORISpecObject_var lines = qor::DescendantsOf(prism, QORI2DGeomReport::ClassName());
    Feature sketch = QORI2DWFGeometry_var(lines[line])->GetSketch();
    std::string label = "F(" + std::to_string(QORMfGetDiezele(prism)) + ",0,F(" +
                        std::to_string(QORMfGetDiezele(sketch)) + "," +
                        QORI2DGeomReport_var(lines[line])->GetReportName().Characters() + "))";
    return QORIMfBRepFactory_var(container)->CreateRsurFromLabel(label.c_str(), prism, container);
  }
};

void UpdateOfConstraints(benchmark::State& state) {
  TiedPart model(int(state.range(0)));
  for (auto _ : state) model.part->Update(nullptr);
}

// What the program keeps for good of each change of a length in a part of five features: without undo, and once the
// steps are forgotten.
void MemoryOfOneChange(benchmark::State& state) {
  Part model;
  Feature pad = model.Prism({{0, 0}, {100, 0}, {100, 60}, {0, 60}});
  for (double x : {10., 30., 50., 70.}) model.Prism({{x, 10}, {x + 10, 10}, {x + 10, 20}, {x, 20}});
  auto& journal = features::Journal::Get();
  double length = 20;
  auto change = [&] {
    if (state.range(0)) journal.Begin();
    neighbours::SetParameter(pad, "FirstLength", length += 0.01);
    model.part->Update(nullptr);
    journal.Commit();
  };
  auto used = [&] {
    journal.Forget(0, journal.Begin());
    journal.Abort();
    for (int i = 0; i < 50; ++i) change();
    journal.Forget(0, journal.Begin());
    journal.Abort();
    return double(mallinfo2().uordblks);
  };
  double before = used();
  for (auto _ : state) change();
  state.counters["kB kept"] = (used() - before) / 1000 / double(state.iterations() + 50);
}

// A prism with so many faces, and one of its faces, edges or corners.
struct Selected : Part {
  Selected(benchmark::State& state) {
    std::vector<QORMathPoint2D> corners;
    for (int i = 0, sides = int(state.range(0)) - 2; i < sides; ++i)
      corners.emplace_back(1000 * std::cos(QOR2PI * i / sides), 1000 * std::sin(QOR2PI * i / sides));
    Prism(corners);
    part->Update(nullptr);
    solid = Face()->GetMainToolBody();
    cell = solid->cells(short(state.range(1))).Next();
  }

  QORIBRepAccess_var Select() const {
    return QORMfBRepUtils::GetBRepAccess(cell, QORMfBRepUtils::GetScope(Face()->GetMainToolResult()),
                                         QORMfTopoServices::GetBRepAccessElementType(cell, solid));
  }

  QORBody_var solid;
  QORCell_var cell;
};

void Select(benchmark::State& state) {
  Selected model(state);
  for (auto _ : state) model.Select();
}

void Resolve(benchmark::State& state) {
  Selected model(state);
  Feature reference = QORIFeaturize_var(model.Select())->FeaturizeR();
  for (auto _ : state) {
    reference->MarkForRebuild();
    reference->Update(nullptr);
  }
}

// An edge that stands for so many tangent ones, each of which can take its place.
void RebuildChain(benchmark::State& state) {
  Part model;
  int edges = int(state.range(0));
  std::vector<QORMathPoint2D> corners{{edges * 5., 60}, {0, 60}};
  for (int i = 0; i <= edges; ++i) corners.emplace_back(i * 5., 0);
  model.Prism(corners);
  model.part->Update(nullptr);
  QORIGeometricalElement_var solid = model.Face()->GetMainToolResult();
  QORIMfBRep_var chain;
  for (const QORCell_var& edge : solid->GetBodyResult()->cells(1)) {
    double x1, x2, y1, y2, z1, z2;
    edge->box().GetExtremities(x1, x2, y1, y2, z1, z2);
    if (!chain && x2 - x1 < 6 && y2 < 1 && z1 > 1)
      chain =
          QORIFeaturize_var(QORMfBRepUtils::GetBRepAccess(edge, solid->GetScope(), ElementType::Edge))->FeaturizeR();
  }
  chain->CreateSuperBRep(QORIMfPropagFactManager_var(model.container)->CreatePropagation(strMfTangencyPropagation),
                         MfSBWithMonoBody | MfSBWithAutomaticSecoursInits);
  Feature feature = chain;
  for (auto _ : state) {
    feature->MarkForRebuild();
    feature->Update(nullptr);
  }
  state.counters["edges"] = chain->ListCells(nullptr).Size();
  state.counters["fallbacks"] = QORIMfSuperBRep_var(chain)->GetNbSecours();
}

// As logs and scripts name the face of a prism, between changes of the part and after each.
void WriteReference(benchmark::State& state) {
  auto& model = LargePart::Of(state);
  QORIMfBRep_var face =
      QORIMfBRepFactory_var(model.container)->CreateFsurOnKeyword(model.prisms.back(), MfKeyTop, model.container);
  for (auto _ : state) {
    if (state.range(1)) model.part->SetDisplayName(std::to_string(model.length += 0.01).c_str());
    QORNamingReference* reference = face->GetNamingReference();
    benchmark::DoNotOptimize(reference->PrintableName().GetPrintable());
    reference->Release();
  }
}
}  // namespace

BENCHMARK(UpdateOfNothing)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(UpdateAfterOneChange)->ArgsProduct({{1000, 10000}, {0, 9}})->Unit(benchmark::kMillisecond);
BENCHMARK(UpdateOfConstraints)->Arg(100)->Arg(200)->Unit(benchmark::kMillisecond);
BENCHMARK(UndoAndRedoOneChange)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(MemoryOfOneChange)->ArgName("undo")->Arg(0)->Arg(1)->Iterations(500)->Unit(benchmark::kMillisecond);
BENCHMARK(SavePart)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadPart)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(CopyAndPasteBody)->Arg(500)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(Select)->ArgsProduct({{10, 1000}, {2, 1, 0}})->Unit(benchmark::kMicrosecond);
BENCHMARK(Resolve)->ArgsProduct({{10, 1000}, {2, 1, 0}})->Unit(benchmark::kMicrosecond);
BENCHMARK(RebuildChain)->Arg(80)->Arg(800)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteReference)->ArgNames({"features", "changes"})->ArgsProduct({{1000, 10000}, {0, 1}});
