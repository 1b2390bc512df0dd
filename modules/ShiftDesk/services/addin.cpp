// Offers the commands that move components in the workshop of products.
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/workshops/QORIPrdWorkshopAddin.h"

class QORMvHeader : public QORCommandHeader {
  QOR_CLASS(QORMvHeader, QORCommandHeader)
  static constexpr bool CreatedByName = false;

  explicit QORMvHeader(const QORString& identifier)
      : QORCommandHeader(identifier, "ShiftDesk", "QOR" + identifier.Characters()) {}

  QORCommandHeader* Clone() override { return new QORMvHeader(*this); }
};
QOR_REGISTER(QORMvHeader, Implementation, "MoveUI")

class QORMvAddin : public qor::Answers<qor::Object, QORIPrdWorkshopAddin> {
  QOR_CLASS(QORMvAddin, QORBaseUnknown)

  void CreateCommands() override {
    for (const char* command : commands) new QORMvHeader(command);
  }

  QORCmdContainer* CreateToolbars() override {
    auto *menu = new QORCmdContainer("EDIT"), *bar = new QORCmdContainer("Move");
    bar->AddView(1, 3);
    for (QORCmdContainer* container : {menu, bar})
      for (const char* command : commands) container->AddChild(new QORCmdStarter(command));
    menu->SetNext(bar);
    return menu;
  }

 private:
  static constexpr const char* commands[] = {"MvCmdManip", "MvCmdSnap", "MvCmdTransfo"};
};
QOR_REGISTER(QORMvAddin, DataExtension, "MoveUI", "QORApplicationFrame")
QOR_ANSWERS(QORMvAddin, QORIPrdWorkshopAddin)
