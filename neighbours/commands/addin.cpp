// Offers the shapes in the workshop of parts.
#include "PartDesk/interfaces/QORIPrtWksAddin.h"
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCmdStarter.h"
#include "neighbours/commands/QORNeighbourHeader.h"
#include "neighbours/commands/shapes.h"

class QORShpAddin : public qor::Answers<qor::Object, QORIPrtWksAddin> {
  QOR_CLASS(QORShpAddin, QORBaseUnknown)

  // The shapes are there since this library was loaded. Menus of bodies offer these too, which nobody delivers yet.
  void CreateCommands() override {
    for (const char* combining :
         {"BoolAssemble", "BoolAdd", "BoolRemove", "BoolIntersect", "BoolTrim", "BoolRemoveLump"})
      new QORNeighbourHeader(combining);
  }

  QORCmdContainer* CreateToolbars() override {
    auto *menu = new QORCmdContainer("INSERT"), *bar = new QORCmdContainer("Shapes");
    bar->AddView(1, 3);
    for (QORCmdContainer* container : {menu, bar})
      for (const neighbours::ShapeKind& kind : neighbours::GetShapeKinds())
        container->AddChild(new QORCmdStarter(kind.name));
    menu->SetNext(bar);
    return menu;
  }
};
QOR_REGISTER(QORShpAddin, DataExtension, "QORShapeDesign", "QORApplicationFrame")
QOR_ANSWERS(QORShpAddin, QORIPrtWksAddin)
