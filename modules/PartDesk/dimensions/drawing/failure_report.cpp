#include "PartDesk/dimensions/drawing/failure_report.h"

#include <cstdio>

#include "PartDesk/dimensions/drawing/QORCstDimCache.h"
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "commands/frame/QORApplicationFrame.h"
#include "features/QORISpecObject.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORFrmDialog.h"
#include "system/environment.h"
#include "system/errors.h"
#include "system/traces.h"

namespace {
class QOR3DDimError : public QORFrmDialog {
 public:
  explicit QOR3DDimError(QORDialog* parent)
      : QORFrmDialog(parent, "QOR3DDimError", WithCancel),
        list(new QORDlgMultiList(this, "The_error_description")),
        never(new QORDlgCheckButton(this, "Dont_show_this_popup_next_time")) {
    never->SetCell({.row = 1});
    AddAnalyseNotificationCB(this, GetCancelNotification(), &QOR3DDimError::OnCancel);
  }

  void Fill(const char* step, const QORError& error, QORCstDimCache& cache);

  void Show() {
    if (!never->IsOn()) SetVisibility(Shown);
  }

 private:
  void OnCancel(QORCommand*, QORNotification*, void*) { SetVisibility(Hidden); }

  void Add(const QORUnicodeString& label, const QORUnicodeString& value) {
    int line = list->GetLineCount();
    list->SetColumnItem(0, label, line);
    list->SetColumnItem(1, value, line);
  }

  template <class Triple>
  void AddPlace(const char* label, const Triple& place) {
    char text[100];
    std::snprintf(text, sizeof text, "(%g,%g,%g)", place.GetX(), place.GetY(), place.GetZ());
    Add(label, text);
  }

  void AddConstraint(QORCstDimCache& cache);
  QORDlgMultiList* list;
  QORDlgCheckButton* never;
};

void QOR3DDimError::AddConstraint(QORCstDimCache& cache) {
  Add("cst", QORIDimCst::ClassName());
  for (const QORBaseUnknown_var& element : cache.GetElements()) {
    QORISpecObject_var feature = element;
    QORUnicodeString name = feature ? feature->GetAlias() : "";
    if (name.IsEmpty() && feature) name = feature->GetName();
    if (!name.IsEmpty()) Add("support:", QORUnicodeString(element->GetImpl()->IsA()) + " " + name);
  }
}

void QOR3DDimError::Fill(const char* step, const QORError& error, QORCstDimCache& cache) {
  list->ClearLines();
  Add("step", step);
  Add("exception", error.GetMessageText());
  Add("constraint type", QORUnicodeString(cache.GetType()->Name().CastToCharPtr()));
  if (cache.GetConstraint()) Flush(qor::Guard([&] { AddConstraint(cache); }));
  const QORDimMath& geometry = cache.GetGeometry();
  AddPlace("pt1", geometry.firstPoint);
  AddPlace("pt2", geometry.secondPoint);
  AddPlace("center", geometry.centre);
  AddPlace("w1", geometry.firstWitness);
  AddPlace("w2", geometry.secondWitness);
  AddPlace("dir", geometry.firstWitness);
  AddPlace("axis", geometry.axis);
  AddPlace("p1dl", geometry.firstLineEnd);
  AddPlace("p2dl", geometry.secondLineEnd);
  AddPlace("callout", geometry.callout);
}
}  // namespace

void qor::ReportDimensionFailure(const char* step, const QORError& error, QORCstDimCache& cache) {
  if (!QORDevelopmentStage(0)) return;
  static const bool tells = QORGetEnvValue("CstNotif"), aborts = QORGetEnvValue("ConstraintCoreOnException");
  if (auto* frame = tells ? QORApplicationFrame::GetFrame() : nullptr) {
    static Weak<QORCommand> kept;
    if (!kept) kept = new QOR3DDimError(frame->GetMainWindow());
    auto* dialog = static_cast<QOR3DDimError*>(kept.Get());
    dialog->Fill(step, error, cache);
    dialog->Show();
  }
  if (!aborts) return;
  std::fprintf(stderr, "A dimension of type %s failed at \"%s\": %s\n", cache.GetType()->Name().CastToCharPtr(), step,
               error.GetMessageText().ConvertToChar());
  std::abort();
}
