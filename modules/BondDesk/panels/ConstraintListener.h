#pragma once
// What the buttons for constraints in sketches and in space have in common. Each proposal is in one of two lists:
// without constraint it waits for the button to be checked, with one for the button to be unchecked.
#include <set>

#include "BondDesk/panels/QORButtonListener.h"
#include "BondDesk/services/QORChangeCstData.h"

class ConstraintListener : public QORButtonListener {
 public:
  using QORButtonListener::QORButtonListener;

  ~ConstraintListener() override { ConstraintListener::RemoveAllData(); }

  void DoWhenChecked(void*) override;
  void DoWhenUnchecked(void*) override;

  void AddWhenCheckedData(void* data) override { checked.Append(static_cast<QORChangeCstData*>(data)); }

  void AddWhenUncheckedData(void* data) override;

  void RemoveWhenCheckedData() override { Delete(checked); }

  void RemoveWhenUncheckedData() override { Delete(unchecked); }

  // Those that are there now, and were not before the panel opened.
  void ListNewConstraints(QORListValQORBaseUnknown_var& constraints) const;

 protected:
  virtual void Initialize() = 0;  // before the first change
  virtual QORICst_var Create(const QORChangeCstData& data) = 0;
  virtual void Delete(QORChangeCstData& data) = 0;  // its constraint, whose elements are kept in the data

  virtual void AfterDeletion() {}

 private:
  static void Delete(QORListPtrQORChangeCstData& list);  // the data; empty places stay
  void InitializeOnce();
  void ActivateFound();

  QORListPtrQORChangeCstData checked, unchecked;
  std::set<const QORChangeCstData*> found;  // proposals that came with their constraint
  int initialized = 0;
};
