#pragma once
// One widget on the screen and the widget of a panel that it mirrors. It lives as long as the one on the screen.
#include <functional>

#include "commands/selection/mouse.h"
#include "panels/QORDialog.h"

class QPoint;
class QString;
class QWidget;

namespace qor {
struct Mirror {
  explicit Mirror(QORDialog& shown) : shown(&shown) {}

  ~Mirror();
  Mirror(const Mirror&) = delete;

  Weak<QORDialog> shown;
  QWidget* widget = nullptr;
  std::function<void()> paint;              // only while what it shows lives
  std::function<QORUnicodeString()> entry;  // the text typed so far
  // Where a line of a list, or a node of a tree, lies now, and on which widget; it is scrolled to.
  std::function<std::pair<QWidget*, QPoint>(int line)> lineAt;
  std::function<unsigned(const QPoint& at, DragStep)> drag;  // something is dragged over it; answers the effect
  std::function<bool()> stale;                               // for what others may change without a new revision
  long painted = -1;                                         // the revision it shows
  bool refit = false;                                        // of a window: widgets came or went in it
  int calls = 0;                                             // of a dialog: those to the front that it followed
  int typedIn = 0;                                           // of a window: higher the later the keyboard came to it
  long picksBefore = 0;                                      // what people had picked by then, as CountPicks has it

  bool IsOutdated() const { return shown && (shown->GetRevision() > painted || (stale && stale())); }

  void Repaint();
  void OpenWindow();  // in front, if it is one that is to be seen; an open one gets the size that it needs now
  void Close();       // what it showed is gone

  void TakeKeys();  // of a window: from now on the last one that did

  // What the user did. The program may refuse it, so the widget is painted again in any case.
  void Act(const std::function<void()>& action);
  void Look(const std::function<void()>& action);  // the same, while he may be typing

  void Press() {
    Act([this] { shown->UserPress(); });
  }

  void Choose(const std::vector<int>& lines) {
    Act([&] { shown->UserChoose(lines); });
  }

 private:
  void SetVisible(bool visible);
};

// Makes the widget for one kind of panel widget and tells the mirror how to paint it.
void MakeWidget(Mirror& mirror, QWidget* parent);

// Puts the widgets of a frame into the grid of its mirror.
void Arrange(QORDialog& frame, QWidget* mirror);

// From the first entry to the last button, whichever was made first.
void OrderTabs(const QWidget& window);

int WidthForTitle(const QWidget& window);               // else the desk cuts it off
int WidthForDigits(const QWidget& widget, int digits);  // in its field; most letters are narrower

QString ToScreen(const QORUnicodeString& text);
QORUnicodeString FromScreen(const QString& text);
int PressedModifier();  // of the keyboard, as that of qor::Pointed
}  // namespace qor
