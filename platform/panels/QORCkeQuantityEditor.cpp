#include "panels/QORCkeQuantityEditor.h"

#include <charconv>

#include "knowledge/QORICkeUnit.h"
#include "knowledge/magnitudes.h"
#include "panels/QORCkeUnitFrame.h"

QORCkeQuantityEditor::QORCkeQuantityEditor(QORDialog* parent, const QORString& name,
                                           const QORICkeMagnitude_var& magnitude, unsigned long style)
    : QORDlgSpinner(parent, name, style) {
  Set(magnitude, 0);
}

void QORCkeQuantityEditor::Set(const QORICkeMagnitude_var& given, double value) {
  magnitude = given;
  SetValue(value);
}

void QORCkeQuantityEditor::SetPrecision(int digits) {
  precision = digits;
  ShowValue();
}

static bool Measures(const cke::UnitRecord& unit, const QORICkeMagnitude_var& magnitude) {
  if (!magnitude) return false;
  std::string name = magnitude->Name().ToUtf8();
  const cke::Dimension& dimension = cke::RecordOf(unit.magnitude).dimension;
  return name == unit.magnitude || (!dimension.IsNone() && dimension == cke::RecordOf(name).dimension);
}

std::optional<double> QORCkeQuantityEditor::Read(const QORUnicodeString& entry) const {
  std::optional<cke::Quantity> quantity = cke::ReadQuantity(entry.ToUtf8());
  if (!quantity) return std::nullopt;
  if (!*quantity->unit->symbol) return !magnitude ? quantity->inMKS : magnitude->DisplayUnit()->ToMKS(quantity->inMKS);
  return Measures(*quantity->unit, magnitude) ? std::optional(quantity->inMKS) : std::nullopt;
}

QORUnicodeString QORCkeQuantityEditor::Write(double number) const {
  QORICkeUnit_var unit = !magnitude ? QORICkeUnit_var() : magnitude->DisplayUnit();
  if (!!unit) number = unit->FromMKS(number);
  char text[60];
  char* end = std::to_chars(text, text + sizeof text, number + 0.0, std::chars_format::general, precision).ptr;
  return QORUnicodeString(std::string(text, end)) + (!unit ? QORUnicodeString() : unit->Symbol());
}

int QORCkeQuantityEditor::CountCharacters(const QORUnicodeString& entry) const {
  std::string text = entry.Strip().ToUtf8();
  double number = 0;
  return int(std::from_chars(text.data(), text.data() + text.size(), number).ptr - text.data());
}

QORCkeUnitFrame::QORCkeUnitFrame(QORDialog* parent, const QORString& name, const QORICkeMagnitude_var& magnitude,
                                 double value, unsigned long style)
    : QORDlgFrame(parent, name), editor(new QORCkeQuantityEditor(this, "Value", magnitude, style)) {
  editor->SetStep(0);
  editor->SetValue(value);
  AttachFourSides(editor);
}
