// Offers the commands that move components in the workshop of products.
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/headers/offered_commands.h"
#include "commands/workshops/QORIPrdWorkshopAddin.h"

class QORMvHeader : public QORCommandHeader {
  QOR_CLASS(QORMvHeader, QORCommandHeader)
  static constexpr bool CreatedByName = false;

  explicit QORMvHeader(const QORString& identifier)
      : QORCommandHeader(identifier, "ShiftDesk", "QOR" + identifier.Characters(), &offersLeaves) {}

  QORCommandHeader* Clone() override { return new QORMvHeader(*this); }

 private:
  static inline int offersLeaves = 1;  // the numeric command asks whether to move leaves; the others take no argument
};
QOR_REGISTER(QORMvHeader, Implementation, "MoveUI")

class QORMvAddin : public qor::Answers<qor::Object, QORIPrdWorkshopAddin> {
  QOR_CLASS(QORMvAddin, QORBaseUnknown)

  void CreateCommands() override {
    for (const char* command : commands) new QORMvHeader(command);
  }

  QORCmdContainer* CreateToolbars() override { return qor::OfferCommands("EDIT", "Move", commands); }

 private:
  static constexpr const char* commands[] = {"MvCmdManip", "MvCmdSnap", "MvCmdTransfo"};
};
QOR_REGISTER(QORMvAddin, DataExtension, "MoveUI", "QORApplicationFrame")
QOR_ANSWERS(QORMvAddin, QORIPrdWorkshopAddin)
