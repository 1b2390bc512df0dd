#pragma once
// A page of check boxes, each with the lock of its setting, in sections under a heading. A click writes at once.
#include <functional>

#include "PartPrefs/pages/QORSettingLock.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgFrame.h"

class OptionsFrame : public QORDlgFrame {
 public:
  struct Option {
    const char *check, *lock, *setting;
    std::function<bool()> read;
    std::function<void(bool)> write;
  };

  // Names of the widgets.
  struct Section {
    const char *header, *label, *separator, *content;
    std::vector<Option> options;
  };

  OptionsFrame(QORDialog* parent, const QORString& name, QORSettingRepository* repository,
               const std::vector<Section>& sections);

  void ShowValues();

 protected:
  // The user clicked the box at that place in the sections.
  virtual void Write(int box) { boxes[box].option.write(boxes[box].check->IsOn()); }

  int GetBoxCount() const { return int(boxes.size()); }

 private:
  struct Box {
    Option option;
    QORDlgCheckButton* check;
  };

  void AddSection(const Section& section, int row, QORSettingRepository* repository);
  void OnCheck(QORCommand* from, QORNotification*, void*);

  std::vector<Box> boxes;
};
