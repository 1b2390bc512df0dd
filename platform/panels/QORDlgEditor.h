#pragma once
// A text that the user types.
#include "panels/QORDlgControl.h"

class QORDlgEditor : public QORDlgControl {
 public:
  using QORDlgControl::QORDlgControl;
  static constexpr unsigned long ReadOnly = 0x4000000;  // style

  void SetText(const QORUnicodeString& given, int notify = 0) { Put(given, notify, false); }

  const QORUnicodeString& GetText() const { return text; }

  // By people, and be it the same once more; not if the program has set it since.
  bool IsTyped() const { return typed; }

  struct Content {
    QORUnicodeString text;
    bool isTyped = false;
    double value = 0;  // of a number, which the text may show rounded
    bool operator==(const Content&) const = default;
  };

  virtual Content GetContent() const { return {text, typed}; }

  virtual void PutBack(const Content& former) { Put(former.text, !(former.text == text), former.isTyped); }

  void SetMaximumTextLength(int given) { Change(maximum, given); }  // 0: any

  bool Fits(const QORUnicodeString& entry) const;  // else it is refused, never cut

  // For what is shown by this name: OK waits until there is one. Blanks are none, as nobody could see them.
  void SetNeeded() { needed = true; }

  bool IsMissing() const { return needed && text.Strip().IsEmpty(); }

  bool IsReadOnly() const { return GetStyle() & ReadOnly; }

  QORUnicodeString GetShownValue() const override { return text; }

  // The first key: who names QORDlgTypeNotification hears of it at once, and of the whole entry again.
  void UserBegin();

  // Enter ends the entry and then presses OK of the dialog, unless somebody waits for Enter in this very editor.
  int UserEnter();

  void Awaited(const qor::Kind& kind) override {
    auto isNamed = [&](QORNotification* one) { return !(kind == qor::Kind()) && kind.Fits(one); };
    takesEnter |= isNamed(QORDlgActivateNotification::Example());
    tellsEntries |= isNamed(QORDlgTypeNotification::Example());
  }

  QORNotification* GetModifyNotification() { return QORDlgModifyNotification::Example(); }

  QORNotification* GetActivateNotification() { return QORDlgActivateNotification::Example(); }  // Enter

 protected:
  int TakePress() override;
  int TakeText(const QORUnicodeString&) override;
  void Put(const QORUnicodeString& given, int notify, bool isTyped);

  virtual int CountCharacters(const QORUnicodeString& entry) const { return entry.GetLengthInChar(); }

 private:
  QORUnicodeString text;
  int maximum = 0;
  bool takesEnter = false, tellsEntries = false, needed = false, typed = false;
};
