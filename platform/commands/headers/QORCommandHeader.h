#pragma once
// What starts a command: an entry that names the library, the class and the argument, and tells whether the command
// can be started now. The frame owns every header from its construction on.
#include <functional>

#include "commands/dialogs/QORCommand.h"

class QORCmdStarter;
class QORDialog;

class QORCommandHeader : public QOREventSubscriber {
  QOR_CLASS(QORCommandHeader, QOREventSubscriber)
  static constexpr bool CreatedByName = false;

  // State 1: available; 0: not until it was checked. The argument is kept as a pointer, not copied. A header without a
  // class makes its command itself.
  QORCommandHeader(const QORString& identifier, const QORString& deliverable, const QORString& commandClass,
                   void* argument = nullptr, int state = 1);
  explicit QORCommandHeader(const QORString& identifier, int state = 1);
  QORCommandHeader(const QORCommandHeader&);  // of the same identifier; the list keeps giving the first
  QORCommandHeader& operator=(const QORCommandHeader&) = delete;
  ~QORCommandHeader() override;

  static QORCommandHeader* GetHeaderFromList(const char* identifier);  // null when absent
  static const std::vector<QORCommandHeader*>& GetHeaderList();        // in the order declared

  static QORCommandHeader* FindHeaderOf(const QORCommand*);  // that started it; null when none did

  // The command, or null when the header is unavailable or its library or class is missing.
  QORCommand* StartCommand();
  int UserStart();     // what a click on it does, as an input of its own; 1 when a command started
  void StopCommand();  // ends the command and its repetition; legal inside the command's own actions
  void HoldCommand();  // suspends it

  QORCommand* GetCommand() const { return command; }  // the one it started, while it lives

  virtual bool TakesText();  // for an argument; scripts have nothing else to give

  void SetArgument(void* given) { argument = given; }

  void* GetArgument() const { return argument; }

  void SetRepeatability(int on) { repeatable = on; }  // starts again after each end, until stopped

  int GetRepeatability() const { return repeatable; }

  void BecomeAvailable() { SetAvailable(1); }

  void BecomeUnavailable() { SetAvailable(0); }

  int IsAvailable() const { return available && !missing; }

  bool IsMissing() const { return missing; }  // it can never be started

  virtual QORCommandHeader* Clone() { return new QORCommandHeader(*this); }

  virtual QORString GetResourceFile(int level);  // of the class; above 0 those of its bases
  virtual QORString GetFW();                     // framework of its resources

  const QORString& GetIdentifier() const { return identifier; }

  const QORString& GetCommandClass() const { return commandClass; }

  QORUnicodeString GetTitle() { return GetText("Title"); }

  bool HasTitle() { return FindText("Title"); }  // not only its identifier

  std::string WhereTitleBelongs();  // for whoever forgot it

  QORUnicodeString GetDialogShortHelp() { return GetText("ShortHelp"); }

  QORUnicodeString GetDialogLongHelp() { return GetText("LongHelp"); }

  QORUnicodeString GetAccelerator() { return GetText("Accelerator"); }

  bool StandsApart() { return FindText("Apart"); }  // a line in the menu parts it from those before

  QORUnicodeString GetIconName() { return GetText("Icon.Normal"); }

  // What stands for the header in a menu; the base lets the window make a plain item.
  virtual void CreateMenuRep(QORCmdStarter*, QORDialog*) {}

  virtual void CreateCtxMenuRep(QORCmdStarter* starter, QORDialog* dialog) { CreateMenuRep(starter, dialog); }

  virtual void DestroyMenuRep(QORCmdStarter*) {}

  virtual void DestroyCtxMenuRep(QORCmdStarter* starter) { DestroyMenuRep(starter); }

 protected:
  // Makes the command; the frame's own headers make theirs without a library.
  virtual QORCommand* NewCommand();

 private:
  void SetAvailable(int on);
  const QORUnicodeString* FindText(const char* key);
  QORUnicodeString GetText(const char* key);

  QORString identifier, deliverable, commandClass;
  void* argument = nullptr;
  int available, repeatable = 0;
  bool missing;  // no library makes its command
  qor::Weak<QORCommand> command;
};
