#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <memory>

#include "features/LifeCycleObject.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIConnectable.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORINamingContext.h"
#include "features/QORIPathAccess.h"
#include "features/QORIPersistent.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORExtensionAdapter.h"
#include "features/journal/Journal.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "features/startups.h"
#include "geometry/QORPoint.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORIParmPublisher.h"
#include "products/QORIAProduct.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/QORIConnector.h"
#include "products/QORIMovable.h"
#include "products/QORIMove.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIPrdCtxShape.h"
#include "products/QORIPrdProperties.h"
#include "products/QORPrdDragNotification.h"
#include "products/services.h"
#include "scripting/ExecutionLog.h"
#include "system/errors.h"

namespace {
// A part for products to hold: a point at (1, 0, 0) with one face that only its identifier leads to.
const qor::CatalogBuilder parts("ProductTest.feat", [](const QORIContainer_var& catalog) {
  CreateStartUp("TestPart", "TestPart", "QORISpecObject", catalog, "", nullptr);
});

class TestFace : public QORExtensionAdapter {
  QOR_CLASS(TestFace, QORExtensionAdapter)

  void GetIdentifier(_SEQUENCE_octet& identifier, unsigned char) override { identifier = {7}; }
};
QOR_REGISTER(TestFace, Implementation, "Test")
QOR_ANSWERS(TestFace, QORILinkableObject)

int contextsLost = 0;

class PartExt : public qor::Answers<qor::Object, QORPoint, QORINamingContext, QORIPrdCtxShape> {
  QOR_CLASS(PartExt, QORBaseUnknown)

  QORMathPoint GetPoint() override { return {1, 0, 0}; }

  int GetContextKind() override { return 0; }

  QORBaseUnknown* ResolveConnector(const _SEQUENCE_octet& identifier, int, const char* interfaceName) override {
    return identifier == _SEQUENCE_octet{7} ? face->QueryInterface(interfaceName) : nullptr;
  }

  QORListValQORBaseUnknown_var ListConnectors() override { return {}; }

  int CountConnectors() override { return 1; }

  _SEQUENCE_octet GetContextName() override { return {}; }

  bool IsComplete() override { return true; }

  bool IsReadable() override { return true; }

  int RemoveContext() override {
    ++contextsLost;
    return 0;
  }

  QORBaseUnknown_var face = qor::Take(qor::Unknown(new TestFace));
};
QOR_REGISTER(PartExt, DataExtension, "Test", "TestPart")
QOR_ANSWERS(PartExt, QORPoint)
QOR_ANSWERS(PartExt, QORINamingContext)
QOR_ANSWERS(PartExt, QORIPrdCtxShape)

QORMathTransformation Shift(double x, double y = 0, double z = 0) {
  return QORMathTransformation(QORMathVector(x, y, z));
}

QORMathTransformation Turn(double radians) { return {QORMath3x3Matrix(QORMathVector(0, 0, 1), radians), {}}; }

testing::AssertionResult Near(const QORMathTransformation& a, const QORMathTransformation& b) {
  double x[12], y[12];
  a.GetCoef(x, 12);
  b.GetCoef(y, 12);
  for (int i = 0; i < 12; ++i)
    if (std::abs(x[i] - y[i]) > 1e-9)
      return testing::AssertionFailure() << "coefficient " << i << ": " << x[i] << " and " << y[i];
  return testing::AssertionSuccess();
}

struct ProductTest : testing::Test {
  // A document of products with one root.
  QORIProduct_var NewAssembly(const std::string& name) {
    auto* document = QORDocument::Create((folder / (name + ".QORProduct")).string(), "QORProduct");
    documents.push_back(document);
    QORInit_var(document)->Init(0);
    return VMKGiveDocRootProduct(document);
  }

  // One that holds a part and its product, as the modeler makes it.
  QORIProduct_var NewPart(const std::string& name) {
    auto* document = QORDocument::Create((folder / (name + ".TestPartDoc")).string(), "TestPartDoc");
    documents.push_back(document);
    QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
    QORIContainer_var container = factory->CreateContainer("QORProdCont", "QORIContainer", "QORFeatCont"),
                      features = factory->CreateContainer("TestCont", "QORIContainer", "QORFeatCont");
    PrdInitContainerForPrdStructure(container);
    QORICatalogManager_var(features)->OpenCatalog("ProductTest.feat", "QORIContainer");
    QORISpecObject_var part = qor::Take(
        FindStartUp("QORISpecObject", "TestPart", "TestPart", features)->Instanciate(name.c_str(), features, 0));
    auto product = QORIAsmPiecesFactory_var(container)->CreateProduct(name, 1, nullptr);
    QORBaseUnknown_var out;
    EXPECT_EQ(product->AttachContent(part, "", out, 1), 0);
    QORIProperty_var(product)->define_property("FromQORPart", short(1));
    product->SetInstanceName(name);
    return product;
  }

  QORIProduct_var Reload(const QORIProduct_var& product) {
    QORDocument_var document = QORILinkableObject_var(product)->GetDocument();
    std::string path = document->GetStorageName().ToUtf8(), type = document->IsA();
    QORIPersistent_var(document)->Save();
    document->Close();
    documents.push_back(QORDocument::Create(path.c_str(), type.c_str()));
    QORIPersistent_var(documents.back())->Load(path.c_str(), 0);
    if (QORInit_var init = documents.back()) {
      init->Init(0);
      return VMKGiveDocRootProduct(documents.back());
    }
    QORIContainer_var container =
        QORICompoundContainer_var(documents.back()->GetCompoundContainer())->GetContainer("QORProdCont");
    return container->ListMembers("QORIProduct")[1];
  }

  void SetUp() override {
    std::string pattern = (std::filesystem::temp_directory_path() / "products.XXXXXX").string();
    folder = mkdtemp(pattern.data());
  }

  void TearDown() override {
    for (auto& document : documents) document->Close();
    documents.clear();
    std::filesystem::remove_all(folder);
  }

  std::filesystem::path folder;
  std::vector<QORDocument_var> documents;
};

QORListValQORBaseUnknown_var Below(const QORIProduct_var& product) { return QORIAProduct_var(product)->ListProducts(); }

QORIProduct_var Add(const QORIProduct_var& father, const QORIProduct_var& reference) {
  return QORIAProduct_var(father)->AddComponent(reference);
}

void Put(const QORIProduct_var& product, const QORMathTransformation& place) {
  EXPECT_EQ(QORIMovable_var(product)->PutAt(place, nullptr, 1), 0);
}

QORMathTransformation PlaceOf(const QORIProduct_var& product) { return QORIMovable_var(product)->WorldPlace(); }

QORMathTransformation PlaceIn(const QORIProduct_var& product, const QORIProduct_var& context) {
  int status = -1;
  auto place = QORIMovable_var(product)->PlaceIn(context, status, 1);
  EXPECT_EQ(status, 0);
  return place;
}
}  // namespace

TEST_F(ProductTest, PartHasOneProductThatSurvivesUndoAndSaving) {
  QORIProduct_var product = NewPart("Lever");
  EXPECT_EQ(product->GetIdentifierText(), "Lever");
  EXPECT_EQ(QORISpecObject_var(product)->GetName(), "Lever");
  EXPECT_EQ(QORISpecObject_var(product->ContentOf(0))->GetName(), "Lever");
  EXPECT_EQ(product->ReferenceOf(), product);
  EXPECT_FALSE(product->FatherOf());
  EXPECT_EQ(Below(product).Size(), 0);
  EXPECT_EQ(QORIMovable_var(product)->PutAt(Shift(1), nullptr, 1), E_FAIL) << "a root has no place";

  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  product->SetIdentifierText("L-100");
  product->SetRevision("B");
  product->AddShape("fgr", "/shapes/lever.fgr", "", 1);
  journal.Commit();
  journal.Undo(step, step);
  EXPECT_EQ(product->GetIdentifierText(), "Lever");
  EXPECT_EQ(product->ListShapes().Size(), 0);
  journal.Redo(step, step);

  product = Reload(product);
  EXPECT_EQ(product->GetIdentifierText(), "L-100");
  EXPECT_EQ(product->GetRevision(), "B");
  EXPECT_EQ(product->GetDefinition(), "");
  ASSERT_EQ(product->ListShapes().Size(), 1);
  EXPECT_EQ(product->ListShapes()[1], "/shapes/lever.fgr");
  EXPECT_TRUE(QORIProperty_var(product)->is_property_defined("FromQORPart"));
  EXPECT_EQ(QORISpecObject_var(product->ContentOf(0))->GetType(), "TestPart");
}

TEST_F(ProductTest, ShapesFollowTheirAssemblyIntoAnotherFolder) {
  namespace fs = std::filesystem;
  fs::create_directories(folder / "old");
  std::ofstream(folder / "old/lever.fgr") << "shape";
  QORIProduct_var product = NewAssembly("old/Machine");
  for (fs::path shape : {folder / "old/lever.fgr", fs::path("/shapes/lever.fgr")})
    product->AddShape("fgr", shape.string(), "", 1);
  QORIPersistent_var(documents.back())->Save();
  documents.back()->Close();
  fs::rename(folder / "old", folder / "new");
  std::string moved = folder / "new/Machine.QORProduct";
  documents.back() = QORDocument::Create(moved.c_str(), "QORProduct");
  QORIPersistent_var(documents.back())->Load(moved.c_str(), 0);
  QORInit_var(documents.back())->Init(0);
  QORListValQORUnicodeString shapes = VMKGiveDocRootProduct(documents.back())->ListShapes();
  ASSERT_EQ(shapes.Size(), 2);
  EXPECT_EQ(shapes[1], fs::canonical(folder / "new/lever.fgr").string());
  EXPECT_EQ(shapes[2], "/shapes/lever.fgr");
}

// A car with two axles, each with two wheels.
struct CarTest : ProductTest {
  void SetUp() override {
    ProductTest::SetUp();
    car = NewAssembly("Car");
    front = QORIAProduct_var(car)->AddNewProduct("Axle");
    rear = Add(car, front);
    left = QORIAProduct_var(front)->AddNewProduct("Wheel");
    right = Add(front, left);
    Put(front, Shift(2000));
    Put(rear, Turn(M_PI));
    Put(left, Shift(2000, 700));
  }

  QORIProduct_var car, front, rear, left, right;
};

TEST_F(CarTest, PlacesInTheTreeAreObjectsOfTheirOwnAndShareTheirComponent) {
  EXPECT_EQ(front->GetInstanceName(), "Axle.1");
  EXPECT_EQ(rear->GetInstanceName(), "Axle.2");
  EXPECT_EQ(front->ReferenceOf(), rear->ReferenceOf());
  EXPECT_EQ(Below(car)[1], front);
  EXPECT_EQ(Below(front)[1], left) << "the same place gives the same object";

  QORIProduct_var rearLeft = Below(rear)[1];
  EXPECT_NE(rearLeft, left);
  EXPECT_EQ(rearLeft->ComponentIn(rear->ReferenceOf()), left->ComponentIn(front->ReferenceOf()));
  EXPECT_FALSE(rearLeft->ComponentIn(car));
  EXPECT_EQ(rearLeft->FatherOf(), rear);
  EXPECT_EQ(QORISpecObject_var(rearLeft)->GetFather(), rear);
  EXPECT_EQ(left->InstanceUnder(car), left);
  EXPECT_EQ(rearLeft->ComponentIn(rear->ReferenceOf())->InstanceUnder(car), left) << "the first in the tree";

  QORISpecObject_var(rearLeft)->SetName("Big one");
  EXPECT_EQ(left->GetInstanceName(), "Big one");
  EXPECT_TRUE(Near(PlaceOf(left), Shift(2000, 700)));
  EXPECT_TRUE(Near(PlaceOf(rearLeft), Turn(M_PI) * Shift(0, 700)));
  EXPECT_TRUE(Near(PlaceIn(left, rearLeft) * PlaceIn(rearLeft, left), {}));

  std::unique_ptr<QORPathElement> path(QORIPathAccess_var(rearLeft)->GetPathElement());
  ASSERT_EQ(path->Size(), 3);
  EXPECT_EQ(path->GetTopElement(), car->GetImpl());
  EXPECT_TRUE(Near(ComputeTransfo(*path), PlaceOf(rearLeft)));
  EXPECT_EQ(QORProdListAllVisualizableInstances(left).Size(), 4);

  LifeCycleObject_var(rearLeft)->remove(0);
  EXPECT_EQ(Below(front).Size(), 1);
  EXPECT_TRUE(left->IsNull());
}

TEST_F(CarTest, AddingIsUndoneAndReferencesAreFoundByName) {
  QORIContainer_var container = QORISpecObject_var(car)->GetFeatContainer();
  auto find = [&](const char* name) { return FindStartUp("QORIAProduct", name, "", container); };
  EXPECT_EQ(find("ASMPRODUCTWheel"), left->ReferenceOf());

  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  QORIProduct_var engine = QORIAProduct_var(car)->AddNewProduct("Engine");
  journal.Commit();
  EXPECT_EQ(Below(car).Size(), 3);
  journal.Undo(step, step);
  EXPECT_EQ(Below(car).Size(), 2);
  EXPECT_FALSE(find("ASMPRODUCTEngine"));
  journal.Redo(step, step);
  EXPECT_EQ(Below(car)[3], engine);
}

TEST_F(CarTest, MovesAreToldEverywhereAndTurnedBack) {
  struct Listener : QOREventSubscriber {
    void Hear(const char*, void*, QORNotification* notice, void*, long) {
      if (auto* change = dynamic_cast<QORModify*>(notice)) moved.Append(change->GetObject());
    }

    QORListValQORBaseUnknown_var moved;
  } listener;

  QORIProduct_var rearLeft = Below(rear)[1];
  for (auto& product : {left, rearLeft})
    listener.AddCallback(QORIModelEvents_var(product)->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
                         &Listener::Hear);

  auto& journal = features::Journal::Get();
  int step = journal.Begin(), status = -1;
  QORIMovable_var(rearLeft)->MoveBy(Shift(0, 50), nullptr, status, 1);
  journal.Commit();
  EXPECT_EQ(status, 0);
  EXPECT_TRUE(Near(PlaceOf(left), Shift(2000, 650))) << "the rear axle looks the other way";
  EXPECT_EQ(listener.moved.Size(), 2);
  journal.Undo(step, step);
  EXPECT_TRUE(Near(PlaceOf(left), Shift(2000, 700)));

  QORIMovable_var(left)->MoveBy(Shift(0, 50), QORIMovable_var(rear), status, 1);
  EXPECT_TRUE(Near(PlaceOf(left), Shift(2000, 650))) << "seen from the rear axle";

  // Nothing could bring it back from there.
  for (const QORMathTransformation& lost : {Shift(std::nan("")), QORMathTransformation(QORMath3x3Matrix(1, 1, 0), {})})
    EXPECT_EQ(QORIMovable_var(left)->PutAt(lost, nullptr, 1), E_INVALIDARG);
  EXPECT_TRUE(Near(PlaceOf(left), Shift(2000, 650)));
}

TEST_F(CarTest, NothingHoldsItself) {
  EXPECT_EQ(PrdTestCycle(car, left, 1), 1);
  EXPECT_EQ(PrdTestCycle(left, left, 1), 1);
  EXPECT_EQ(PrdTestCycle(left, car, 1), 0);
  EXPECT_FALSE(Add(left, car));
  EXPECT_FALSE(Add(left, front));
  EXPECT_EQ(Below(left).Size(), 0);
}

// Somebody copied the file of an assembly over that of its component.
TEST_F(ProductTest, FilesThatContainThemselvesOrNothingAreRefused) {
  Add(NewAssembly("Car"), NewAssembly("Wheel"));
  for (auto& document : documents) QORIPersistent_var(document)->Save();
  for (auto& document : documents) document->Close();
  std::string car = folder / "Car.QORProduct", wheel = folder / "Wheel.QORProduct";
  std::filesystem::copy(car, wheel, std::filesystem::copy_options::overwrite_existing);

  auto open = [this](const std::string& file) {
    documents.push_back(QORDocument::Create(file));
    QORIPersistent_var(documents.back())->Load(file.c_str(), 0);
    QORError* error = qor::Guard([&] { QORInit_var(documents.back())->Init(0); });
    std::string told = error ? error->GetNLSMessage().ToUtf8() : "";
    Flush(error);
    return told;
  };
  EXPECT_THAT(open(wheel), testing::EndsWith("cannot be read, since it contains itself."));
  documents.back()->Close();
  EXPECT_EQ(open(car), "") << "only the wheel is missing";
  EXPECT_EQ(Below(VMKGiveDocRootProduct(documents.back())).Size(), 1);
  EXPECT_EQ(PrdListMissingFiles(documents.back()), std::vector{std::filesystem::canonical(wheel).string()});

  QORIDocRoots_var(documents.back())->FeedDocRoots(nullptr);
  QORIPersistent_var(documents.back())->Save();
  documents.back()->Close();
  EXPECT_THAT(open(car), testing::EndsWith("is damaged."));
}

// A damaged file may list anything as a component.
TEST_F(CarTest, WhatIsNoProductIsNoComponent) {
  QORIConnector_var connector = rear->MakeConnector(NewPart("Lever")->ContentOf(0), nullptr);
  const int count = PrdListForUpdate(car).Size();
  QORISpecObject_var(car)->GetAttribute("Components")->SetSpecObject(connector, 3);
  EXPECT_GE(PrdListForUpdate(car).Size(), count);
  PrdIsUpToDate(car);
  EXPECT_EQ(Below(car).Size(), 2);
}

TEST_F(CarTest, PropertiesBelongToTheReferenceExceptTheLook) {
  QORIProperty_var front(this->front), rear(this->rear), reference(this->front->ReferenceOf());
  front->define_property("FromQORPart", short(1));
  front->define_property("MeshVisuAttr", 5ul);
  EXPECT_TRUE(rear->is_property_defined("FromQORPart") && reference->is_property_defined("FromQORPart"));
  EXPECT_TRUE(QORIProperty_var(QORISpecObject_var(this->rear)->GetStartUp())->is_property_defined("FromQORPart"));
  EXPECT_FALSE(rear->is_property_defined("MeshVisuAttr") || reference->is_property_defined("MeshVisuAttr"));
  EXPECT_EQ(front->get_all_properties().Size(), 2);
}

TEST_F(CarTest, PartsOfOtherDocumentsComeBackWithTheAssembly) {
  QORIProduct_var lever = NewPart("Lever"), first = Add(car, lever), second = Add(front, lever);
  EXPECT_EQ(first->ReferenceOf(), lever);
  EXPECT_TRUE(QORIProperty_var(QORISpecObject_var(first)->GetStartUp())->is_property_defined("FromQORPart"));
  Put(second, Shift(5));
  QORIPersistent_var(QORILinkableObject_var(lever)->GetDocument())->Save();

  car = Reload(car);
  ASSERT_EQ(Below(car).Size(), 3);
  first = Below(car)[3];
  second = Below(Below(car)[1])[3];
  EXPECT_EQ(first->ReferenceOf(), lever);
  EXPECT_TRUE(Near(PlaceOf(second), Shift(5)));
  EXPECT_EQ(QORISpecObject_var(first->ContentOf(0))->GetName(), "Lever");

  documents[1]->Close();
  EXPECT_EQ(first->GetIdentifierText(), "Lever") << "opened again on demand";
}

TEST_F(CarTest, ConnectorsLeadThroughOnePlaceInTheTree) {
  QORIProduct_var lever = NewPart("Lever");
  Put(Add(front, lever), Shift(2000, 0, 3));
  QORIProduct_var rearLever = Below(rear)[3];
  QORISpecObject_var part = lever->ContentOf(0);
  QORIConnector_var connector = rearLever->MakeConnector(part, nullptr);
  EXPECT_EQ(QORISpecObject_var(connector)->GetFather(), rear);
  EXPECT_EQ(connector->GiveAssociatedConnectable(), rearLever);
  EXPECT_EQ(connector->GiveReferenceObject(), part);
  std::unique_ptr<QORMathTransformation> context(connector->GiveContext());
  EXPECT_TRUE(Near(*context, PlaceOf(rearLever)));
  QORPoint_var point = connector->Evaluate("QORPoint", &*context)[1];
  EXPECT_NEAR(point->GetPoint().GetX(), -1, 1e-9);
  EXPECT_EQ(connector->Evaluate("QORISpecObject", &*context)[1], part);
  EXPECT_EQ(connector->Evaluate("QORIAProduct", &*context).Size(), 0);

  ASSERT_EQ(QORIMove_var(connector)->GetMovable().Size(), 1);
  EXPECT_EQ(QORIMove_var(connector)->GetMovable()[1], rear);
  QORIMove_var(connector)->Move(Shift(10));
  EXPECT_TRUE(Near(PlaceOf(rear), Shift(10) * Turn(M_PI)));

  QORILinkableObject_var face = qor::Take(QORINamingContext_var(part)->ResolveConnector({7}, 0, "QORILinkableObject"));
  EXPECT_EQ(rear->MakeConnector(face, connector), connector);
  EXPECT_EQ(connector->GiveAssociatedConnectable(), rear);
  EXPECT_FALSE(connector->GiveReferenceObject()) << "an axle has no part";
  rearLever->MakeConnector(face, connector);
  EXPECT_EQ(connector->GiveReferenceObject(), face);
}

TEST_F(CarTest, ContextsAreNumberedAndHoldTheirInputs) {
  QORIProduct_var lever = NewPart("Lever"), instance = Add(front, lever);
  EXPECT_EQ(lever->CurrentContext(), 0);
  EXPECT_EQ(lever->AddContext(instance), 1);
  EXPECT_EQ(lever->CurrentContext(), 1);
  EXPECT_EQ(instance->ContextCount(), 1);
  EXPECT_EQ(lever->ContextInstance(1), instance);
  EXPECT_FALSE(lever->ContextInstance(2));
  EXPECT_FALSE(PrdGetExternalContextName(lever, 1).empty());

  QORIPrdContextInput_var input;
  QORIAsmPiecesFactory_var factory = QORISpecObject_var(lever)->GetFeatContainer();
  ASSERT_EQ(factory->CreateProductInput(input), 0);
  QORIConnector_var connector;
  EXPECT_EQ(input->GetConnector(connector), E_FAIL);
  EXPECT_LT(input->LinkTo(nullptr), 0);
  EXPECT_EQ(input->LinkTo(left->MakeConnector(QORILinkableObject_var(left), nullptr)), 0);
  EXPECT_EQ(input->GetConnector(connector), S_OK);
  EXPECT_EQ(connector->GiveAssociatedConnectable(), left);

  EXPECT_LT(lever->AddContextInput(input, 2), 0);
  EXPECT_EQ(lever->AddContextInput(input, 1), 0);
  EXPECT_EQ(lever->ListContextInputs(1).Size(), 1);
  EXPECT_EQ(lever->RemoveContextInput(input, 1), 0);
  EXPECT_TRUE(!connector) << "nobody needs it any more";
  EXPECT_LT(lever->RemoveContextInput(input, 1), 0);
  EXPECT_EQ(lever->ListContextInputs(1).Size(), 0);
  contextsLost = 0;
  EXPECT_EQ(lever->DropContext(1), 0);
  EXPECT_EQ(lever->CurrentContext(), 0);
  EXPECT_EQ(contextsLost, 1);
}

TEST_F(CarTest, ContextInputsNoticeMovesAndLosses) {
  QORIProduct_var lever = NewPart("Lever"), instance = Add(front, lever);
  lever->AddContext(instance);
  QORIPrdContextInput_var link;
  QORIAsmPiecesFactory_var(QORISpecObject_var(lever)->GetFeatContainer())->CreateProductInput(link);
  lever->AddContextInput(link, 1);
  QORIProduct_var disc = Add(front, NewPart("Disc"));
  QORISpecObject_var input = link, target = disc->ContentOf(0);
  link->LinkTo(disc->MakeConnector(target, nullptr));
  auto notices = [&](auto change) {
    input->Update(nullptr);
    bool before = input->IsUpToDate(nullptr) != 0;
    change();
    return before && !input->IsUpToDate(nullptr);
  };
  auto move = [](const QORIProduct_var& product) { QORIMovable_var(product)->PutAt(Shift(0, 0, 7), nullptr, 1); };
  EXPECT_TRUE(notices([&] { move(disc); }));
  EXPECT_TRUE(notices([&] { move(instance); }));
  EXPECT_FALSE(notices([&] { move(left); }));
  EXPECT_FALSE(notices([&] { move(front); }));
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  EXPECT_TRUE(notices([&] { LifeCycleObject_var(disc)->remove(0); })) << "what it shows lives on in its own document";
  journal.Commit();
  journal.Undo(step, step);
  EXPECT_TRUE(notices([&] { LifeCycleObject_var(target)->remove(0); }));
}

TEST_F(CarTest, DraggingIsKnownToAllInstances) {
  auto tell = [&](auto notice) { QORPrdGetRootEventDispatcher()->DispatchCallbacks(notice.ClassName(), &notice); };
  tell(QORPrdBeginDragNotification(front));
  EXPECT_EQ(rear->IsBeingDragged(), 1);
  EXPECT_EQ(front->ReferenceOf()->IsBeingDragged(), 1);
  EXPECT_EQ(left->IsBeingDragged(), 0);
  tell(QORPrdEndDragNotification(front));
  EXPECT_EQ(rear->IsBeingDragged(), 0);
}

TEST_F(CarTest, ParametersAndMovesInScripts) {
  QORIParmPublisher_var set = QORIPrdProperties_var(front)->GetParameterSet();
  ASSERT_TRUE(set);
  EXPECT_EQ(QORIPrdProperties_var(rear)->GetParameterSet(), set);

  qor::ExecutionLog::Start();
  SetMoveJournaling(QORIMovable_var(front), Shift(0, 0, 9));
  qor::ExecutionLog::Stop();
  EXPECT_TRUE(Near(PlaceOf(front), Shift(2000))) << "noted, not made";
  EXPECT_EQ(qor::ExecutionLog::Replay(qor::ExecutionLog::Text(), car), "");
  EXPECT_TRUE(Near(PlaceOf(front), Shift(2000, 0, 9)));
}

TEST(Products, DriftedRotationsAreMadeExact) {
  QORMathTransformation turned = Turn(0.3), drifted = turned;
  drifted.SetMatrix(turned.GetMatrix() * 1.0001);
  EXPECT_FALSE(drifted.IsIsometry());
  EXPECT_TRUE(PrdNormalizeMatrix(drifted).IsIsometry());
  EXPECT_TRUE(Near(PrdNormalizeMatrix(drifted), turned));
}
