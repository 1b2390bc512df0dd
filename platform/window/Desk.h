#pragma once
// All that a person sees: the main window, dialogs, menus. Panels, viewers and trees are there without it; it paints
// them whenever the application paints, and hands on what the user does, for them to decide what comes of it. Which
// panel a key means that is pressed beside all of them is decided in keys_beside_panels.h.
#include <map>
#include <memory>
#include <vector>

#include "panels/QORDialog.h"
#include "window/Mirror.h"

namespace qor {
class MainWindow;
struct BoxChoice;

// After windows were painted while the user had to wait. What he did meanwhile is put aside by the toolkit, which would
// look there again only at the next event: a button would stay pressed until the mouse moves.
void WakeForInput();

class Desk {
 public:
  Desk();  // the application and its frame exist already
  ~Desk();
  Desk(const Desk&) = delete;
  static Desk* Get();

  int Run();  // works for the user until he closes the main window; answers the exit code
  void Refresh();

  QWidget* GetMainWindow() const;
  // The mirror of a widget, made when it is first asked for.
  Mirror& Show(QORDialog& widget, QWidget* parent);
  Mirror* Find(const QORDialog* widget) const;  // null when it was never shown
  Mirror* FindByWidget(const QWidget* widget) const;

  std::vector<Mirror*> ListPanels() const;  // that are open, in the order in which they were built

  // Shows a box and waits for the user; as BoxHost has it.
  int Ask(QORCommand* box, const QORUnicodeString& text, const QORUnicodeString& title, BoxChoice* choice);

  // Everything that the user does goes through here, after the text that he was typing.
  void Act(const std::function<void()>& action);
  // But not after it where he only looks at something else: he types on.
  void Look(const std::function<void()>& action);

  void BeginEntry(Mirror* mirror);

  void EndEntry();
  void DropEntry();  // what he was typing never counts

  bool IsTyping(const Mirror* mirror) const { return typing == mirror; }

  void Forget(Mirror* mirror);

 private:
  void Open();
  void PaintAll();
  void PaintMirrors();
  void Work();  // time-outs, watched descriptors and idle work, then the display

  std::map<const QORDialog*, Mirror*> mirrors;
  std::unique_ptr<MainWindow> main;
  Mirror* typing = nullptr;
  long listed = -1;                                        // the revision at which the open dialogs were looked for
  int acting = 0, painting = 0, idling = 0, starting = 0;  // how deep
  struct Clock;
  std::unique_ptr<Clock> clock;
  friend struct SecondWindow;  // in which tests build panels anew
};
}  // namespace qor
