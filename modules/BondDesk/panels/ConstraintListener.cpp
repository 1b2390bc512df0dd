#include "BondDesk/panels/ConstraintListener.h"

#include "BondDesk/traces.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "system/errors.h"

void ConstraintListener::InitializeOnce() {
  if (!initialized) Initialize();
  initialized = 1;
}

void ConstraintListener::AddWhenUncheckedData(void* given) {
  auto* data = static_cast<QORChangeCstData*>(given);
  unchecked.Append(data);
  found.insert(data);
}

// Nothing is to be made: the button was off because what is there is deactivated.
void ConstraintListener::ActivateFound() {
  for (const QORChangeCstData* data : unchecked)
    if (QORIMechanicalProperties_var activity = data ? data->GetCst() : nullptr) activity->Activate();
  new QORPrtUpdateCom(nullptr, 1, 0, 0, QORPrtUpdateCom::RunsAtOnce);
}

// What cannot be made is given up, and told to developers only. Constraints that were there while the button was off
// are not its own: they stay when it is unchecked again.
void ConstraintListener::DoWhenChecked(void*) {
  InitializeOnce();
  if (!checked.Size()) return ActivateFound();
  RemoveWhenUncheckedData();
  unchecked.RemoveAll();
  for (; checked.Size(); checked.RemovePosition(1)) {
    QORChangeCstData* data = checked[1];
    if (!data) continue;
    QORICst_var made;
    QORError* error = qor::Guard([&] { made = Create(*data); });
    if (!made) {
      std::string reason = error ? ": " + error->GetNLSMessage().ToUtf8() : "";
      qor::DialogTrace().Put(
          ("ConstraintListener::DoWhenChecked: a constraint could not be made" + reason + "\n").c_str());
    }
    Flush(error);
    data->SetCst(made);
    if (made)
      unchecked.Append(data);
    else
      delete data;
  }
}

// At an error, each proposal is still in one list only.
void ConstraintListener::DoWhenUnchecked(void*) {
  InitializeOnce();
  bool deleted = false;
  for (; unchecked.Size(); unchecked.RemovePosition(1)) {
    QORChangeCstData* data = unchecked[1];
    if (!data) continue;
    if (data->GetCst()) {
      Delete(*data);
      deleted = true;
    }
    data->SetCst(nullptr);
    checked.Append(data);
  }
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
