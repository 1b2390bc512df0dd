#include "neighbours/commands/ShapePanel.h"

#include <optional>
#include <utility>

#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/Collecting.h"
#include "commands/workshops/QORExtIEdit.h"
#include "knowledge/QORParmDictionary.h"
#include "neighbours/commands/part_at_work.h"
#include "neighbours/commands/selected_inputs.h"
#include "neighbours/making.h"
#include "panels/DialogCommand.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgLabel.h"
#include "panels/main_window.h"

namespace neighbours {
namespace {
// Works beside the selection, so that a person can still change what is selected.
class ShapePanel : public qor::DialogCommand {
 public:
  ShapePanel(const ShapeKind& kind, const QORISpecObject_var& edited)
      : DialogCommand(kind.name), kind(kind), edited(edited), selection(QORFrmEditor::GetCurrentEditor()->GetCSO()) {
    if (kind.support == ShapeKind::Edges && !edited)
      collecting.emplace(selection, [&kind](QORPathElement& path) { return Suits(kind, path); });
  }

 protected:
  QORDlgDialog* Build() override;
  bool Commit() override;

 private:
  template <class W, class... Arguments>
  W* AddRow(QORDialog* dialog, const char* name, const Arguments&... arguments);
  void AddField(QORDialog* dialog, const ShapeField& field);
  void ShowSelection();

  void OnSelection(const char*, void*, QORNotification*, void*, long) { ShowSelection(); }

  ShapeValues Read() const;

  const ShapeKind& kind;
  QORISpecObject_var edited;  // empty as soon as it is no more
  const bool edits = !!edited;
  QORCSO_var selection;
  std::optional<qor::Collecting> collecting;  // edges are many
  int rows = 0;
  bool goesBack = false;  // the lengths are swapped
  QORDlgEditor *support = nullptr, *text = nullptr;
  QORDlgCombo* operation = nullptr;
  std::vector<QORCkeUnitFrame*> numbers;
};

// A label, then the widget.
template <class W, class... Arguments>
W* ShapePanel::AddRow(QORDialog* dialog, const char* name, const Arguments&... arguments) {
  auto* label = new QORDlgLabel(dialog, QORString(name) + "Label");
  label->SetCell({.row = rows, .justification = QORDlgCell::Left | QORDlgCell::Top | QORDlgCell::Bottom});
  auto* widget = new W(dialog, name, arguments...);
  widget->SetCell({.row = rows++, .column = 1, .justification = QORDlgCell::Left | QORDlgCell::Right});
  return widget;
}

void ShapePanel::AddField(QORDialog* dialog, const ShapeField& field) {
  if (field.kind == ShapeField::Text) {
    text = AddRow<QORDlgEditor>(dialog, field.name);
    text->SetVisibleTextWidth(40);
    auto* help = new QORDlgLabel(dialog, QORString(kind.name) + "Help");
    help->SetCell({.row = rows++, .column = 1, .justification = QORDlgCell::Left | QORDlgCell::Right});
  } else if (field.kind == ShapeField::Operation) {
    operation = AddRow<QORDlgCombo>(dialog, field.name);
    for (const char* one : {"Add", "Remove", "Intersect"}) operation->SetLine(one);
    operation->SetSelect(0);
  } else {
    auto magnitude = QORParmDictionary::FindMagnitude(field.kind == ShapeField::Angle ? "Angle" : "Length");
    double value = edited ? GetParameter(edited, field.name) : field.start;
    numbers.push_back(
        AddRow<QORCkeUnitFrame>(dialog, field.name, magnitude, value / (field.kind == ShapeField::Angle ? 1 : 1000)));
  }
}

QORDlgDialog* ShapePanel::Build() {
  auto* dialog = new QORDlgDialog(qor::MainWindow(), kind.name, QORDlgDialog::WithOK | QORDlgDialog::WithCancel);
  dialog->AddResourcePath("ShapePanel", "");
  dialog->SetColumnResizable(1);
  if (!edited && kind.support != ShapeKind::None) {
    support = AddRow<QORDlgEditor>(dialog, "Support", QORDlgEditor::ReadOnly);
    AddCallback(selection, QORCSOChangeNotification::ClassName(), &ShapePanel::OnSelection);
  }
  for (const ShapeField& field : kind.fields) AddField(dialog, field);
  if (support) ShowSelection();
  return dialog;
}

// A pocket goes into the face that its sketch stands on, which is against the sketch.
void ShapePanel::ShowSelection() {
  support->SetText(DescribeInputs(kind, *selection.operator->()));
  bool into = kind.name == std::string_view("Pocket") && IsSketchOnFace(kind, *selection.operator->());
  if (std::exchange(goesBack, into) == into) return;
  double length = numbers[0]->GetValue();
  numbers[0]->SetValue(numbers[1]->GetValue());
  numbers[1]->SetValue(length);
}

ShapeValues ShapePanel::Read() const {
  ShapeValues values;
  for (size_t i = 0; i < numbers.size(); ++i)
    values.numbers.push_back(numbers[i]->GetValue() * (kind.fields[i].kind == ShapeField::Angle ? 1 : 1000));
  if (text) values.text = text->GetText().ToUtf8();
  if (operation) values.text = operation->GetSelectedText().ToUtf8();
  return values;
}

// What is refused is told, and the panel stays. A shape that cannot be built stays too, to be mended by another edit.
bool ShapePanel::Commit() {
  QORISpecObject_var part = GetPartAtWork();
  if (!part) RefuseInput("No part is being edited.");
  ShapeValues values = Read();
  if (edits && !edited) return true;  // it was taken back in the meantime
  if (!edited) {
    edited = kind.make(kind, TakeInputs(kind, *selection.operator->(), part), values);
    selection->Empty();  // what was selected has been used
  }
  for (size_t i = 0; i < values.numbers.size(); ++i) SetParameter(edited, kind.fields[i].name, values.numbers[i]);
  if (operation) edited->GetAttribute("Operation")->SetString(values.text.c_str());
  UpdateIfAutomatic(part);
  return true;
}

// A double click on a shape opens its panel again.
class ShapeEdit : public QORExtIEdit {
  QOR_CLASS(ShapeEdit, QORExtIEdit)

  QORCommand* Activate(QORPathElement*) override {
    QORISpecObject_var feature(GetImpl());
    const ShapeKind* kind = FindShapeKind(feature);
    return kind ? NewShapePanel(*kind, feature) : nullptr;
  }
};
QOR_REGISTER(ShapeEdit, DataExtension, "QORShapeDesign", "Prism", "Revol", "Chamfer", "Fillet", "BooleanOperation")
QOR_ANSWERS(ShapeEdit, QORIEdit)
}  // namespace

QORCommand* NewShapePanel(const ShapeKind& kind, const QORISpecObject_var& edited) {
  if (!GetPartAtWork()) RefuseInput("No part is being edited.");
  return new ShapePanel(kind, edited);
}
}  // namespace neighbours
