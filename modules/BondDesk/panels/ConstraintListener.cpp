#include "BondDesk/panels/ConstraintListener.h"

#include "BondDesk/traces.h"

void ConstraintListener::InitializeOnce() {
  if (!initialized) Initialize();
  initialized = 1;
}

void ConstraintListener::AddWhenUncheckedData(void* given) {
  auto* data = static_cast<QORChangeCstData*>(given);
  unchecked.Append(data);
  found.insert(data);
}

// What cannot be made is given up.
void ConstraintListener::DoWhenChecked(void*) {
  InitializeOnce();
  for (QORChangeCstData* data : checked) {
    if (!data) continue;
    QORICst_var made = Create(*data);
    data->SetCst(made);
    if (made) {
      unchecked.Append(data);
      continue;
    }
    qor::DialogTrace().Put("ConstraintListener::DoWhenChecked: a constraint could not be made\n");
    delete data;
  }
  checked.RemoveAll();
}

void ConstraintListener::DoWhenUnchecked(void*) {
  InitializeOnce();
  bool deleted = false;
  for (QORChangeCstData* data : unchecked) {
    if (!data) continue;
    if (data->GetCst()) {
      Delete(*data);
      deleted = true;
    }
    data->SetCst(nullptr);
    checked.Append(data);
  }
  unchecked.RemoveAll();
  if (deleted) AfterDeletion();
}

void ConstraintListener::Delete(QORListPtrQORChangeCstData& list) {
  for (int i = list.Size(); i >= 1; --i) {
    delete list[i];
    list.Replace(i, nullptr);
  }
}

void ConstraintListener::ListNewConstraints(QORListValQORBaseUnknown_var& constraints) const {
  for (const QORChangeCstData* data : unchecked)
    if (data && data->GetCst() && !found.count(data)) constraints.Append(data->GetCst());
}
