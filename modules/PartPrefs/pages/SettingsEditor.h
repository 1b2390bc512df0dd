#pragma once
// Base of the option pages over one settings class, whose values are written at each click. It tells those who
// subscribed to a setting when a new value was kept.
#include "PartPrefs/pages/OptionsFrame.h"
#include "panels/QOREditor.h"
#include "system/catalogs.h"
#include "system/events.h"

template <class Settings>
class SettingsEditor : public QOREditor {
 public:
  void SetUserSettingsValue() override {
    if (frame) frame->ShowValues();
  }

  int CommitModification() override {
    settings->SaveRepository();
    std::vector<int> before = std::exchange(kept, Read());
    for (size_t i = 0; i < values.size(); ++i)
      if (values[i].event && kept[i] != before[i])
        GetDefaultCallbackManager(settings)->DispatchCallbacks(values[i].event(), nullptr, qor::Unknown(this));
    return 0;
  }

  int CancelModification() override {
    settings->Rollback();
    return 0;
  }

  int ResetUserSettingsValue() override {
    for (const Value& value : values) (settings->*value.set)(value.initial);
    settings->ResetToAdminValues();
    return 0;
  }

  void CloseWindowFromEditor() override { frame = nullptr; }

  QORUnicodeString GetEditorTitle() override {
    return QORMsgCatalog::BuildMessage("MMUISettings", (GetMetaObject()->name + ".Title").c_str(), nullptr, 0, title);
  }

  QORString GetWorkshopIdentifier() override { return "PrtWks"; }

 protected:
  struct Value {
    int (Settings::*get)() const;
    void (Settings::*set)(int);
    int initial;
    const char* (*event)() = nullptr;  // its name; null: nobody is told
  };

  SettingsEditor(Settings* settings, const char* title, const std::vector<Value>& values)
      : settings(settings), title(title), values(values), kept(Read()) {}

  void Show(OptionsFrame* page) {
    frame = page;
    kept = Read();
  }

  Settings* const settings;

 private:
  std::vector<int> Read() const {
    std::vector<int> all;
    for (const Value& value : values) all.push_back((settings->*value.get)());
    return all;
  }

  const char* title;
  std::vector<Value> values;  // in the order in which their changes are told
  std::vector<int> kept;
  OptionsFrame* frame = nullptr;
};
