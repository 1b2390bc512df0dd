#pragma once
// The main window: menus and toolbars of the current workshop, a page for each window on a document, and the messages
// of the frame.
#include "commands/frame/QORFrmWindow.h"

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
  void ShowAccesses();
  QORFrmWindow* FindWindow(int page) const;

  QMainWindow* window;
  QTabWidget* pages;
  QLabel *message, *prompt;
  long shownAccesses = -1;  // their revision
};
}  // namespace qor
