#include "features/notices/graphic_properties.h"

#include "features/QORIProperty.h"
#include "features/tests/DocumentTest.h"

using GraphicPropertiesTest = DocumentTest;

TEST_F(GraphicPropertiesTest, AreKeptOnTheFeature) {
  auto* document = NewDocument("a.TestPlan");
  auto wall = New(Container(document), "Wall", "Wall"), copy = New(Container(document), "Wall");
  QORIMeshGraphicProperties_var mesh = wall;
  QORILineicGraphicProperties_var line = wall;
  QORIGraphicProperties_var shown = wall;
  auto color = [](auto& properties) {
    int r = 0, g = 0, b = 0;
    properties->GetColor(r, g, b);
    return r << 16 | g << 8 | b;
  };
  // Without values: white, opaque, thin solid lines, shown, and can be picked.
  EXPECT_FALSE(IsMeshPropertyDefined(wall));
  EXPECT_EQ(color(mesh), 0xFFFFFF);
  EXPECT_EQ(mesh->GetOpacity(), 255);
  EXPECT_EQ(line->GetLineType(), 1);
  EXPECT_EQ(line->GetThickness(), 1);
  EXPECT_EQ(line->GetShowMode(), 1);
  EXPECT_EQ(line->GetPickMode(), 1);
  EXPECT_EQ(shown->GetShowAttribut(), 1);

  mesh->SetColor(10, 200, 255);
  mesh->SetOpacity(0);
  mesh->SetShowMode(0);
  line->SetThickness(15);
  line->SetLineType(63);
  shown->SetShowAttribut(0);
  QORISurfacicGraphicProperties_var(wall)->SetIsoparsNumberInV(7);
  EXPECT_TRUE(IsMeshPropertyDefined(wall));
  EXPECT_FALSE(IsEdgePropertyDefined(wall));
  QORIMeshGraphicProperties_var(copy)->SetValue(wall);

  QORMeshGraphicAttribut memory;
  memory.SetValue(wall);
  EXPECT_EQ(memory.GetOpacity(), 0);
  EXPECT_EQ(memory.GetShowMode(), 0);

  QORIPersistent_var(document)->Save();
  QORIPersistent_var(document)->Load(Path("a.TestPlan").c_str(), 0);
  for (const char* name : {"Wall", "Wall.1"}) {
    wall = Find(Container(document), name);
    mesh = wall;
    EXPECT_EQ(color(mesh), 0x0AC8FF);
    EXPECT_EQ(mesh->GetOpacity(), 0);
    EXPECT_EQ(mesh->GetShowMode(), 0);
    EXPECT_EQ(mesh->GetPickMode(), 1);
  }
  wall = Find(Container(document), "Wall");
  EXPECT_EQ(QORILineicGraphicProperties_var(wall)->GetThickness(), 15);
  EXPECT_EQ(QORILineicGraphicProperties_var(wall)->GetLineType(), 63);
  EXPECT_EQ(QORIGraphicProperties_var(wall)->GetShowAttribut(), 0);
  EXPECT_EQ(QORISurfacicGraphicProperties_var(wall)->GetIsoparsNumberInV(), 7);
  EXPECT_EQ(QORISurfacicGraphicProperties_var(wall)->GetIsoparsNumberInU(), 0);

  // The value of a default attribute, stored as a property, reads as the default.
  QORLineicGraphicAttribut standard;
  QORIProperty_var(wall)->define_property("LineicVisuAttr", standard.GetValue());
  line = wall;
  EXPECT_EQ(color(line), 0xFFFFFF);
  EXPECT_EQ(line->GetThickness(), 1);
}
