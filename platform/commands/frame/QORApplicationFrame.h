#pragma once
// The frame around all editors: the main window, messages, workshops. There is none in a program without a user.
#include <functional>
#include <map>

#include "commands/dialogs/QORCommand.h"
#include "commands/headers/QORCmdWorkshop.h"

class QORDialog;

class QORApplicationFrame : public QOREventSubscriber {
  QOR_CLASS(QORApplicationFrame, QOREventSubscriber)
  static constexpr bool CreatedByName = false;

  QORApplicationFrame();  // becomes the frame
  ~QORApplicationFrame() override;
  static QORApplicationFrame* GetFrame();  // null in batch use

  // Parent of all panels; it exists without a screen too. Null only when no library of panels is loaded.
  QORDialog* GetMainWindow();

  QORDialog* GetDocumentWindow() { return GetMainWindow(); }

  // Entered at load by the library of panels.
  using WindowMaker = QORDialog* (*)(QORCommand* father);
  static void SetMainWindowMaker(WindowMaker);

  void SetBusyCursor(int busy = 1) { this->busy = busy; }

  int GetBusyCursor() const { return busy; }

  void SetMessage(const QORUnicodeString& text, int type = 0);  // in the message area; without one, errors go too

  const QORUnicodeString& GetMessage() const { return message; }

  // In a box that waits for nobody, so that what follows goes on. An empty text closes it.
  void ShowError(const QORUnicodeString& text);
  using ErrorShower = void (*)(const QORUnicodeString& text);
  static void SetErrorShower(ErrorShower);  // entered at load by the library of panels

  void SetPrompt(const QORUnicodeString& text) { prompt = text; }  // what the running command waits for

  const QORUnicodeString& GetPrompt() const { return prompt; }

  const QORString& GetCurrentWorkshopName() const { return workshop; }

  QORCmdWorkshop* GetWorkshopAccesses() const { return workshops; }  // the first; others by GetNext

  QORCmdWorkshop* GetWorkshop(const QORString& name) const;  // null when it was not opened yet
  // Opens the workshop (its headers are declared once per process) and makes it current; 0 when there is none. An empty
  // name leaves the current one.
  int SetCurrentWorkshop(const QORString& name);
  // The user goes to a workbench: the transition of either workshop may do it in its own way.
  int GoToWorkbench(const QORString& workshop, const QORString& workbench);

  QORCmdContainer* GetOwnAccesses();  // menus and toolbars that it offers everywhere; windows add to them

  // Toolbars; until somebody calls it, each says itself whether it is shown.
  void ShowPalette(const QORString& name, int shown);
  int IsPaletteShown(const QORString& name) const;

 private:
  QORCmdWorkshop* Open(const QORString& name);

  std::unique_ptr<QORCmdContainer> own;
  QORDialog* mainWindow = nullptr;
  QORUnicodeString message, prompt;
  QORString workshop;
  QORCmdWorkshop* workshops = nullptr;
  std::vector<QORBaseUnknown_var> opened;  // workshop objects may listen to events
  std::map<std::string, int> palettes;
  int busy = 0;
};

namespace qor {
// Each workshop has a workbench of its own, which offers all that it declares; others may come from elsewhere.
QORString MainWorkbenchOf(const QORString& workshop);

// Behind the name of a workshop it makes the late type of what takes part when the user comes and goes.
inline constexpr char TransitionSuffix[] = "_trans";

// An object that only has a late type, for what extends it, such as the transition of a workshop.
QORBaseUnknown_var ObjectOfType(const QORString& lateType);
}  // namespace qor
