// Faces, edges and features of one part, taken over by another one in an assembly.
#include <filesystem>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalImportFactory.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "features/QORIPathAccess.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORCell.h"
#include "neighbours/testing/Workpiece.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/services.h"

namespace {
// A holds a plate of 100 x 60 x 10 and stands turned in the assembly, at (100, 0, 0); B is empty and stands at the
// origin.
struct Import : Workpiece {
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

  static std::string BoxOf(const QORGeometry_var& geometry) {
    double low[3], high[3];
    geometry->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
    std::string text;
    for (double value : {low[0], low[1], low[2], high[0], high[1], high[2]})
      text += (text.empty() ? "" : " ") + std::to_string(std::lround(value));
    return text;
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
  QORPathElement_var top = Pick(a, 2, "0 0 10 100 60 10"), active = Path(b, {other});
  ASSERT_TRUE(top);
  Feature import = factory->CreateAssociativeImport(top, "QORIBRepAccess", active);
  ASSERT_TRUE(import);
  EXPECT_EQ(ShownBy(import), "40 0 10 100 100 10");
  EXPECT_EQ(import->GetFather(), QORIPrtPart_var(other)->GetBodyForExternalReferences());
  EXPECT_EQ(factory->CreateAssociativeImport(top, "QORIBRepAccess", active), import);
  QORIMechanicalImport_var linked = import;
  ASSERT_TRUE(linked);
  EXPECT_TRUE(linked->IsResultSynchronized());

  Place(a, 5);
  EXPECT_FALSE(linked->IsResultSynchronized());
  other->Update(nullptr);
  EXPECT_EQ(ShownBy(import), "40 0 15 100 100 15");
  EXPECT_TRUE(other->IsUpToDate(nullptr));
}
