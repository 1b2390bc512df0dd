#pragma once
// Base of option pages whose rows edit the fields of a QORSettingsRepo. Each row has a lock, a label and a widget,
// which shows the value of its field and writes it back when the settings are committed.
#include <limits>
#include <memory>

#include "PartPrefs/settings/QORSettingsRepo.h"
#include "panels/QORDlgFrame.h"

class QORSettingsFrame : public QORDlgFrame {
 public:
  QORSettingsFrame(QORDialog* parent, const QORString& name);
  ~QORSettingsFrame() override;

  virtual void Build() = 0;

  virtual void Save() { GetSettings()->Save(); }

  virtual void Apply();
  virtual QORSettingsRepo* GetSettings() = 0;

  virtual void OnModify() {}  // after each change in a row

 protected:
  void BeginGroup(const QORString& name, int row, int column);  // of the rows that come next

  // The setting is the key of its field, which must be of the kind named.
  void AddCheck(const QORUnicodeString& setting);  // Boolean
  // Real, from 0 on, in the units of the settings
  void AddEditor(const QORUnicodeString& setting, const QORUnicodeString& magnitude,
                 double most = std::numeric_limits<double>::infinity());
  void AddChoice(const QORUnicodeString& setting, int count);  // Int; the lines are the texts "item_0" and so on
  void AddColor(const QORUnicodeString& setting);              // Color
  void AddButton(const QORString& name, const char* header);   // starts its command

 private:
  class Binding;
  void Bind(const QORUnicodeString& setting, QORDialog* widget, std::function<void()> take, std::function<void()> show);
  void AddLock(const char* name, const QORUnicodeString& setting, QORDialog* guarded, int columns);
  void AddLabel(const QORUnicodeString& setting);
  void OnChange(QORCommand*, QORNotification*, void*);
  void OnButton(QORCommand*, QORNotification*, void* header);

  template <class Field>
  Field& Find(const QORUnicodeString& setting) {
    return static_cast<Field&>(*GetSettings()->Look(setting));
  }

  QORDlgFrame* group = nullptr;
  int row = 0;  // in the group
  std::vector<std::unique_ptr<Binding>> bindings;
};
