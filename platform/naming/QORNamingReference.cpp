#include "naming/QORNamingReference.h"

#include <algorithm>

#include "naming/QORReportErrors.h"
#include "naming/label.h"

QOR_REGISTER(QORNamingReference, Implementation, "QORGngName")
QOR_REGISTER(QORNamingAtom, Implementation, "QORGngName")
QOR_REGISTER(QORNamingEtiquette, Implementation, "QORGngName")

namespace {
constexpr int MaxDepth = 2000;  // texts come from scripts: a deeper one would only exhaust the stack
constexpr std::string_view Marks = "(),";

// Texts are pasted into scripts between quotes, so none may hold a quote or a line end.
bool IsPlain(char c) {
  return Marks.find(c) == Marks.npos && c != '%' && c != '"' && static_cast<unsigned char>(c) >= ' ';
}

std::string Written(const QORNamingReference* reference) {
  auto text = reference->PrintableName().GetPrintable().ToUtf8();
  return reference->IsAKindOf(QORNamingEtiquette::ClassName()) ? text : qor::naming::Escape(text, IsPlain);
}

class TextReader {
 public:
  explicit TextReader(std::string_view text) : text(text), rest(text) {}

  QORNamingReference* ReadAll() {
    Arguments read{{Read(0)}};
    if (!rest.empty()) Refuse();
    return std::exchange(read.list, {})[1];
  }

 private:
  // What was read is not lost when something faulty comes behind it.
  struct Arguments {
    QORListPtrQORNamingReference list;

    ~Arguments() {
      for (auto* argument : list) argument->Release();
    }
  };

  [[noreturn]] void Refuse() const {
    qor::Raise(new QORReportInternalError(("no naming reference: " + std::string(text)).c_str()));
  }

  bool Take(char mark) {
    if (rest.empty() || rest.front() != mark) return false;
    rest.remove_prefix(1);
    return true;
  }

  QORNamingReference* Read(int depth) {
    auto written = rest.substr(0, std::min(rest.find_first_of(Marks), rest.size()));
    rest.remove_prefix(written.size());
    std::string name;
    if (depth > MaxDepth || !qor::naming::Unescape(written, name)) Refuse();
    if (!Take('(')) return new QORNamingAtom(name);
    Arguments arguments;
    if (!Take(')')) {
      do arguments.list.Append(Read(depth + 1));
      while (Take(','));
      if (!Take(')')) Refuse();
    }
    return new QORNamingEtiquette(QORNamingPrintable(name), std::exchange(arguments.list, {}));
  }

  std::string_view text, rest;
};
}  // namespace

QORNamingReference* QORNamingPrintable::BuildReference() const {
  auto utf8 = text.ToUtf8();
  return utf8.find_first_of("()") == utf8.npos ? new QORNamingAtom(text) : TextReader(utf8).ReadAll();
}

QORNamingEtiquette::QORNamingEtiquette(const QORNamingPrintable& keyword, const QORListPtrQORNamingReference& arguments)
    : type(new QORNamingAtom(keyword.GetPrintable())), arguments(arguments) {}

QORNamingEtiquette::~QORNamingEtiquette() {
  type->Release();
  for (auto* argument : arguments) argument->Release();
}

QORNamingPrintable QORNamingEtiquette::PrintableName() const {
  std::string text = Written(type) + '(';
  for (int i = 1; i <= arguments.Size(); ++i) text += (i > 1 ? "," : "") + Written(arguments[i]);
  return QORNamingPrintable(text + ')');
}
