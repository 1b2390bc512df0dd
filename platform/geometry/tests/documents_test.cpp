// Geometry in the container of a document.
#include <filesystem>

#include "NumKit/QORMathBox.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORILinkableObject.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "geometry/QORCylinder.h"
#include "shapes.h"

static QORGeoFactory_var GeometryOf(QORDocument* document) {
  return QORICompoundContainer_var(document->GetCompoundContainer())->GetContainer("ZRKGeom");
}

TEST(GeometryInADocument, IsSavedAndUndoneWithIt) {
  std::string path = std::filesystem::temp_directory_path() / "geometry.TestGeometry";
  QORDocument_var document = QORDocument::Create(path.c_str());
  QORIFactoryOfContainers_var(document->GetCompoundContainer())->CreateContainer("ZRKGeom", "QORGeoFactory", "");
  QORGeoFactory_var factory = GeometryOf(document);
  ASSERT_TRUE(factory);
  EXPECT_TRUE(GeometryOf(document) == factory);

  auto& journal = features::Journal::Get();
  int made = journal.Begin();
  QORBody_var box = qor::CreateBox(factory, {0, 0, 0}, {1, 2, 3});
  journal.Commit();
  EXPECT_EQ(QORDocument::Of(box->factory()), document);
  EXPECT_EQ(QORILinkableObject_var(box)->GetDocument(), document);
  journal.Undo(made, made);
  EXPECT_FALSE(box);
  journal.Redo(made, made);
  ASSERT_TRUE(box);

  int tag = box->tag();
  document->Save(path.c_str());
  document->Close();
  EXPECT_FALSE(box);
  document = QORDocument::Create(path.c_str());
  document->Load(path.c_str());
  QORBody_var loaded = GeometryOf(document)->find(tag);
  ASSERT_TRUE(loaded);
  ExpectNear(loaded->box().GetEndPoint(), {1, 2, 3});
  document->Close();
  std::filesystem::remove(path);
}
