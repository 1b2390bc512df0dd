#pragma once
// The main window: menus and toolbars of the current workshop, a page for each window on a document, and the messages
// of the frame.
#include <QByteArray>
#include <QString>
#include <map>

#include "commands/frame/QORFrmWindow.h"
#include "commands/frame/menus.h"

class QLabel;
class QMainWindow;
class QTabWidget;
class QWidget;

namespace qor {
class MainWindow {
 public:
  MainWindow();
  ~MainWindow();

  QMainWindow* Get() const { return window; }

  void Paint();

 private:
  void ShowPages();
  void TakeKeysBack();
  void ShowAccesses();
  void ShowToolbars();
  QString NameArrangement() const;
  QORFrmWindow* FindWindow(int page) const;

  QMainWindow* window;
  QTabWidget* pages;
  QLabel *message, *prompt;
  bool hasTurned = false;   // to another page, and nobody has the keyboard yet
  long shownAccesses = -1;  // their revision
  std::vector<MenuEntry> menus;
  std::vector<Toolbar> toolbars;
  std::map<QString, QByteArray> arrangements;  // where people dragged toolbars, by those that were there together
};
}  // namespace qor
