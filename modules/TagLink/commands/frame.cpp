// Where people find what they can do with hyperlinks: the workshop of products, the contextual menu, a double click.
#include <memory>

#include "TagLink/commands/QORURLOpenCmd.h"
#include "TagLink/interfaces/QORIVMKURLPersistent.h"
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/headers/QORICmdAvailabilityMng.h"
#include "commands/headers/offered_commands.h"
#include "commands/workshops/QORExtIContextualSubMenu.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/QORIPrdWorkshopAddin.h"

// Parts can be in the workshop of products too, but keep no hyperlinks.
class QORURLHeader : public QORCommandHeaderWithCSO {
  QOR_CLASS(QORURLHeader, QORCommandHeaderWithCSO)
  static constexpr bool CreatedByName = false;

  explicit QORURLHeader(const QORString& identifier)
      : QORCommandHeaderWithCSO(identifier, "TagLink", identifier.Characters() + "Cmd") {}

  QORCommandHeader* Clone() override { return new QORURLHeader(*this); }

  void CheckCSO(QORCSO*) override { OfferWhereDocumentIs(QORIVMKURLPersistent::ClassName()); }
};
QOR_REGISTER(QORURLHeader, Implementation, "Marker")

class QORURLAddin : public qor::Answers<qor::Object, QORIPrdWorkshopAddin> {
  QOR_CLASS(QORURLAddin, QORBaseUnknown)

  void CreateCommands() override {
    for (const char* command : commands) new QORURLHeader(command);
  }

  QORCmdContainer* CreateToolbars() override { return qor::OfferCommands("INSERT", "Hyperlinks", commands); }

 private:
  static constexpr const char* commands[] = {"QORURLInsert", "QORURLOpen"};
};
QOR_REGISTER(QORURLAddin, DataExtension, "Marker", "QORApplicationFrame")
QOR_ANSWERS(QORURLAddin, QORIPrdWorkshopAddin)

class QORVMKURLContextualSubMenu : public QORExtIContextualSubMenu {
  QOR_CLASS(QORVMKURLContextualSubMenu, QORExtIContextualSubMenu)

  QORCmdAccess* GetContextualSubMenu() override {
    insert = std::make_unique<QORCmdStarter>("QORURLInsert", 2);
    separator = std::make_unique<QORCmdSeparator>("Separator1", 2);
    insert->SetNext(separator.get());
    return insert.get();
  }

 private:
  std::unique_ptr<QORCmdSeparator> separator;
  std::unique_ptr<QORCmdStarter> insert;  // leads to the separator, so it goes first
};
QOR_REGISTER(QORVMKURLContextualSubMenu, DataExtension, "Marker", "QORVMKUrlFeat")
QOR_ANSWERS(QORVMKURLContextualSubMenu, QORIContextualSubMenu)

class QORVMKURLEditImpl : public QORExtIEdit {
  QOR_CLASS(QORVMKURLEditImpl, QORExtIEdit)

  QORCommand* Activate(QORPathElement*) override { return new QORURLOpenCmd; }  // for what the double click selected
};
QOR_REGISTER(QORVMKURLEditImpl, DataExtension, "Marker", "QORVMKUrlFeat")
QOR_ANSWERS(QORVMKURLEditImpl, QORIEdit)

class QORVMKURLAvailabilityImpl : public qor::Answers<qor::Object, QORICmdAvailabilityMng> {
  QOR_CLASS(QORVMKURLAvailabilityImpl, QORBaseUnknown)

  int IsAvailable(const QORString& name, QORBaseUnknown*) override { return name == "Cut" || name == "Delete"; }
};
QOR_REGISTER(QORVMKURLAvailabilityImpl, DataExtension, "Marker", "QORVMKUrlFeat")
QOR_ANSWERS(QORVMKURLAvailabilityImpl, QORICmdAvailabilityMng)
