// Faces, edges and features of one part, taken over by another one in an assembly.
#include <filesystem>
#include <random>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/import/factory/QORIMfBodyFactory.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalImportFactory.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/selection/QORREdgeImpl.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "features/LifeCycleObject.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORCell.h"
#include "neighbours/testing/Workpiece.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/services.h"

namespace {
// Edges that are selected as one.
class SeveralEdges : public QORREdgeImpl {
  QOR_CLASS(SeveralEdges, QORREdgeImpl)

  SeveralEdges(QORListValQORBaseUnknown_var cells, QORBody_var body)
      : QORREdgeImpl(nullptr, nullptr, nullptr, {}), edges(cells), body(body) {}

  int IsNull() const override { return 0; }

  using QORREdgeImpl::ResolveCells;

  QORListValQORBaseUnknown_var ResolveCells() override { return edges; }

  QORBody_var GetBody() override { return body; }

  QORListValQORBaseUnknown_var edges;
  QORBody_var body;
};
QOR_REGISTER(SeveralEdges, Implementation, "Test")
QOR_ANSWERS(SeveralEdges, QORIREdge)

// A holds a plate of 100 x 60 x 10 and stands turned in the assembly, at (100, 0, 0); B is empty and stands at the
// origin.
struct Import : Workpiece {
  static constexpr const char* Top = "0 0 10 100 60 10";

  Import() {
    Update();
    QORInit_var(QORBaseUnknown_var(document))->Init(0);
    root = VMKGiveDocRootProduct(QORBaseUnknown_var(document));
    a = Insert(part);
    b = Insert(other);
    Place(a, 0);
  }

  ~Import() override { document->Close(); }

  QORIProduct_var Insert(const Feature& content) {
    return QORIAProduct_var(root)->AddComponent(QORIPrtPart_var(content)->GetRootProduct());
  }

  static void Place(const QORIProduct_var& product, double height) {
    QORMath3x3Matrix turn(QORMathVector(0, 0, 1), M_PI / 2);
    QORIMovable_var(product)->PutAt({turn, QORMathVector(100, 0, height)}, nullptr, 1);
  }

  // From the root down to the object, as one product shows it.
  QORPathElement_var Path(const QORIProduct_var& product, std::initializer_list<QORBaseUnknown_var> below) {
    QORPathElement_var path = qor::Take(new QORPathElement);
    path->AddChildElement(root->GetImpl());
    path->AddChildElement(product->GetImpl());
    for (const QORBaseUnknown_var& object : below) path->AddChildElement(object->GetImpl());
    return path;
  }

  // The face, edge or vertex of the plate that fills this box.
  QORPathElement_var Pick(const QORIProduct_var& product, int dimension, const std::string& box) {
    QORBody_var solid;
    QORIShapeInOutAccess_var(plate)->GetBodyOUT(solid);
    QORMfBRepAccessElementType types[] = {ElementType::Vertex, ElementType::Edge, ElementType::Face};
    for (const QORCell_var& cell : solid->cells(dimension))
      if (BoxOf(cell) == box)
        return Path(product, {part, body, plate,
                              QORMfBRepUtils::GetBRepAccess(cell, QORMfBRepUtils::GetScope(plate), types[dimension])});
    return nullptr;
  }

  Feature Solid() { return body->GetAttribute("ResultOUT")->GetSpecObject(); }

  static std::string BoxOf(const QORGeometry_var& geometry) {
    double low[3], high[3];
    geometry->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
    std::string text;
    for (double value : {low[0], low[1], low[2], high[0], high[1], high[2]})
      text += (text.empty() ? "" : " ") + std::to_string(std::lround(value));
    return text;
  }

  Feature Take(const QORPathElement_var& selection, const char* wanted = "QORIBRepAccess") {
    return factory->CreateAssociativeImport(selection, wanted, Path(b, {other}));
  }

  // Features of all three documents.
  int CountFeatures() const {
    int count = 0;
    for (QORBaseUnknown* one :
         {(QORBaseUnknown*)model.document, (QORBaseUnknown*)empty.document, (QORBaseUnknown*)document})
      for (const char* container : {"QORPrtCont", "QORProdCont"})
        if (QORIContainer_var held = QORICompoundContainer_var(static_cast<QORDocument*>(one)->GetCompoundContainer())
                                         ->GetContainer(container))
          count += held->ListMembers("QORISpecObject").Size();
    return count;
  }

  static std::string ShownBy(const Feature& import) {
    QORBody_var result = import ? QORIGeometricalElement_var(import)->GetBodyResult() : nullptr;
    return result ? BoxOf(result) : "";
  }

  PartModel empty;
  Feature plate = Shape("Pad", Rectangle(0, 0, 100, 60), 10), other = empty.MakePart("Other");
  QORIMechanicalImportFactory_var factory = empty.container;
  std::filesystem::path path =
      std::filesystem::temp_directory_path() / ("imports" + std::to_string(getpid()) + ".QORProduct");
  QORDocument* document = QORDocument::Create(path.c_str(), "QORProduct");
  QORIProduct_var root, a, b;
};
}  // namespace

TEST_F(Import, AFaceFollowsItsPlaceInTheAssembly) {
  QORPathElement_var top = Pick(a, 2, Top);
  Feature import = Take(top);
  ASSERT_TRUE(import);
  EXPECT_EQ(ShownBy(import), "40 0 10 100 100 10");
  EXPECT_NEAR(QORMassProperties3D(QORIGeometricalElement_var(import)->GetBodyResult()).wetArea(), 6000, 1e-6);
  EXPECT_EQ(import->GetFather(), QORIPrtPart_var(other)->GetBodyForExternalReferences());
  EXPECT_EQ(Take(top), import);
  QORIMechanicalImport_var linked = import;
  ASSERT_TRUE(linked);
  EXPECT_TRUE(linked->IsResultSynchronized());

  Place(a, 5);
  EXPECT_FALSE(linked->IsResultSynchronized());
  other->Update(nullptr);
  EXPECT_EQ(ShownBy(import), "40 0 15 100 100 15");
  EXPECT_TRUE(other->IsUpToDate(nullptr));

  auto connectors = [&] { return Feature(root)->GetFeatContainer()->ListMembers("QORIConnector").Size(); };
  EXPECT_EQ(connectors(), 1);
  LifeCycleObject_var(import)->remove(0);
  EXPECT_EQ(connectors(), 0) << "the assembly forgets the way";
}

TEST_F(Import, WhatIsSelectedDecidesWhatIsMade) {
  struct {
    QORPathElement_var selection;
    const char* wanted;
    const char *type, *box;
  } cases[] = {
      {Pick(a, 1, "0 0 10 100 0 10"), "QORIREdge", "HSXGeom", "100 0 10 100 100 10"},
      {Pick(a, 0, "100 60 10 100 60 10"), "QORIBRepAccess", "HSXGeom", "40 100 10 40 100 10"},
      {Path(a, {part, Face()->GetReferencePlanes()[1]}), "QORI3DGeometricalElement", "HSXPlane",
       "-99900 -100000 0 100100 100000 0"},
      {Path(a, {part, body, plate, Solid()}), "QORIAlias", "", ""},
      {Path(a, {part, body, plate, Solid()}), "QORIGeometricalElement", "Solid", "40 0 0 100 100 10"},
  };

  for (auto& [selection, wanted, type, box] : cases) {
    SCOPED_TRACE(wanted);
    Feature import = Take(selection, wanted);
    if (!*type) {
      EXPECT_FALSE(import);
      continue;
    }
    ASSERT_TRUE(import);
    EXPECT_STREQ(import->GetImpl()->IsA(), type);
    EXPECT_EQ(ShownBy(import), box);
  }
}

TEST_F(Import, ABodyBringsItsResult) {
  Feature copy = Take(Path(a, {part, body, plate, Solid()}), "QORIBasicTool");
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->GetFather(), other);
  EXPECT_EQ(copy->GetReference(), body);
  ASSERT_EQ(copy->ListComponents().Size(), 1);
  EXPECT_EQ(ShownBy(copy->ListComponents()[1]), "40 0 0 100 100 10");
  EXPECT_EQ(copy->GetAttribute("ResultOUT")->GetSpecObject(), copy->ListComponents()[1]);
  neighbours::SetParameter(plate, "FirstLength", 20);
  part->Update(nullptr);
  other->Update(nullptr);
  EXPECT_EQ(ShownBy(copy->ListComponents()[1]), "40 0 0 100 100 20");
}

TEST_F(Import, PartsNeverDependOnThemselves) {
  auto refusal = [&](const PartModel& into, const QORPathElement_var& selection, const QORPathElement_var& active) {
    int before = CountFeatures();
    std::string name = "accepted";
    QORIMechanicalImportFactory_var importer = into.container;
    if (QORError* error = qor::Guard([&] { importer->CreateAssociativeImport(selection, "QORIBRepAccess", active); })) {
      name = error->GetKey();
      Flush(error);
    }
    EXPECT_EQ(CountFeatures(), before);
    return name;
  };
  QORIProduct_var again = Insert(part);
  EXPECT_EQ(refusal(model, Pick(again, 2, Top), Path(a, {part})), "MfErrSelfExternalizeImport");
  EXPECT_EQ(refusal(model, Pick(a, 2, Top), nullptr), "MfErrSelfExternalizeImport") << "the part itself is edited";
  EXPECT_EQ(refusal(empty, Path(a, {}), Path(b, {other})), "MfErrImportCreation");
  QORPathElement_var plane = Path(a, {part, Face()->GetReferencePlanes()[1]});
  EXPECT_EQ(refusal(empty, plane, Path(b, {other})), "MfErrImportCreation") << "is no face";
  Feature import = Take(Pick(a, 2, Top));
  EXPECT_EQ(refusal(model, Path(b, {other, import}), Path(a, {part})), "MfErrSelfDescendingImport");
}

TEST_F(Import, AllEdgesOfASelectionStay) {
  QORBody_var solid;
  QORIShapeInOutAccess_var(plate)->GetBodyOUT(solid);
  auto edgesOf = [&](std::initializer_list<std::string> boxes) {
    QORListValQORBaseUnknown_var cells;
    for (const std::string& box : boxes)
      for (const QORCell_var& cell : solid->cells(1))
        if (BoxOf(cell) == box) cells.Append(cell);
    QORIBRepAccess_var selection = qor::Take(qor::Unknown(new SeveralEdges(cells, solid)));
    QORBody_var body = QORIMfBodyFactory_var(empty.container)->CreateBodyFromSubElement(selection, {});
    return std::to_string(body->cells(1).Size()) + " " + std::to_string(body->cells(0).Size());
  };
  const std::string first = "0 0 0 100 0 0", middle = "100 0 0 100 60 0", last = "0 60 0 100 60 0",
                    apart = "0 0 10 100 0 10";
  EXPECT_EQ(edgesOf({middle, first, last}), "3 4");
  EXPECT_EQ(edgesOf({first, apart}), "2 4");
  EXPECT_EQ(edgesOf({first, apart, middle}), "3 5");
  EXPECT_EQ(edgesOf({}), "0 0");
}

TEST_F(Import, IsUndoneOrLeavesNothing) {
  int before = CountFeatures();
  // Outside of an assembly there is no way back to a face.
  EXPECT_EQ(TextOfError<QORMfErrImportCreation>([&] {
              factory->CreateAssociativeImport(Pick(a, 2, Top), "QORIBRepAccess", qor::Take(new QORPathElement(other)));
            }),
            "");
  EXPECT_EQ(CountFeatures(), before);
  EXPECT_FALSE(QORIPrtPart_var(other)->GetBodyForExternalReferences());

  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  Feature import = Take(Pick(a, 2, Top));
  journal.Commit();
  journal.Undo(step, step);
  EXPECT_EQ(CountFeatures(), before);
  journal.Redo(step, step);
  EXPECT_EQ(ShownBy(import), "40 0 10 100 100 10");
  EXPECT_TRUE(QORIMechanicalImport_var(import)->IsResultSynchronized());
}

// The last import of an assembly takes the context of its part along, and nothing else.
TEST_F(Import, GoesAlone) {
  QORPathElement_var plane = qor::Take(new QORPathElement(part)), active = qor::Take(new QORPathElement(other));
  plane->AddChildElement(Face()->GetReferencePlanes()[1]->GetImpl());
  Feature outside = factory->CreateAssociativeImport(plane, "QORI3DGeometricalElement", active);
  QORIProduct_var product = QORIPrtPart_var(other)->GetRootProduct();
  product->DropContext(product->AddContext(b));
  EXPECT_TRUE(QORIMechanicalImport_var(outside)) << "keeps its link";

  LifeCycleObject_var(Take(Pick(a, 2, Top)))->remove(0);
  EXPECT_EQ(product->ContextCount(), 0);
  EXPECT_TRUE(QORIMechanicalImport_var(outside));
  EXPECT_EQ(qor::DescendantsOf(other, "QORIHSXTool").Size(), 1);
}

TEST_F(Import, CopiesKeepNoLink) {
  QORPathElement_var solid = Path(a, {part, body, plate, Solid()}), active = Path(b, {other});
  Feature copy = factory->CreateNonAssociativeImport(solid, "QORIGeometricalElement", active);
  EXPECT_EQ(ShownBy(copy), "40 0 0 100 100 10");
  EXPECT_FALSE(QORIMechanicalImport_var(copy));

  QORIMfInternalImportFactory_var steps = empty.container;
  int before = CountFeatures();
  EXPECT_EQ(BoxOf(steps->CreateTemporaryBody(solid, active)), "40 0 0 100 100 10");
  EXPECT_EQ(BoxOf(steps->CreateTemporaryBody(Pick(a, 2, Top), active)), "40 0 10 100 100 10");
  EXPECT_FALSE(steps->CreateTemporaryBody(Path(a, {}), active));
  EXPECT_EQ(CountFeatures(), before);
}

// A part that takes something over moves with the product it comes from: it is split into what is its own, and what
// comes from there.
TEST_F(Import, IsAnAncestryForTheSolver) {
  EXPECT_EQ(QORIAncestry_var(other)->GetAncestry().Size(), 0);
  EXPECT_FALSE(QORIPartition_var(other));
  QORIMechanicalImport_var import = Take(Pick(a, 2, Top)), edge = Take(Pick(a, 1, "0 0 10 100 0 10"), "QORIREdge");
  QORListValQORBaseUnknown_var relays{import->GetRelayFeature(), edge->GetRelayFeature()};
  EXPECT_EQ(QORIAncestry_var(other)->GetAncestry(), relays);
  EXPECT_EQ(import->GetSourceProduct(), a);

  QORIPartition_var partition = other;
  ASSERT_TRUE(partition);
  QORMfMovableAncestryFlag = 1;
  QORListValQORIBloc_var blocs, again;
  partition->GetPartition(other, blocs);
  partition->GetPartition(other, again);
  QORMfMovableAncestryFlag = 0;
  ASSERT_EQ(blocs.Size(), 3);
  EXPECT_EQ(blocs, again);
  EXPECT_EQ(blocs[2], blocs[3]) << "both come from one product";
  EXPECT_EQ(partition->GetSubAncestry(blocs[2]), relays);
  partition->ResetPartition();
}

// Whatever happens to the source and to the imports: those with a link show what their source shows, the others what
// they showed last, and undo and redo lead back to the same.
struct RandomImports : Import, testing::WithParamInterface<int> {
  struct Source {
    int height = 10, place = 0, tower = 0;  // a tower stands on the plate in some steps
  };

  struct Step {
    int number;
    std::string before, after;
    Source source;  // on the other side of the step
  };

  int Any(int end) { return int(random() % end); }

  QORListValQORISpecObject_var Linked() { return qor::DescendantsOf(other, "QORIMechanicalImport"); }

  std::string See() {
    std::string text;
    for (const Feature& element : qor::DescendantsOf(other, "QORI3DGeometricalElement")) {
      if (element->GetFather() == other) continue;
      QORISpecAttribute_var link = element->GetAttribute("FromExternalSpecification");
      Feature input = link ? link->GetSpecObject() : nullptr;
      Feature target = input ? input->GetAttribute("PrdInput")->GetSpecObject() : nullptr;
      text += element->GetName().ToUtf8() + " " + ShownBy(element) + " of " +
              (target ? target->GetName().ToUtf8() : "nothing") + "\n";
    }
    return text;
  }

  // Without the assembly, as a paste does it.
  Feature TakeOutside(const char* wanted) {
    QORPathElement_var solid = qor::Take(new QORPathElement(part)), active = qor::Take(new QORPathElement(other));
    for (const Feature& object : {body, plate, plateSolid}) solid->AddChildElement(object->GetImpl());
    return factory->CreateAssociativeImport(solid, wanted, active);
  }

  void TakeAny() {
    std::string top = std::to_string(now.height);
    QORPathElement_var solid = Path(a, {part, body, plate, plateSolid});
    switch (Any(6)) {
      case 0:
        return Name(Take(Pick(a, 2, "0 0 " + top + " 100 60 " + top)), "face");
      case 1:
        return Name(Take(Pick(a, 1, "0 0 " + top + " 100 0 " + top), "QORIREdge"), "edge");
      case 2:
        return Name(Take(solid, "QORIGeometricalElement"), "solid");
      case 3:
        return Name(Take(solid, "QORIBasicTool")->ListComponents()[1], "body");
      case 4:
        return Name(TakeOutside("QORIGeometricalElement"), "fixed solid");
      case 5:
        return Name(TakeOutside("QORIBasicTool")->ListComponents()[1], "fixed body");
    }
  }

  // What was taken before keeps its name.
  static void Name(const Feature& import, const char* name) {
    static const std::string names = "face edge fixed solid fixed body";
    if (names.find(import->GetName().ToUtf8()) == names.npos) import->SetName(name);
  }

  std::string Expected(const std::string& name) const {
    int low = now.place, high = low + now.height, end = std::max(now.height, now.tower);
    auto box = [](const char* x, int z1, const char* y, int z2) {
      return x + std::to_string(z1) + y + std::to_string(z2);
    };
    if (name == "face") return box("40 0 ", high, " 100 100 ", high);
    if (name == "edge") return box("100 0 ", high, " 100 100 ", high);
    if (name == "solid") return box("40 0 ", low, " 100 100 ", high);
    if (name == "body") return box("40 0 ", low, " 100 100 ", low + end);
    return box("0 0 ", 0, " 100 60 ", name == "fixed solid" ? now.height : end);
  }

  void Act() {
    QORListValQORISpecObject_var linked = Linked();
    Feature import = linked.Size() ? linked[1 + Any(linked.Size())] : nullptr;
    int action = Any(8);
    if (action == 0) neighbours::SetParameter(plate, "FirstLength", now.height = 5 + Any(20));
    if (action == 1) Place(a, now.place = Any(30));
    if (action == 2 && !now.tower) Shape("Pad", Rectangle(0, 0, 10, 10), now.tower = 40);
    if (action == 3 && import) QORIMechanicalImport_var(import)->BreakLink();
    if (action == 4 && import) LifeCycleObject_var(import)->remove(0);
    if (action > 4) TakeAny();
  }

  void Do() {
    auto& journal = features::Journal::Get();
    Step step{journal.Begin(), See(), "", now};
    Act();
    part->Update(nullptr);
    bool isUpdated = Any(3);
    if (isUpdated) other->Update(nullptr);
    journal.Commit();
    step.after = See();
    done.push_back(step);
    undone.clear();
    for (const Feature& import : Linked()) {  // trees ask between steps, too
      bool isSynchronized = QORIMechanicalImport_var(import)->IsResultSynchronized();
      if (!isUpdated) continue;
      EXPECT_TRUE(isSynchronized);
      EXPECT_EQ(ShownBy(import), Expected(import->GetName().ToUtf8()));
    }
  }

  void Turn(std::vector<Step>& from, std::vector<Step>& to, void (features::Journal::*turn)(int, int),
            std::string Step::*seen) {
    if (from.empty()) return;
    to.push_back(from.back());
    from.pop_back();
    Step& step = to.back();
    (features::Journal::Get().*turn)(step.number, step.number);
    EXPECT_EQ(See(), step.*seen);
    std::swap(now, step.source);
  }

  std::mt19937 random{unsigned(GetParam())};
  Source now;
  Feature plateSolid = Solid();
  std::vector<Step> done, undone;
};

TEST_P(RandomImports, FollowTheirSource) {
  for (int i = 0; i < 40 && !HasFailure(); ++i) {
    SCOPED_TRACE(i);
    int choice = Any(5);
    if (choice == 0)
      Turn(done, undone, &features::Journal::Undo, &Step::before);
    else if (choice == 1)
      Turn(undone, done, &features::Journal::Redo, &Step::after);
    else
      Do();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomImports, testing::Values(1, 2, 36));
