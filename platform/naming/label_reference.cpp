#include "naming/label_reference.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "features/members.h"
#include "naming/QORIJournalingNames.h"
#include "naming/QORIJournalingSpec.h"
#include "naming/identifiers.h"

namespace qor::naming {
namespace {
struct Keyword {
  Label::Kind kind;
  const char* text;
};

constexpr Keyword keywords[] = {{Label::Node, "Face"},     {Label::Piece, "Piece"},   {Label::Edge, "Edge"},
                                {Label::Border, "Border"}, {Label::Vertex, "Vertex"}, {Label::Corner, "Corner"},
                                {Label::Begin, "From"},    {Label::End, "To"},        {Label::Lower, "Lower"},
                                {Label::Upper, "Upper"}};
constexpr const char* Limits = "Limits";

// The features of a context by the names that scripts use. Two of one name are told apart by a hint, as in Sketch.1#12.
class FeatureNames {
 public:
  explicit FeatureNames(const QORINamingContext_var& context) : context(context) {}

  std::string Write(int number) const {
    auto feature = FindFeature(number, context);
    auto name = feature ? NameOf(feature) : std::string();
    bool isClear = feature && !FindLast(name, number);
    return isClear ? name : name + '#' + std::to_string(number);
  }

  int Read(const std::string& text) const {  // 0 when there is no such feature
    if (int last = FindLast(text)) return last;
    auto hint = text.rfind('#');
    int number = 0;
    if (hint == text.npos) return 0;
    std::from_chars(text.data() + hint + 1, text.data() + text.size(), number);
    auto feature = FindFeature(number, context);
    if (!hint) return feature ? number : 0;
    auto name = text.substr(0, hint);
    return feature && NameOf(feature) == name ? number : FindLast(name);
  }

 private:
  static std::string NameOf(const QORISpecObject_var& feature) {
    QORUnicodeString name;
    QORIJournalingSpec_var journaling = feature;
    if (!journaling || journaling->GetJournalingName(name) != S_OK) name = feature->GetName();
    return name.ToUtf8();
  }

  // The number of the newest feature of that name, but for one; 0 when there is none.
  int FindLast(const std::string& name, int except = 0) const {
    QORBaseUnknown_var members = context;
    auto candidates = FindMembers(members, name.c_str());
    if (QORIJournalingNames_var composed = members) composed->ListCandidates(name.c_str(), candidates);
    int last = 0;
    for (int i = candidates.Size(); i > 0; --i) {
      auto& feature = candidates[i];
      int number = feature ? NumberOf(feature) : 0;
      if (number > last && number != except && NameOf(feature) == name) last = number;
    }
    return last;
  }

  QORINamingContext_var context;
};

class ReferenceWriter {
 public:
  explicit ReferenceWriter(const QORINamingContext_var& context) : features(context) {}

  QORNamingReference* Write(const Label* label) {
    if (!label) return Atom("");
    QORListPtrQORNamingReference arguments;
    if (label->kind == Label::Node) {
      auto [known, isNew] = nodes.emplace(label, int(nodes.size()) + 1);
      if (!isNew) return Atom('@' + std::to_string(known->second));
      arguments = {Atom(features.Write(label->tag)), Atom(label->name)};
    }
    for (auto* part : label->parts) arguments.Append(Write(part));
    for (auto& limits : label->limits)
      if (!limits.empty()) arguments.Append(WriteList(Limits, limits));
    if (label->rank) arguments.Append(Atom('#' + std::to_string(label->rank) + '/' + std::to_string(label->count)));
    auto keyword =
        std::find_if(std::begin(keywords), std::end(keywords), [&](auto& k) { return k.kind == label->kind; });
    return new QORNamingEtiquette(QORNamingPrintable(keyword->text), arguments);
  }

 private:
  static QORNamingReference* Atom(const std::string& text) { return new QORNamingAtom(text); }

  QORNamingReference* WriteList(const char* keyword, const Label::List& labels) {
    QORListPtrQORNamingReference arguments;
    for (auto* label : labels) arguments.Append(Write(label));
    return new QORNamingEtiquette(QORNamingPrintable(keyword), arguments);
  }

  FeatureNames features;
  std::map<const Label*, int> nodes;  // in the order in which they begin
};

// Turns the reference into the text of a label, which then is read and checked as any other.
class ReferenceReader {
 public:
  explicit ReferenceReader(const QORINamingContext_var& context) : features(context) {}

  std::string Read(const QORNamingReference* reference) {
    auto text = reference->PrintableName().GetPrintable().ToUtf8();
    if (!reference->IsAKindOf(QORNamingEtiquette::ClassName())) return text;
    auto* etiquette = static_cast<const QORNamingEtiquette*>(reference);
    auto& arguments = etiquette->GetArgument();
    auto type = etiquette->GetType()->PrintableName().GetPrintable();
    auto keyword = std::find_if(std::begin(keywords), std::end(keywords), [&](auto& k) { return type == k.text; });
    if (keyword == std::end(keywords)) return type == Limits ? ';' + Join(arguments, 1) : "?";
    std::string start = std::string(1, char(keyword->kind)) + '(';
    if (keyword->kind != Label::Node) return start + Join(arguments, 1) + ')';
    if (arguments.Size() < 2) return "?";
    int number = features.Read(Read(arguments[1]));
    isComplete &= number != 0;
    start += std::to_string(number) + ',' + Escape(Read(arguments[2]), IsPlainInName);
    return start + (arguments.Size() > 2 ? "," : "") + Join(arguments, 3) + ')';
  }

  bool isComplete = true;  // all features are still there

 private:
  std::string Join(const QORListPtrQORNamingReference& arguments, int first) {
    std::string joined;
    for (int i = first; i <= arguments.Size(); ++i) {
      auto text = Read(arguments[i]);
      if (!text.empty() && text[0] == '#') text = ';' + text;
      joined += (i > first && text[0] != ';' ? "," : "") + text;
    }
    return joined;
  }

  FeatureNames features;
};
}  // namespace

QORNamingReference* NewReference(const Label* label, const QORINamingContext_var& context) {
  return ReferenceWriter(context).Write(label);
}

const Label* ReadReference(const QORNamingReference* reference, const QORINamingContext_var& context) {
  if (!reference) return nullptr;
  ReferenceReader reader(context);
  auto* label = Parse(reader.Read(reference));
  return reader.isComplete ? label : nullptr;
}
}  // namespace qor::naming
