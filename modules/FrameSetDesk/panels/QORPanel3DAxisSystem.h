#pragma once
// Shows how the origin and the axes of an axis system are defined, a line for each. What people do here changes the
// axis system through its command. One of the four elements is the current one: what is picked defines it.
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgSelectorList.h"

class QORCom3DAxisSystem;
class QORDlgCheckButton;
class QORDlgContextualMenu;
class QORDlgControl;
class QORDlgLabel;
class QORDlgPushButton;

class QORPanel3DAxisSystem : public QORDlgDialog {
 public:
  QORPanel3DAxisSystem(QORDialog* parent, QORCom3DAxisSystem* command, const QORString& name);
  QORPanel3DAxisSystem(const QORPanel3DAxisSystem&) = delete;

  void Build();

  int GetCurrentElem() const { return current; }  // 0: the origin, 1 to 3: an axis

  QORDlgSelectorList* GetDirectionSelector(int element) const { return lines[element].list; }

  // The next element becomes the current one.
  void SetDirectionName(int element, const QORBaseUnknown_var& definition);
  void SetDirectionSelectorLineToCoordinates(int element);
  void SetCurrentCheckButtonCheck(int axis);  // 0 to 2: it is reversed
  void SetCurrentCheckButtonCheck();          // the axis system is the current one of the part
  void SetDirectLabel(int direct);            // as QORIMf3DAxisSystem::IsDirect tells it

 private:
  static constexpr int Elements = 4, Axes = 3;

  struct Line {
    QORDlgSelectorList* list = nullptr;
    QORDlgContextualMenu* menu = nullptr;
    QORDlgCheckButton* reverse = nullptr;  // of axes only
    QORDlgControl* coordinates[3] = {};    // once the frame below was opened
  };

  void BuildLine(QORDialog* frame, int element);
  void BuildProperties(QORDialog* frame);
  void BuildMoreFrame();
  QORUnicodeString Text(const char* key, const char* defaultText) const;
  void ShowDefinition(int element, const QORUnicodeString& text, bool canReverse);
  void SetCoordinatesSensitivity(int element);

  // The data tells the element or axis by its address in "numbers".
  void OnCurrentElemSelection(QORCommand*, QORNotification*, void* element);
  void OnDirectionCtxMenuActivation(QORCommand*, QORNotification*, void* element);
  void OnDirectionCtxMenuSelection(QORCommand*, QORNotification*, void* choice);
  void OnCurrentCheckButtonSelection(QORCommand*, QORNotification*, void*);
  void OnReverseCheckButtonSelection(QORCommand*, QORNotification*, void* axis);
  void OnMoreButtonSelection(QORCommand*, QORNotification*, void*);

  int current = 0;
  QORCom3DAxisSystem* command;
  Line lines[Elements];
  QORDlgFrame *definitionFrame = nullptr, *moreFrame = nullptr;
  QORDlgCheckButton* currentButton = nullptr;
  QORDlgLabel* directLabel = nullptr;
  QORDlgPushButton* moreButton = nullptr;
};
