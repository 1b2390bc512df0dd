#include "neighbours/commands/ShapePanel.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/all_or_nothing.h"
#include "commands/history/turn.h"
#include "commands/selection/Collecting.h"
#include "commands/workshops/QORExtIEdit.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORParmDictionary.h"
#include "neighbours/commands/part_at_work.h"
#include "neighbours/commands/selected_inputs.h"
#include "neighbours/shapes/idle_shapes.h"
#include "neighbours/sketch/place/position.h"
#include "panels/DialogCommand.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgLabel.h"
#include "panels/formulas.h"
#include "panels/main_window.h"
#include "system/at_load.h"
#include "system/catalogs.h"
#include "system/errors.h"

namespace neighbours {
namespace {
// Works beside the selection, so that a person can still change what is selected.
class ShapePanel : public qor::DialogCommand {
 public:
  ShapePanel(const ShapeKind& kind, const QORISpecObject_var& edited)
      : DialogCommand(kind.name), kind(kind), edited(edited), selection(QORFrmEditor::GetCurrentEditor()->GetCSO()) {
    auto count = kind.support == ShapeKind::Edges ? qor::Collecting::Several : qor::Collecting::One;
    if (!edited) collecting.emplace(selection, count, [&kind](QORPathElement& path) { return Suits(kind, path); });
  }

  using DialogCommand::GetDialog;

  // There is one panel for one shape, and one for new shapes of each kind.
  static ShapePanel* FindOpen(const ShapeKind& kind, const QORISpecObject_var& edited);
  static bool MayBeCut(const QORListValQORBaseUnknown_var& selected, const QORPathElement* destination);

 protected:
  QORDlgDialog* Build() override;
  bool Commit() override;

  void Refuse() override {
    if (former && GetHome() == &qor::CurrentCommands()) former->PutBack();
  }

 private:
  // A length or angle. What nobody typed follows the shape, and is not written back.
  struct Number {
    const ShapeField* field;
    QORCkeUnitFrame* entry;
    double shown;                    // in metres or radians, as it is without the person
    QORICkeParm_var parameter = {};  // of the edited shape

    bool IsTyped() const { return entry->GetValue() != shown || !entry->GetEditor()->GetFault().IsEmpty(); }
  };

  template <class W, class... Arguments>
  W* AddRow(QORDialog* dialog, const char* name, const char* label, const Arguments&... arguments);
  void AddField(QORDialog* dialog, const ShapeField& field, const ShapeField& place);
  void AddNumber(QORDialog* dialog, const ShapeField& field, const ShapeField& place);
  void ShowParameter(Number& number);
  void ShowSelection();
  bool GoesIntoFace() const;
  ShapeValues Read() const;
  bool HasNewOperation() const;
  bool HasNewPlace() const;
  bool HasChanges() const;
  void Make(const QORISpecObject_var& part);
  void Change(const QORISpecObject_var& part);
  void ReturnToPart();

  void OnSelection(const char*, void*, QORNotification*, void*, long) { ShowSelection(); }

  void OnParameter(const char*, void*, QORNotification*, void*, long) {
    for (Number& number : numbers)
      if (!number.IsTyped()) ShowParameter(number);
  }

  const ShapeKind& kind;
  QORISpecObject_var edited;  // empty as soon as it is no more
  const bool edits = !!edited;
  const QORPathElement place = QORFrmEditor::GetCurrentEditor()->GetUIActiveObject();  // where people began
  QORCSO_var selection;
  std::optional<qor::Collecting> collecting;
  std::optional<qor::FormerSelection> former;  // of no use here, and in the way of what people pick
  int rows = 0;
  bool goesBack = false;  // the length against the sketch comes first
  QORDlgEditor *support = nullptr, *text = nullptr;
  QORDlgCombo* operation = nullptr;
  std::vector<Number> numbers;
};

ShapePanel* ShapePanel::FindOpen(const ShapeKind& kind, const QORISpecObject_var& edited) {
  for (QORDlgDialog* dialog : QORDlgDialog::GetShownDialogs()) {
    auto* panel = dynamic_cast<ShapePanel*>(dialog->GetFather());
    bool isSame = panel && &panel->kind == &kind && panel->edits == !!edited && panel->edited == edited;
    if (isSame && panel->GetHome() == &qor::CurrentCommands()) return panel;
  }
  return nullptr;
}

QORDlgCell CellOf(int row) { return {.row = row, .column = 1, .justification = QORDlgCell::Across}; }

// A label, then the widget.
template <class W, class... Arguments>
W* ShapePanel::AddRow(QORDialog* dialog, const char* name, const char* label, const Arguments&... arguments) {
  auto* caption = new QORDlgLabel(dialog, QORString(label) + "Label");
  caption->SetCell({.row = rows, .justification = QORDlgCell::Left | QORDlgCell::Top | QORDlgCell::Bottom});
  auto* widget = new W(dialog, name, arguments...);
  widget->SetCell(CellOf(rows++));
  return widget;
}

// It may stand in the place of another field, with the caption and the start of that one.
void ShapePanel::AddField(QORDialog* dialog, const ShapeField& field, const ShapeField& place) {
  if (field.kind == ShapeField::Text) {
    text = AddRow<QORDlgEditor>(dialog, field.name, place.name);
    text->SetVisibleTextWidth(40);
    if (edited) text->SetText(DescribePlace(kind, edited).c_str());
    auto* help = new QORDlgLabel(dialog, QORString(kind.name) + "Help");
    help->SetCell(CellOf(rows++));
  } else if (field.kind == ShapeField::Operation) {
    operation = AddRow<QORDlgCombo>(dialog, field.name, place.name);
    for (const char* one : {"Add", "Remove", "Intersect"}) operation->SetLine(one);
    auto choices = operation->GetChoices();
    auto present = edited ? std::ranges::find(choices, edited->GetAttribute(field.name)->GetString()) : choices.begin();
    operation->SetSelect(int(present - choices.begin()));
  } else {
    AddNumber(dialog, field, place);
  }
}

void ShapePanel::AddNumber(QORDialog* dialog, const ShapeField& field, const ShapeField& place) {
  bool isAngle = field.kind == ShapeField::Angle;
  double start = place.start / (isAngle ? 1 : 1000);
  auto magnitude = QORParmDictionary::FindMagnitude(isAngle ? "Angle" : "Length");
  Number number{&field, AddRow<QORCkeUnitFrame>(dialog, field.name, place.name, magnitude, start), start};
  if (edited) {
    number.parameter = edited->GetAttribute(field.name)->GetSpecObject();
    QORIParmEvents_var events = number.parameter;
    for (const char* event : {events->GetValueEventName(), events->GetDisplayEventName()})
      AddCallback(number.parameter, event, &ShapePanel::OnParameter);
    ShowParameter(number);
  }
  numbers.push_back(number);
}

// What a formula computes is shown with it, and cannot be typed.
void ShapePanel::ShowParameter(Number& number) {
  if (!edited) return;
  number.shown = number.parameter->Value()->AsReal();
  number.entry->SetValue(number.shown);
  bool isComputed = number.parameter->IsReadOnly();
  number.entry->SetSensitivity(isComputed ? QORDialog::Insensitive : QORDialog::Sensitive);
  number.entry->SetShortHelp(isComputed ? "= " + qor::TellSource(number.parameter) : QORUnicodeString());
}

bool ShapePanel::GoesIntoFace() const {
  if (!kind.GoesIntoFace()) return false;
  if (!edited) return IsSketchOnFace(kind, *selection.operator->());
  QORISpecObject_var sketch = edited->GetAttribute("Profile")->GetSpecObject();
  return sketch && StandsOnFace(sketch);
}

// The length that people mean comes first: they type at once.
QORDlgDialog* ShapePanel::Build() {
  auto* dialog = new QORDlgDialog(qor::MainWindow(), kind.name, QORDlgDialog::WithOK | QORDlgDialog::WithCancel);
  dialog->SetTitle(QORCommandHeader::GetHeaderFromList(kind.name)->GetTitle());
  dialog->AddResourcePath("ShapePanel", "");
  dialog->SetColumnResizable(1);
  EndWith(edited);
  if (!edited && kind.support != ShapeKind::None) {
    if (selection->GetSize() && !HasInputs(kind, *selection.operator->())) {
      former.emplace();
      selection->Empty();
    }
    support = AddRow<QORDlgEditor>(dialog, "Support", "Support", QORDlgEditor::ReadOnly);
    AddCallback(selection, QORCSOChangeNotification::ClassName(), &ShapePanel::OnSelection);
  }
  goesBack = GoesIntoFace();
  for (size_t i = 0; i < kind.fields.size(); ++i)
    AddField(dialog, kind.fields[goesBack && i < 2 ? 1 - i : i], kind.fields[i]);
  if (support) ShowSelection();
  return dialog;
}

void ShapePanel::ShowSelection() {
  support->SetText(DescribeInputs(kind, *selection.operator->()));
  bool into = GoesIntoFace();
  if (std::exchange(goesBack, into) == into) return;
  std::swap(numbers[0].field, numbers[1].field);  // whoever types there goes on in the length that he sees
  for (Number& number : numbers) number.entry->SetName(number.field->name);
}

ShapeValues ShapePanel::Read() const {
  ShapeValues values;
  for (const ShapeField& field : kind.fields)
    for (const Number& number : numbers)
      if (number.field == &field)
        values.numbers.push_back(number.entry->GetValue() * (field.kind == ShapeField::Angle ? 1 : 1000));
  if (text) values.text = text->GetText().ToUtf8();
  if (operation) values.text = operation->GetSelectedText().ToUtf8();
  return values;
}

// From what people work in, which may be a part of an assembly.
static QORPathElement_var PathTo(const QORIMechanicalFeature_var& made) {
  QORPathElement place(QORFrmEditor::GetCurrentEditor()->GetUIActiveObject());
  return qor::Take(made->BuildPathElement(&place, nullptr));
}

void ShapePanel::Make(const QORISpecObject_var& part) {
  if (!kind.IsSketch()) NeedClosedSketch();  // one can be opened beside the panel
  QORISpecObject_var made;
  QORError* refusal =
      qor::AllOrNothing([&] { made = MakeShape(kind, TakeInputs(kind, *selection.operator->(), part), Read()); });
  if (refusal) qor::Raise(refusal);
  selection->Empty();  // what was selected has been used
  collecting.reset();  // a list of failures offers at once to delete the new shape
  UpdateIfAutomatic(part);
  if (kind.support == ShapeKind::Plane || PlaneOf(made))  // a pad takes the new sketch at once, a sketch the new plane
    qor::Turn::Get().AtEnd([selected = selection, path = PathTo(made)] { selected->AddElement(path); });
  if (kind.ChangesSolid()) TellIfIdle(made);
  if (kind.IsSketch() && text->GetText().IsEmpty()) {
    const QORUnicodeString name = qor::AliasOf(made);
    qor::TellUser(QORMsgCatalog::BuildMessage("ShapeCommands", "EmptySketch", &name, 1));
  }
}

bool ShapePanel::HasNewOperation() const {
  return operation && !(edited->GetAttribute("Operation")->GetString() == operation->GetSelectedText());
}

bool ShapePanel::HasNewPlace() const { return text && !(text->GetText() == DescribePlace(kind, edited).c_str()); }

bool ShapePanel::HasChanges() const {
  return edited && (std::ranges::any_of(numbers, &Number::IsTyped) || HasNewOperation() || HasNewPlace());
}

void ShapePanel::Change(const QORISpecObject_var& part) {
  if (!HasChanges()) return;
  for (const Number& number : numbers)
    if (number.IsTyped()) number.parameter->PutReal(number.entry->GetValue());
  if (HasNewOperation()) edited->GetAttribute("Operation")->SetString(operation->GetSelectedText());
  if (HasNewPlace()) PlaceAnew(kind, edited, text->GetText().ToUtf8());
  UpdateIfAutomatic(part);
  if (kind.ChangesSolid()) TellIfIdle(edited);
}

// What comes to another place is a copy there: its panel would close, and what was typed in it be lost.
bool ShapePanel::MayBeCut(const QORListValQORBaseUnknown_var& selected, const QORPathElement*) {
  for (QORDlgDialog* dialog : QORDlgDialog::GetShownDialogs()) {
    auto* panel = dynamic_cast<ShapePanel*>(dialog->GetFather());
    if (!panel || !panel->HasChanges()) continue;
    for (const QORBaseUnknown_var& one : selected) {
      auto* path = dynamic_cast<QORPathElement*>(one->GetImpl());
      QORISpecObject_var feature = path ? qor::Take(path->Search(QORISpecObject::ClassId())) : one;
      if (!feature || !qor::IsWithin(panel->edited, feature)) continue;
      QORUnicodeString name = qor::AliasOf(panel->edited);
      qor::TellUser(QORMsgCatalog::BuildMessage("ShapeCommands", "PanelFirst", &name, 1));
      return false;
    }
  }
  return true;
}

QOR_AT_LOAD { QORCCP_Actor::AddCutCheck(ShapePanel::MayBeCut); };

// People may work on another component of the assembly by now.
void ShapePanel::ReturnToPart() {
  if (!(GetPartAtWork() == qor::PartOf(edited))) QORFrmEditor::GetCurrentEditor()->SetActivePath(place);
}

// What is refused is told, and the panel stays. A shape that cannot be built stays too, to be mended by another edit.
bool ShapePanel::Commit() {
  if (edited) ReturnToPart();
  QORISpecObject_var part = GetPartAtWork();
  if (!part) RefuseInput("No part is being edited.");
  if (!edits)
    Make(part);
  else if (edited)  // else it was taken back in the meantime
    Change(part);
  return true;
}

bool IsReferencePlane(const QORISpecObject_var& feature) {
  QORIPrtPart_var part = qor::PartIn(feature->GetFeatContainer());
  return part && part->GetReferencePlanes().Locate(feature);
}

// A double click on a shape opens its panel again.
class ShapeEdit : public QORExtIEdit {
  QOR_CLASS(ShapeEdit, QORExtIEdit)

  QORCommand* Activate(QORPathElement*) override {
    QORISpecObject_var feature(GetImpl());
    return NewShapePanel(*FindShapeKind(feature), feature);
  }
};
QOR_REGISTER(ShapeEdit, DataExtension, "QORShapeDesign", "MechanicalFormFeature", "MechanicalContextualFeature",
             "HSXGeom")

// What follows an element elsewhere has no place of its own, and reference planes stay.
int HasPanel(QORBaseUnknown* object, const GUID*) {
  QORISpecObject_var feature(object);
  return FindShapeKind(feature) && !QORIMechanicalImport_var(feature) && !IsReferencePlane(feature);
}
QOR_ANSWERS_IF(ShapeEdit, QORIEdit, HasPanel)
}  // namespace

QORCommand* NewShapePanel(const ShapeKind& kind, const QORISpecObject_var& edited) {
  if (!GetPartAtWork()) RefuseInput("No part is being edited.");
  if (!edited && !kind.IsSketch()) NeedClosedSketch();
  ShapePanel* open = ShapePanel::FindOpen(kind, edited);
  if (!open) return new ShapePanel(kind, edited);
  open->GetDialog()->ComeToFront();
  return open;
}
}  // namespace neighbours
