#include "knowledge/QORCkeImportServices.h"

#include <fstream>

#include "features/QORISpecObject.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORKweServices.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/magnitudes.h"
#include "system/files.h"

namespace {
struct Line {
  std::string name, value, formula;
};

// The part in front of a separator. Inside back-quotes no character separates.
std::string Cut(std::string& rest, const char* separators) {
  std::size_t from = rest[0] == '`' ? rest.find('`', 1) : 0;
  std::size_t end = std::min(rest.find_first_of(separators, from == std::string::npos ? 0 : from), rest.size());
  std::string front = QORUnicodeString(rest.substr(0, end)).Strip().ToUtf8();
  rest.erase(0, end + 1);
  return front;
}

// A bare number that would not be shown as it was written, as 007 or 1.10, is rather a text.
QORICkeParm_var Make(const Line& line, const QORICkeParmFactory_var& factory) {
  const std::string& text = line.value;
  if (text == "true" || text == "false")
    return factory->MakeBoolean(line.name, text == "true" ? QORCke::True : QORCke::False);
  std::optional<cke::Quantity> quantity = cke::ReadQuantity(text);
  if (quantity && (*quantity->unit->symbol || cke::Shown(quantity->inMKS) == text))
    return factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude(quantity->unit->magnitude), line.name,
                                    quantity->inMKS);
  bool isQuoted = text.size() > 1 && text.front() == '"' && text.back() == '"';
  return factory->MakeText(line.name, isQuoted ? text.substr(1, text.size() - 2) : text);
}
}  // namespace

HRESULT QORCkeImportServices::CreateParmAndFormulasFromFile(const QORUnicodeString& path,
                                                            const QORIParmPublisher_var& set, int userAccess) {
  std::ifstream file(qor::NativePath(path));
  QORISpecObject_var owner = set;
  if (!file || !owner) return E_FAIL;
  QORICkeParmFactory_var factory = owner->GetFeatContainer();

  // A formula may read parameters that come later.
  std::vector<std::pair<QORICkeParm_var, std::string>> formulas;
  for (std::string rest; std::getline(file, rest);) {
    if (!rest.empty() && rest.back() == '\r') rest.pop_back();
    if (rest.find_first_of("\t=") == std::string::npos) continue;
    Line line;
    line.name = Cut(rest, "\t=");
    line.value = Cut(rest, "\t");
    line.formula = Cut(rest, "\t");
    QORICkeParm_var parameter = Make(line, factory);
    parameter->SetUserAccess(userAccess);
    set->Append(parameter);
    if (!line.formula.empty()) formulas.emplace_back(parameter, line.formula);
  }
  HRESULT status = S_OK;
  for (auto& [parameter, body] : formulas) {
    QORError* error = qor::Guard(
        [&] { QORKweServices::AddToCurrentRelationSet(factory->MakeFormula("", "", parameter, {}, body, set), set); });
    if (error) {
      Flush(error);
      status = E_INVALIDARG;
    }
  }
  return status;
}
