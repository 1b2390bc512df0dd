// Offers the shapes in the workshop of parts, and the constraints of sketches.
#include "PartDesk/interfaces/QORIPrtWksAddin.h"
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCmdStarter.h"
#include "neighbours/commands/QORDYSHeaderWithCSO.h"
#include "neighbours/commands/QORNeighbourHeader.h"
#include "neighbours/commands/shapes.h"

// Headers, each with the class that delivers its command.
static constexpr const char* sketchCommands[][2] = {{"2DConstraint", "QORCom2DConstraint"},
                                                    {"2DConstraintPanel", "QORCom2DConstraintPanel"},
                                                    {"2DContactConstraint", "QORCom2DContactConstraint"}};

class QORShpAddin : public qor::Answers<qor::Object, QORIPrtWksAddin> {
  QOR_CLASS(QORShpAddin, QORBaseUnknown)

  // The shapes are there since this library was loaded. Menus of bodies offer these too, which nobody delivers yet.
  void CreateCommands() override {
    for (const char* combining :
         {"BoolAssemble", "BoolAdd", "BoolRemove", "BoolIntersect", "BoolTrim", "BoolRemoveLump"})
      new QORNeighbourHeader(combining);
    for (auto [header, command] : sketchCommands) new QORDYSHeaderWithCSO(header, "BondDesk", command, nullptr, 0);
  }

  QORCmdContainer* CreateToolbars() override {
    auto *menu = new QORCmdContainer("INSERT"), *bar = new QORCmdContainer("Shapes");
    bar->AddView(1, 3);
    auto* sketching = new QORCmdContainer("SketchConstraints");
    sketching->AddView(1, 3);
    for (QORCmdContainer* container : {menu, bar})
      for (const neighbours::ShapeKind& kind : neighbours::GetShapeKinds())
        container->AddChild(new QORCmdStarter(kind.name));
    for (QORCmdContainer* container : {menu, sketching})
      for (auto [header, command] : sketchCommands) container->AddChild(new QORCmdStarter(header));
    menu->SetNext(bar);
    bar->SetNext(sketching);
    return menu;
  }
};
QOR_REGISTER(QORShpAddin, DataExtension, "QORShapeDesign", "QORApplicationFrame")
QOR_ANSWERS(QORShpAddin, QORIPrtWksAddin)
