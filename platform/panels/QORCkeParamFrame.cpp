#include "panels/QORCkeParamFrame.h"

#include <algorithm>
#include <optional>

#include "knowledge/QORICkeInst.h"
#include "knowledge/QORIEnumere.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORKweServices.h"
#include "knowledge/magnitudes.h"
#include "panels/QORCkeQuantityEditor.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgPushButton.h"
#include "panels/formulas.h"
#include "scripting/ExecutionLog.h"

namespace {
bool IsEditable(const QORICkeParm_var& parameter) {
  return !!parameter && !parameter->IsReadOnly() &&
         parameter->UserAccess() >= QORCke::ValueAccess;  // it may be deleted by now
}

// Asks the parameter whenever it matters, so that nothing has to be told when relations come and go.
template <class Control>
struct Bound : Control {
  template <class... Argument>
  explicit Bound(QORCkeParamFrame* frame, Argument... arguments)
      : Control(frame, "Value", arguments...), parameter(frame->GetParameter()) {}

  int GetSensitivity() const override {
    return IsEditable(parameter) ? Control::GetSensitivity() : int(QORDialog::Insensitive);
  }

  QORICkeParm_var parameter;
};

// Bounds and step are those of the parameter's manipulator at the moment.
struct Quantity : Bound<QORCkeQuantityEditor> {
  explicit Quantity(QORCkeParamFrame* frame)
      : Bound(frame, frame->GetParameter()->Magnitude()),
        frame(*frame),
        spinner(frame->GetOptions() & QORCkeWithSpinner) {}

  double GetMinimum() const override {
    auto* range = parameter->Manipulator();
    if (range && range->lowerOn) return FromModel(range->lower);
    return frame.GetLimits() ? FromModel(frame.GetLimits()->first) : Bound::GetMinimum();
  }

  double GetMaximum() const override {
    auto* range = parameter->Manipulator();
    if (range && range->upperOn) return FromModel(range->upper);
    return frame.GetLimits() ? FromModel(frame.GetLimits()->second) : Bound::GetMaximum();
  }

  double GetStep() const override {
    auto* range = parameter->Manipulator();
    return spinner ? FromModel(range ? range->step : 1) : 0;
  }

  double FromModel(double value) const { return QORKweServices::ModelToMKS(value, parameter->Magnitude()); }

  const QORCkeParamFrame& frame;
  bool spinner;
};

}  // namespace

// How the values of one kind are shown and written.
struct KindOfValue {
  std::vector<cke::Kind> kinds;
  QORDlgControl* (*make)(QORCkeParamFrame*);
  void (*show)(QORDlgControl*, const QORICkeParm_var&);
  HRESULT (*put)(QORDlgControl*, const QORICkeParm_var&);
};

static const KindOfValue& KindOf(const QORICkeParm_var& parameter) {
  using Control = QORDlgControl*;
  using Parameter = const QORICkeParm_var&;
  static const KindOfValue all[] = {
      {{cke::Kind::Number, cke::Kind::Integer},
       [](QORCkeParamFrame* frame) -> Control { return new Quantity(frame); },
       [](Control control, Parameter p) { static_cast<Quantity*>(control)->SetValue(p->Value()->AsReal()); },
       [](Control control, Parameter p) { return p->PutReal(static_cast<Quantity*>(control)->GetValue()); }},
      {{cke::Kind::Boolean},
       [](QORCkeParamFrame* frame) -> Control { return new Bound<QORDlgCheckButton>(frame); },
       [](Control control, Parameter p) {
         bool on = p->Value()->AsBoolean() == QORCke::True;
         static_cast<QORDlgCheckButton*>(control)->SetState(on ? QORDlgCheckButton::On : QORDlgCheckButton::Off);
       },
       [](Control control, Parameter p) {
         return p->PutBoolean(static_cast<QORDlgCheckButton*>(control)->IsOn() ? QORCke::True : QORCke::False);
       }},
      {{cke::Kind::Enumeration},
       [](QORCkeParamFrame* frame) -> Control {
         auto* combo = new Bound<QORDlgCombo>(frame);
         for (const auto& value : QORIEnumere_var(frame->GetParameter())->Values()) combo->SetLine(value);
         return combo;
       },
       [](Control control, Parameter p) {
         auto choices = control->GetChoices();
         auto found = std::find(choices.begin(), choices.end(), p->Value()->AsText());
         static_cast<QORDlgCombo*>(control)->SetSelect(int(found - choices.begin()));
       },
       [](Control control, Parameter p) { return p->PutText(static_cast<QORDlgCombo*>(control)->GetSelectedText()); }},
      {{cke::Kind::Text},
       [](QORCkeParamFrame* frame) -> Control { return new Bound<QORDlgEditor>(frame); },
       [](Control control, Parameter p) { static_cast<QORDlgEditor*>(control)->SetText(p->AsShown()); },
       [](Control control, Parameter p) { return p->PutText(static_cast<QORDlgEditor*>(control)->GetText()); }},
      {{cke::Kind::Object},  // nobody can type these
       [](QORCkeParamFrame* frame) -> Control {
         return new Bound<QORDlgEditor>(frame, static_cast<unsigned long>(QORDlgEditor::ReadOnly));
       },
       [](Control control, Parameter p) { static_cast<QORDlgEditor*>(control)->SetText(p->AsShown()); },
       [](Control, Parameter) { return E_NOTIMPL; }},
  };
  QORICkeMagnitude_var magnitude = parameter->Magnitude();
  cke::Kind kind = !!magnitude                    ? cke::RecordOf(magnitude->Name().ToUtf8()).kind
                   : !!QORIEnumere_var(parameter) ? cke::Kind::Enumeration
                                                  : cke::Kind::Object;
  return *std::find_if(std::begin(all), std::end(all), [&](const KindOfValue& one) {
    return std::find(one.kinds.begin(), one.kinds.end(), kind) != one.kinds.end();
  });
}

QORCkeParamFrame::QORCkeParamFrame(QORDialog* parent, const QORICkeParm_var& parameter,
                                   const QORIParmPublisher_var& publisher, int options, const QORUnicodeString& label)
    : QORDlgFrame(parent, label.ToUtf8()),
      kind(KindOf(parameter)),
      parameter(parameter),
      publisher(publisher),
      options(options),
      control(kind.make(this)) {
  kind.show(control, parameter);
  control->SetCell({.column = 1});
  if (!control->HasTitle()) control->SetTitle("");  // a check button needs none beside the label
  if (!(options & QORCkeNoLabel)) {
    auto* text = new QORDlgLabel(this, "Label");
    text->SetTitle(GetTitle());
    text->SetCell({});
  }
  if (!(options & QORCkeNoFormula) && qor::CanHaveFormula(parameter)) {
    auto* formula = new QORDlgPushButton(this, "Formula");
    formula->SetCell({.column = 2});
    AddAnalyseNotificationCB(formula, formula->GetActivateNotification(), &QORCkeParamFrame::OnFormula);
  }
  AddAnalyseNotificationCB(control, QORDlgModifyNotification::ClassName(), &QORCkeParamFrame::OnControl);
  QORIParmEvents_var events = parameter;
  for (const char* event : {events->GetValueEventName(), events->GetDisplayEventName()})
    AddCallback(parameter, event, &QORCkeParamFrame::OnParameter);
}

QORCkeParamFrame::~QORCkeParamFrame() { RemoveSubscriberCallbacks(parameter); }

void QORCkeParamFrame::OnParameter(const char*, void*, QORNotification*, void*, long) { kind.show(control, parameter); }

// The parameter may have rounded or refused the value: the control shows what there is now.
void QORCkeParamFrame::OnControl(QORCommand*, QORNotification*, void*) {
  qor::Weak<QORCkeParamFrame> self(this);
  QORICkeParm_var kept = parameter;  // who hears of the new value may close the panel
  std::optional<qor::ExecutionLog::Silence> silence;
  if (options & QORCkeNoJournaling) silence.emplace(kept);
  HRESULT status = kind.put(control, kept);
  silence.reset();
  if (!self) return;
  kind.show(control, parameter);
  if (status >= 0) Tell<QORDlgModifyNotification>();
}

void QORCkeParamFrame::OnFormula(QORCommand*, QORNotification*, void*) {
  qor::EditFormula(parameter, publisher, *this);
}

// Any number of editors may show the same parameter.
class QORCkeParamFrameMaker : public qor::Answers<qor::Object, QORICkeParamFrame> {
  QOR_CLASS(QORCkeParamFrameMaker, QORBaseUnknown)

  QORCkeParamFrame* BuildEditor(QORDialog* parent, const QORIParmPublisher_var& publisher, int options,
                                const QORUnicodeString& label) override {
    return new QORCkeParamFrame(parent, GetImpl(), publisher, options, label);
  }
};
QOR_REGISTER(QORCkeParamFrameMaker, DataExtension, "KnowledgeItf", "Literal", "VolatileLiteral")
QOR_ANSWERS(QORCkeParamFrameMaker, QORICkeParamFrame)
