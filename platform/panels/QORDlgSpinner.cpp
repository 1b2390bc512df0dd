#include "panels/QORDlgSpinner.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "commands/frame/QORApplicationFrame.h"
#include "panels/entries.h"
#include "system/catalogs.h"
#include "system/processes.h"

QORDlgSpinner::QORDlgSpinner(QORDialog* parent, const QORString& name, unsigned long style)
    : QORDlgEditor(parent, name, style) {
  SetText(QORDlgSpinner::Write(value));
}

void QORDlgSpinner::SetValue(double given, int notify) {
  value = given;
  SetText(Write(value), notify);
}

void QORDlgSpinner::SetRange(double from, double to) {
  minimum = from;
  maximum = to;
  Touch();
}

void QORDlgSpinner::SetRange(double from, double to, int steps) {
  SetRange(from, to);
  if (steps > 0) SetStep((to - from) / steps);
}

int QORDlgSpinner::UserStep(int steps) {
  return UserType(Write(std::clamp(value + steps * GetStep(), GetMinimum(), std::max(GetMinimum(), GetMaximum()))));
}

// Only a conversion of real numbers is ever handed to the C library.
void QORDlgSpinner::SetFormat(const QORString& given) {
  const std::string& text = given.Characters();
  before = "";
  behind = "";
  conversion = "%g";
  bool found = false;
  for (size_t i = 0; i < text.size(); ++i) {
    size_t end = text[i] == '%' && !found ? text.find_first_not_of("+-0123456789.", i + 1) : text.npos;
    if (end != text.npos && std::string_view("feg").find(text[end]) != std::string_view::npos) {
      conversion = text.substr(i, end - i + 1);
      found = true;
      i = end;
    } else if (text[i] != '%') {
      (found ? behind : before) += text[i];
    }
  }
  ShowValue();
}

QORUnicodeString QORDlgSpinner::Write(double number) const {
  qor::EnglishNumbers decimalPoint;
  char text[400];
  std::snprintf(text, sizeof text, conversion.c_str(), number);
  return QORUnicodeString(before + text + behind).Strip();
}

std::optional<double> QORDlgSpinner::Read(const QORUnicodeString& entry) const {
  std::string text = entry.Strip().ToUtf8();
  if (!before.empty() && text.starts_with(before)) text.erase(0, before.size());
  double number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  QORUnicodeString rest = QORUnicodeString(end).Strip();
  bool whole = rest.IsEmpty() || rest == QORUnicodeString(behind).Strip();
  return error == std::errc() && whole ? std::optional(number) : std::nullopt;
}

bool QORDlgSpinner::IsWithin(double number) const {
  return std::isfinite(number) && number >= GetMinimum() && number <= GetMaximum();
}

int QORDlgSpinner::TakeText(const QORUnicodeString& entry) {
  if (IsReadOnly() || !Fits(entry)) return 0;
  qor::KeepEntry(*this);
  std::optional<double> number = Read(entry);
  bool wasFaulty = !GetFault().IsEmpty();
  bool isTaken = number && IsWithin(*number), isNew = isTaken && !(Write(*number) == Write(value));
  if (isNew) value = *number;  // else only what the text had rounded off would change
  Put(isTaken ? Write(value) : entry, isNew, true);
  auto* frame = QORApplicationFrame::GetFrame();
  if (frame && (!isTaken || wasFaulty)) frame->SetMessage(GetFault());
  return 1;
}

void QORDlgSpinner::PutBack(const Content& former) {
  value = former.value;
  QORDlgEditor::PutBack(former);
}

// What people mean who write decimals with a comma; else the present value.
double QORDlgSpinner::FindExample() const {
  QORUnicodeString text = GetText();
  text.ReplaceSubString(",", ".");
  const std::optional<double> meant = Read(text);
  return meant && IsWithin(*meant) ? *meant : value;
}

// A number that the program has set may lie out of bounds: those are for people.
QORUnicodeString QORDlgSpinner::GetFault() const {
  std::optional<double> number = Read(GetText());
  if (GetText() == Write(value) || (number && IsWithin(*number))) return "";
  bool isNumber = number && !std::isnan(*number), isLow = isNumber && *number < GetMinimum();
  double example = !isNumber ? FindExample() : isLow ? GetMinimum() : GetMaximum();
  QORUnicodeString parameters[] = {GetText(), Write(example)};
  return QORMsgCatalog::BuildMessage("QORDlgSpinner",
                                     !isNumber ? "Unreadable"
                                     : isLow   ? "TooLow"
                                               : "TooHigh",
                                     parameters, 2);
}
