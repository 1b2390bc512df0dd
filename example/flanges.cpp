// Makes a flange of each row of a table and compares what it weighs with what the table says. Then it opens one of them
// again, makes it thicker, and draws it. "flanges TABLE" writes into the present folder.
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <numbers>
#include <sstream>

#include "FinishModel/services/material_services.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "commands/scenarios/driver.h"
#include "features/QORIContainer.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/members.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"

struct Flange {
  std::string name;
  double outside, bore, thickness;  // in millimetres
  int bolts;
  double hole, circle;
  std::string material;
  double mass;  // in kilograms
};

[[noreturn]] static void Refuse(const std::string& why) {
  std::cerr << why << std::endl;
  std::exit(1);
}

static QORISpecObject_var PartOf(const QORDocument_var& document) {
  QORIPrtContainer_var features = qor::Take(QORInit_var(document)->GetRootContainer(QORIPrtContainer::ClassName()));
  return features->GetPart();
}

static double MassOf(const QORISpecObject_var& part) {
  return QORIMechanicalPartProperties_var(QORIPrtPart_var(part)->GetPartProperties())->GetMass();
}

// From the library that came with the program.
static QORIMaterialFeature_var FindMaterial(const std::string& name) {
  QORInit_var library = GetMaterialCatalog();
  QORIContainer_var materials = qor::Take(library->GetRootContainer(QORIContainer::ClassName()));
  for (const QORIMaterialFeature_var material : materials->ListMembers(QORIMaterialFeature::ClassName()))
    if (material->GetLabel() == name.c_str()) return material;
  Refuse("There is no material \"" + name + "\".");
}

static double Make(const Flange& flange) {
  QORDocument_var document = QORDocument::Create((flange.name + ".QORPart").c_str());
  QORInit_var(document)->Init(0);
  QORISpecObject_var part = PartOf(document);
  QORI2DWFFactory_var ring = neighbours::MakeSketch(part, QORIPrtPart_var(part)->GetReferencePlanes()[1]);
  ring->CreateCircle({0, 0}, flange.outside / 2);
  ring->CreateCircle({0, 0}, flange.bore / 2);
  for (int i = 0; i < flange.bolts; ++i) {
    double angle = 2 * std::numbers::pi * i / flange.bolts;
    ring->CreateCircle({flange.circle / 2 * std::cos(angle), flange.circle / 2 * std::sin(angle)}, flange.hole / 2);
  }
  neighbours::SetParameter(neighbours::MakeSwept("Pad", ring), "FirstLength", flange.thickness);
  ApplyMaterial(FindMaterial(flange.material), part, 1);
  part->Update(nullptr);
  double mass = MassOf(part);
  document->Save(document->GetStorageName());
  document->Close();
  return mass;
}

// Twice as thick.
static double Thicken(const Flange& flange, qor::Driver& driver) {
  driver.Do("open " + flange.name + ".QORPart");
  QORDocument_var document = GetDocumentFromStorageName((flange.name + ".QORPart").c_str());
  QORISpecObject_var part = PartOf(document);
  QORISpecObject_var pad = FindMembers(part->GetFeatContainer(), "Pad.1").First();
  neighbours::SetParameter(pad, "FirstLength", 2 * flange.thickness);
  part->Update(nullptr);
  driver.Do("view corner");
  driver.Do("image flange.png");
  return MassOf(part);
}

int main(int count, char** arguments) {
  qor::Driver driver(std::cout);  // whatever a person does in a scenario, a program can do too
  std::string name = count > 1 ? arguments[1] : "flanges.txt";
  std::ifstream table(name);
  int made = 0, agree = 0;
  Flange flange;
  for (std::string line; std::getline(table, line);) {
    if (line.empty() || line.starts_with("#")) continue;
    std::istringstream cells(line);
    cells >> flange.name >> flange.outside >> flange.bore >> flange.thickness >> flange.bolts >> flange.hole >>
        flange.circle >> flange.material >> flange.mass;
    if (!cells) Refuse("This is no flange: " + line);
    agree += std::abs(Make(flange) - flange.mass) < 1e-4;
    ++made;
  }
  if (!made) Refuse("There are no flanges in \"" + name + "\".");
  std::printf("%d flanges, %d weigh what the table says.\n", made, agree);
  std::printf("The last one weighs %.3f kg, twice as thick %.3f kg.\n", flange.mass, Thicken(flange, driver));
}
