// A program of one's own: it makes a plate with a hole, makes it thicker and tells its volume before and after.
#include <cstdio>

#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "geometry/QORMassProperties3D.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"

static double VolumeOf(const QORIPrtPart_var& part) {
  QORMassProperties3D properties(part->GetMainToolBody());
  return properties.volume();
}

int main() {
  QORDocument_var document = QORDocument::Create("Plate.QORPart", "QORPart");
  QORInit_var start = document;
  start->Init(0);  // a part with its planes and its first body
  QORIPrtContainer_var features = qor::Take(start->GetRootContainer(QORIPrtContainer::ClassName()));
  QORISpecObject_var part = features->GetPart();
  QORBaseUnknown_var ground = QORIPrtPart_var(part)->GetReferencePlanes()[1];

  // Features know their inputs. Nothing is built before the part is updated.
  QORI2DWFFactory_var outline = neighbours::MakeSketch(part, ground);
  const QORMathPoint2D corners[] = {{0, 0}, {100, 0}, {100, 60}, {0, 60}};
  for (int i = 0; i < 4; ++i) outline->CreateLine(corners[i], corners[(i + 1) % 4]);
  QORISpecObject_var plate = neighbours::MakeSwept("Pad", outline);
  neighbours::SetParameter(plate, "FirstLength", 20);

  QORI2DWFFactory_var circle = neighbours::MakeSketch(part, ground);
  circle->CreateCircle({50, 30}, 10);
  neighbours::SetParameter(neighbours::MakeSwept("Pocket", circle), "FirstLength", 100);

  part->Update(nullptr);
  std::printf("The plate has %.0f mm³", VolumeOf(part));
  neighbours::SetParameter(plate, "FirstLength", 30);
  part->Update(nullptr);
  std::printf(", 10 mm thicker %.0f mm³.\n", VolumeOf(part));
  document->Save("Plate.QORPart");
  document->Close();
}
