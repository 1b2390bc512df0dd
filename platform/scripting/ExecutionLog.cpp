#include "scripting/ExecutionLog.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <deque>
#include <map>
#include <optional>
#include <ranges>
#include <set>
#include <sstream>
#include <unordered_map>

#include "features/QORIAlias.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/records/catalogs.h"
#include "scripting/HandWork.h"
#include "scripting/QORBaseObject.h"
#include "scripting/QORIExecLogEnv.h"
#include "scripting/QORIGenTrac.h"
#include "scripting/ZALVOCollection.h"
#include "scripting/ZALVODocument.h"
#include "scripting/dispatch.h"
#include "scripting/document_names.h"
#include "system/errors.h"
#include "system/numbers.h"

namespace {

// A call as its maker describes it.
class CallRecord : public qor::Answers<qor::Object, QORICallTrac2> {
  QOR_CLASS(CallRecord, QORBaseUnknown)

  void SetMethod(const char* name, int place) override {
    method = name;
    resultPlace = place;
  }

  void SetInterface(const char* name) override { face = name; }

  void SetReceiver(QORBaseUnknown* object) override { receiver = object; }

  void SetInteger(int place, long value) override { arguments[place] = value; }

  void SetReal(int place, double value) override { arguments[place] = value; }

  void SetBoolean(int place, bool value) override { arguments[place] = value; }

  void SetText(int place, const QORUnicodeString& value) override { arguments[place] = value; }

  void SetArray(int place, const SAFEARRAY& value) override { arguments[place] = value; }

  void SetObject(int place, QORBaseUnknown* value, int) override { arguments[place] = value; }

  bool IsFilled() const { return !method.empty() && receiver != nullptr; }

  std::string method, face;
  QORBaseUnknown_var receiver;
  std::map<int, qor::Variant> arguments;  // by place, the result among them
  int resultPlace = 0;
};
QOR_REGISTER(CallRecord, Implementation, "SysKernel")
QOR_ANSWERS(CallRecord, QORICallTrac2)

// A finished line.
struct Entry {
  long number = 0;
  std::string call;
  QORBaseUnknown_var document, result;  // of the receiver, and what it gave; held while recording
  bool hasResult = false, failed = false;
  int transaction = 0;
  bool onlyAsks = false;  // it changed nothing
  bool undone = false;
  bool isStale = false;         // it could get another answer by now
  int goneWith = 0;             // then the transaction that was undone under it, if it was not done again
  std::vector<long> uses;       // the entries that gave its objects
  std::vector<long> withdraws;  // then it is no call: what those entries gave was deleted by hand
  bool isLost = false;          // it names what people made by hand and no call makes
  bool isVoid = false;          // it can't be played, or what it gave was withdrawn
};

// One that lines name. They have its number in place of the name until they are written: who saves it under another
// name while recording plays all of them on that one.
struct NamedDocument {
  QORBaseUnknown_var document;  // held while it may get another name
  std::string place, name;
};

struct Log {
  std::deque<Entry> entries;  // their numbers count from 1
  // The numbers of the entries that gave an object, oldest first. Objects that are no features tell themselves what
  // they are equal to: nothing finds them but asking each.
  using Places = std::unordered_map<const void*, std::vector<long>>;
  Places byExtension, byFeature;
  std::vector<long> others;
  bool recording = false;
  // The document that names begin from, and the one in whose window it is: held while recording, as another could take
  // its place.
  QORBaseUnknown_var home, shown;
  std::vector<NamedDocument> documents;
  int depth = 0;                           // of calls through Invoke
  CallRecord* current = nullptr;           // what QueryActiveLog2 hands out
  std::optional<qor::HandWork> handWork;   // only while recording
  std::vector<QORBaseUnknown_var> silent;  // others tell what becomes of these
};

Log& log() {
  static auto* made = new Log;
  return *made;
}

long Insert(const CallRecord&);
void NameMovedDocuments();

const void* ExtensionOf(QORBaseUnknown* object) { return dynamic_cast<const void*>(object); }

bool SameExtension(QORBaseUnknown* a, QORBaseUnknown* b) { return ExtensionOf(a) == ExtensionOf(b); }

void SetResult(Entry& entry, QORBaseUnknown* object) {
  entry.result = object;
  entry.hasResult = object != nullptr;
  if (!object) return;
  log().byExtension[ExtensionOf(object)].push_back(entry.number);
  (QORISpecObject_var(object) ? log().byFeature[ExtensionOf(object->GetImpl())] : log().others).push_back(entry.number);
}

bool HasChangedNothing(int transaction) { return transaction && features::Journal::Get().IsEmpty(transaction); }

bool CanBePlayed(const Entry& entry) {
  auto isVoid = [](long number) { return log().entries[std::size_t(number) - 1].isVoid; };
  return !entry.undone && !entry.isLost && entry.withdraws.empty() && std::ranges::none_of(entry.uses, isVoid);
}

void FindVoid() {
  std::set<long> withdrawn;
  for (const Entry& entry : log().entries)
    if (!entry.undone) withdrawn.insert(entry.withdraws.begin(), entry.withdraws.end());
  for (Entry& entry : log().entries) entry.isVoid = withdrawn.contains(entry.number) || !CanBePlayed(entry);
  std::set<long> used;
  for (Entry& entry : log().entries | std::views::reverse) {
    entry.isVoid |= entry.isStale && !used.contains(entry.number);
    if (!entry.isVoid) used.insert(entry.uses.begin(), entry.uses.end());
  }
}

// What undo takes back does not happen when the log is played. What was only asked since then could get another answer,
// such as the third of a list: it goes and comes back with what was undone, and what was asked in between goes for
// good. What a later change needs stays with that: it was made in another document, where nothing was turned.
void MarkUndone(int first, int last, bool back) {
  if (log().recording) log().handWork->MarkUndone(first, last, back);
  auto isTurned = [&](int transaction) { return transaction >= first && transaction <= last; };
  bool turned = false;
  for (Entry& entry : log().entries) {
    if (isTurned(entry.transaction)) {
      entry.undone = back;
      turned = true;
    } else if (turned && entry.onlyAsks && !entry.undone && !entry.isStale) {
      entry.isStale = true;
      entry.goneWith = back ? last : 0;
    } else if (!back && isTurned(entry.goneWith)) {
      entry.isStale = false;
    }
  }
  FindVoid();
}

// Nor does what was done in a document that closed without being saved, while what was undone there is in its file.
// What was asked there stays if others need it.
void MarkThrownAway(const features::Document& document, const std::set<int>& transactions) {
  if (!log().recording || log().depth) return;  // a call that closes it does so again when it is played
  log().handWork->MarkThrownAway(document, transactions);
  for (Entry& entry : log().entries) {
    if (QORDocument::Of(entry.document) != &document) continue;
    entry.isStale |= entry.onlyAsks;
    if (transactions.contains(entry.transaction)) {
      entry.undone = !entry.undone;
      entry.transaction = 0;  // nothing turns it any more
    }
    entry.goneWith = 0;
  }
  FindVoid();
}

// No call deletes a body. One that a call made is not made at all when the log is played.
bool Withdraw(features::Feature& deleted) {
  auto givers = log().byFeature.find(ExtensionOf(&deleted));
  if (givers == log().byFeature.end() || !log().handWork->IsNew(deleted)) return false;
  Entry entry;
  entry.number = long(log().entries.size()) + 1;
  entry.transaction = features::Journal::Get().Current();
  entry.withdraws = givers->second;
  log().entries.push_back(entry);
  FindVoid();
  return true;
}

bool IsSilent(const QORBaseUnknown_var& object) {
  return std::ranges::any_of(log().silent, [&](auto& one) { return one == object; });
}

void Hear(features::Feature& feature, features::Journal::Deed deed) {
  bool isByCall = log().depth > 0 || IsSilent(&feature);
  if (isByCall && deed == features::Journal::Changed) return;
  bool isTold = isByCall || (deed == features::Journal::Removed && Withdraw(feature));
  log().handWork->Hear(feature, deed, isTold);
}

// What names of objects are searched in; only while recording.
void ForgetResults() {
  for (Entry& entry : log().entries) entry.document = entry.result = nullptr;
  NameMovedDocuments();
  for (NamedDocument& named : log().documents) named.document = nullptr;
  log().home = log().shown = nullptr;
  log().byExtension.clear();
  log().byFeature.clear();
  log().others.clear();
}

// Names of objects.

std::string InQuotes(const QORUnicodeString& text) {
  std::string quoted = "\"";
  for (char c : text.ToUtf8()) {
    if (c == '"' || c == '\\') quoted += '\\';
    quoted += c == '\n' ? std::string("\\n") : std::string(1, c);
  }
  return quoted + "\"";
}

// The name of a child; brothers of the same name are told apart by their number.
std::string ChildName(const QORISpecObject_var& father, const QORISpecObject_var& child) {
  QORUnicodeString name = child->GetName();
  int number = 1;
  for (const QORISpecObject_var& brother : father->ListComponents()) {
    if (brother == child) break;
    if (brother->GetName() == name) ++number;
  }
  return InQuotes(name) + (number > 1 ? "#" + std::to_string(number) : "");
}

std::string PathOf(QORISpecObject_var feature) {
  std::string path;
  for (QORISpecObject_var father = feature->GetFather(); !!father; father = feature->GetFather()) {
    path = "/" + ChildName(father, feature) + path;
    feature = father;
  }
  return path.empty() ? "/" : path;
}

void NameDocument(NamedDocument& named) {
  QORDocument& document = *QORDocument::Of(named.document);
  named.place = document.GetPlace();
  named.name = qor::NameOfDocument(document, {QORDocument::Of(log().home), QORDocument::Of(log().shown)});
}

bool HasMoved(const NamedDocument& named) {
  return named.document != nullptr && QORDocument::Of(named.document)->GetPlace() != named.place;
}

void NameMovedDocuments() {
  for (NamedDocument& named : log().documents)
    if (HasMoved(named)) NameDocument(named);
}

// By a call, which does so again when it is played: only later lines have the new name.
void LeaveMovedDocuments() {
  for (NamedDocument& named : log().documents)
    if (HasMoved(named)) named.document = nullptr;
}

// Quotes in texts are escaped, so nothing else looks like such a number.
std::string WithDocumentNames(std::string call) {
  for (std::size_t at = 0; (at = call.find("@\"", at)) != std::string::npos;) {
    at += 2;
    std::size_t number = 0;
    auto read = std::from_chars(call.data() + at, call.data() + call.size(), number);
    if (read.ec != std::errc()) continue;
    const std::string name = InQuotes(log().documents[number].name.c_str());
    call.replace(at - 1, read.ptr - call.data() - at + 2, name);
    at += name.size() - 1;
  }
  return call;
}

// What stands before the names of objects in another document than that of the first call, which may be closed by now.
std::string PlaceOf(QORBaseUnknown* object) {
  QORDocument* document = QORDocument::Of(object);
  if (!log().home.Get()) log().home = document;
  QORDocument* home = QORDocument::Of(log().home);
  if (!document || document == home) return "";
  auto& documents = log().documents;
  auto named = std::ranges::find_if(documents, [&](auto& one) { return QORDocument::Of(one.document) == document; });
  if (named == documents.end()) named = documents.insert(named, {document, "", ""});
  // Another one of its name may be open by now. The name with the folder is always right.
  if (HasMoved(*named) || named->name.find('/') == std::string::npos) NameDocument(*named);
  return "@\"" + std::to_string(named - documents.begin()) + "\"";
}

// The last line that gave it, among those that count.
template <class Fits>
std::string NameOfResult(const std::vector<long>& numbers, Fits fits) {
  for (auto number = numbers.rbegin(); number != numbers.rend(); ++number) {
    const Entry& entry = log().entries[std::size_t(*number) - 1];
    if (!entry.isVoid && fits(entry.result)) return "$" + std::to_string(*number);
  }
  return "";
}

std::string NameIn(const Log::Places& places, const void* key) {
  auto found = places.find(key);
  return found == places.end() ? "" : NameOfResult(found->second, [](auto&) { return true; });
}

std::string NameOfEqual(QORBaseUnknown* object) {
  if (QORISpecObject_var(object)) return NameIn(log().byFeature, ExtensionOf(object->GetImpl()));
  return NameOfResult(log().others, [&](auto& result) { return result->IsEqual(object) != 0; });
}

// Asks the object itself, then its owners, by which call a script gets it.
std::string NameByTrace(QORBaseUnknown* object) {
  QORISpecObject_var feature = object;
  for (QORBaseUnknown_var asked = object; asked != nullptr; asked = feature) {
    QORIGenTrac_var tracer = asked;
    QORICallTrac2* given = nullptr;
    if (QORError* error = qor::Guard([&] { given = !tracer ? nullptr : tracer->GiveTrace(object); })) Flush(error);
    QORBaseUnknown_var held = qor::Take(static_cast<QORBaseUnknown*>(given));
    auto* record = dynamic_cast<CallRecord*>(given);
    if (record && record->IsFilled() && !SameExtension(record->receiver, object))
      return "$" + std::to_string(Insert(*record));
    feature = !feature ? nullptr : feature->GetFather();
  }
  return "";
}

std::string NameOf(QORBaseUnknown* object) {
  if (!object) return "null";
  if (std::string name = NameIn(log().byExtension, ExtensionOf(object)); !name.empty()) return name;
  QORISpecObject_var feature = object;
  bool isTop = !!feature && !feature->GetFather();
  if (isTop && (object == object->GetImpl() || SameExtension(qor::ScriptingObject(feature), object)))
    return PlaceOf(object) + "/";
  if (std::string name = NameByTrace(object); !name.empty()) return name;
  if (std::string name = NameOfEqual(object); !name.empty()) return name;
  if (!!feature) return PlaceOf(object) + PathOf(feature);
  return dynamic_cast<ZALVODocument*>(object) ? PlaceOf(object) + "document" : "unknown";
}

// The object that a call gave; of several outputs the last one that is an object.
QORBaseUnknown* ObjectIn(const VARIANT& result) {
  if (result.kind == VARIANT::Object) return result.object;
  if (result.kind == VARIANT::Array)
    for (long i = result.array->count; i > 0; --i)
      if (QORBaseUnknown* object = ObjectIn(result.array->values[i - 1])) return object;
  return nullptr;
}

// The interface by which the receiver can be asked for again: the most derived one of its class that its object gives.
std::string FaceOf(QORBaseDispatch* receiver, QORMetaClass* declaring) {
  for (auto* table : qor::TablesOf(receiver)) {
    auto* face = table->face;
    while (face && face != declaring) face = face->base;
    if (face && qor::Take(receiver->QueryInterface(table->face->name.c_str())) != nullptr) return table->face->name;
  }
  return declaring->name;
}

long Insert(const CallRecord& record) {
  Entry entry;
  auto nameOf = [&](QORBaseUnknown* object) {
    std::string name = NameOf(object);
    const features::Feature* feature = features::FeatureOf(object);
    if (name.starts_with('$'))
      entry.uses.push_back(std::stol(name.substr(1)));
    else
      entry.isLost |= feature && log().handWork->HasMade(*feature);
    return name;
  };
  std::string receiver = nameOf(record.receiver), arguments;
  entry.document = QORDocument::Of(record.receiver);
  if (!entry.document && !entry.uses.empty()) entry.document = log().entries[std::size_t(entry.uses[0]) - 1].document;
  for (auto& [place, value] : record.arguments)
    if (place != record.resultPlace) qor::AddToList(arguments, qor::WriteValue(value, nameOf));
  entry.call = receiver + " " + record.face + "." + record.method + "(" + arguments + ")";
  entry.transaction = features::Journal::Get().Current();
  entry.onlyAsks = HasChangedNothing(entry.transaction);
  entry.number = long(log().entries.size()) + 1;
  entry.isVoid = !CanBePlayed(entry);
  log().entries.push_back(entry);
  auto result = record.arguments.find(record.resultPlace);
  if (result != record.arguments.end()) SetResult(log().entries.back(), ObjectIn(result->second));
  return entry.number;
}

// A command often writes at its end, when its last input changed nothing more. That is undone with what the earlier
// ones did.
void JoinLastChange(std::size_t firstEntry) {
  int transaction = features::Journal::Get().Current();
  while (HasChangedNothing(transaction)) --transaction;
  for (std::size_t i = firstEntry; i < log().entries.size(); ++i) {
    log().entries[i].transaction = transaction;
    log().entries[i].onlyAsks = false;
  }
}

// Others only update what they name, or refer to it.
bool ChangesWhatItNames(const CallRecord& record) {
  return record.method == "Activate" || record.method == "Inactivate";
}

// A call that a command writes down tells what it did by hand: to the receiver, to what it made, or to what it names.
void Write(const CallRecord& record) {
  const std::size_t first = log().entries.size();
  const long number = Insert(record);
  JoinLastChange(first);
  const Entry& entry = log().entries[std::size_t(number) - 1];
  qor::HandWork& handWork = *log().handWork;
  const features::Feature* receiver = features::FeatureOf(record.receiver);
  // Where a part goes on after something that is lacking, it is enough to name that.
  if (receiver && (!receiver->father || !(entry.isVoid || ZALVOCollection_var(record.receiver))))
    handWork.TellChanged(*receiver, entry.transaction, true);
  if (entry.isVoid) return;
  for (auto& [place, value] : record.arguments) {
    const features::Feature* feature = features::FeatureOf(ObjectIn(value));
    if (feature && place == record.resultPlace) handWork.TellMade(*feature);
    if (feature && ChangesWhatItNames(record)) handWork.TellChanged(*feature, entry.transaction, false);
  }
}

// Reading a line.

struct Problem {
  std::string text;
};

// What the names in the document begin from: its part, else its assembly.
QORBaseUnknown_var TopOf(QORDocument& document) {
  QORListValQORBaseUnknown_var tops = qor::RootsOf(&document);
  if (QORIContainer_var part = QORICompoundContainer_var(document.GetCompoundContainer())->GetContainer("QORPrtCont"))
    tops = part->ListMembers(QORISpecObject::ClassName());
  for (const QORISpecObject_var feature : tops)
    if (feature && !feature->GetFather() && qor::ScriptingObject(feature)) return feature;
  return nullptr;
}

QORBaseUnknown_var TopIn(const std::string& name, const qor::Viewpoint& from) {
  std::vector<QORDocument*> documents = qor::FindDocuments(name, from);
  if (documents.size() > 1) throw Problem{"several open documents are called \"" + name + "\""};
  QORBaseUnknown_var top = documents.empty() ? nullptr : TopOf(*documents.front());
  if (!top) throw Problem{"\"" + name + "\" is not open"};
  return top;
}

class LineReader {
 public:
  LineReader(const std::string& line, const QORBaseUnknown_var& top, const QORBaseUnknown_var& shown,
             std::map<long, QORBaseUnknown_var>& results)
      : line(line), top(top), shown(shown), results(results) {}

  qor::Variant Play() {
    long number = 0;
    std::size_t start = at;
    if (Accept("$")) {
      number = Number<long>();
      if (!Accept(" = ")) {
        number = 0;
        at = start;
      }
    }
    QORBaseUnknown_var receiver = Object();
    Demand(" ");
    std::string face = Until("."), method = Until("(");
    std::vector<qor::Variant> inputs = Values(")");
    bool failed = Accept(" !");
    if (at = line.find_first_not_of(" \t\r", at); at < line.size() && line[at] != '#')
      throw Problem{"\"" + line.substr(at) + "\" behind the call is no remark"};

    QORBaseUnknown_var held;
    qor::Variant result;
    QORBaseDispatch* called = Dispatch(receiver, face, held);
    const std::string name = qor::AliasOf(receiver).ToUtf8();  // before it gets another one, or is gone
    HRESULT status = qor::Call(called, method.c_str(), inputs, &result);
    if (status >= 0 && failed) throw Problem{method + " went well this time"};
    if (status < 0 && !failed)
      throw Problem{method + (name.empty() ? "" : " of " + name) + " failed" +
                    (qor::WhyCallFailed().empty() ? "" : ": " + qor::WhyCallFailed())};
    if (number) results[number] = ObjectIn(result);
    return result;
  }

 private:
  bool Accept(const std::string& text) {
    bool found = line.compare(at, text.size(), text) == 0;
    if (found) at += text.size();
    return found;
  }

  void Demand(const std::string& text) {
    if (!Accept(text)) throw Problem{"\"" + text + "\" is missing at \"" + line.substr(at) + "\""};
  }

  std::string Until(const std::string& end) {
    std::size_t start = at;
    at = std::min(line.find(end, at), line.size());
    std::string text = line.substr(start, at - start);
    Demand(end);
    return text;
  }

  template <class T>
  T Number() {
    T number{};
    auto read = std::from_chars(line.data() + at, line.data() + line.size(), number);
    if (read.ec != std::errc()) throw Problem{"no value at \"" + line.substr(at) + "\""};
    at = read.ptr - line.data();
    return number;
  }

  std::string Text() {
    std::string text;
    for (Demand("\""); at < line.size() && line[at] != '"'; ++at) {
      bool escaped = line[at] == '\\' && ++at < line.size();
      text += escaped && line[at] == 'n' ? '\n' : line[at];
    }
    Demand("\"");
    return text;
  }

  std::vector<qor::Variant> Values(const std::string& end) {
    std::vector<qor::Variant> values;
    while (!Accept(end)) {
      if (!values.empty()) Demand(", ");
      values.push_back(Value());
    }
    return values;
  }

  qor::Variant Value() {
    if (at == line.size()) throw Problem{"the line ends too early"};
    if (Accept("[")) {
      constexpr int DeepestList = 100;
      if (++depth > DeepestList) throw Problem{"too many lists in one another"};
      qor::Variant list = qor::VariantArray(Values("]"));
      --depth;
      return list;
    }
    if (line[at] == '"') return qor::Variant(QORUnicodeString(Text()));
    if (Accept("true")) return true;
    if (Accept("false")) return false;
    if (Accept("empty")) return {};
    if (std::strchr("$/@du", line[at]) || line.compare(at, 4, "null") == 0)
      return static_cast<QORBaseUnknown*>(Object());
    std::size_t end = line.find_first_of(",)]", at);
    bool isReal = line.substr(at, end - at).find_first_of(".en") != std::string::npos;
    return isReal ? qor::Variant(Number<double>()) : qor::Variant(Number<long>());
  }

  QORBaseUnknown_var Object() {
    if (Accept("null")) return nullptr;
    if (Accept("$")) {
      auto found = results.find(Number<long>());
      if (found == results.end()) throw Problem{"the line that gives an object is missing"};
      return found->second;
    }
    QORBaseUnknown_var from = Accept("@") ? TopIn(Text(), {QORDocument::Of(top), QORDocument::Of(shown)}) : top;
    if (Accept("document")) {
      QORILinkableObject_var linkable = from;
      return !linkable ? nullptr : linkable->GetDocument();
    }
    if (line.compare(at, 1, "/") != 0) throw Problem{"an object that has no name"};
    QORISpecObject_var feature = from;
    while (Accept("/"))
      if (at < line.size() && line[at] == '"') feature = Child(feature);
    return feature;
  }

  QORISpecObject_var Child(const QORISpecObject_var& father) {
    QORUnicodeString name = Text();
    int number = Accept("#") ? Number<int>() : 1;
    if (!!father)
      for (const QORISpecObject_var& child : father->ListComponents())
        if (child->GetName() == name && --number == 0) return child;
    throw Problem{"there is no \"" + name.ToUtf8() + "\""};
  }

  // The receiver as the interface that the line names. A pointer that has it itself is taken as it is.
  QORBaseDispatch* Dispatch(const QORBaseUnknown_var& receiver, const std::string& face, QORBaseUnknown_var& held) {
    QORBaseUnknown* object = receiver;
    auto* own = dynamic_cast<QORBaseDispatch*>(object);
    if (own)
      for (auto* table : qor::TablesOf(own))
        if (table->face->name == face) return own;
    held = qor::Take(object ? object->QueryInterface(face.c_str()) : nullptr);
    auto* queried = dynamic_cast<QORBaseDispatch*>(static_cast<QORBaseUnknown*>(held));
    if (!queried) throw Problem{"the object is no " + face};
    return queried;
  }

  const std::string& line;
  const QORBaseUnknown_var& top;
  const QORBaseUnknown_var& shown;
  std::map<long, QORBaseUnknown_var>& results;
  std::size_t at = 0;
  int depth = 0;  // of lists
};
}  // namespace

QORICallTrac2* GenTrac() { return (new CallRecord)->As<QORICallTrac2>(); }

QORICallTrac2* QORIExecLogEnv::QueryActiveLog2() {
  if (!log().recording || log().depth) return nullptr;
  if (!log().current) log().current = new CallRecord;
  return log().current->As<QORICallTrac2>();
}

void QORIExecLogEnv::InsertLogItem(QORICallTrac2* item) {
  auto* record = dynamic_cast<CallRecord*>(item);
  if (!record || !log().recording) return;
  if (record->IsFilled()) Write(*record);
  if (record == log().current) std::exchange(log().current, nullptr)->Release();
}

namespace qor {
void ExecutionLog::Start(const QORBaseUnknown_var& home, const QORBaseUnknown_var& shown) {
  Stop();
  log().home = home ? QORDocument::Of(home) : nullptr;
  log().shown = shown;
  log().entries.clear();
  log().documents.clear();
  log().recording = true;
  log().handWork.emplace();
  features::Journal::Get().onTurned = MarkUndone;
  features::Journal::Get().onThrownAway = MarkThrownAway;
  features::Journal::Get().onDeed = Hear;
}

void ExecutionLog::Stop() {
  log().recording = false;
  log().handWork.reset();
  features::Journal::Get().onDeed = nullptr;
  if (log().current) std::exchange(log().current, nullptr)->Release();
  ForgetResults();
}

bool ExecutionLog::IsRecording() { return log().recording; }

bool ExecutionLog::Hears(const QORBaseUnknown_var& object) {
  const features::Feature* feature = log().recording && !log().depth ? features::FeatureOf(object) : nullptr;
  if (!feature || IsSilent(object)) return false;
  return features::Journal::Get().IsDeed(*feature) && !log().handWork->HasMade(*feature);
}

ExecutionLog::Silence::Silence(const QORBaseUnknown_var& object) { log().silent.push_back(object); }

ExecutionLog::Silence::~Silence() { log().silent.pop_back(); }

QORListValQORUnicodeString ExecutionLog::GetMissing() {
  return log().recording ? log().handWork->GetNames() : QORListValQORUnicodeString();
}

std::string ExecutionLog::Text() {
  std::string text;
  NameMovedDocuments();
  for (const Entry& entry : log().entries) {
    if (entry.isVoid) continue;
    if (entry.hasResult) text += "$" + std::to_string(entry.number) + " = ";
    text += WithDocumentNames(entry.call) + (entry.failed ? " !\n" : "\n");
  }
  return text;
}

std::string ExecutionLog::Replay(const std::string& text, const QORBaseUnknown_var& top,
                                 const QORBaseUnknown_var& shown) {
  std::istringstream lines(text);
  LogPlayer player;
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    if (++number == 1 && line.starts_with("\xEF\xBB\xBF")) line.erase(0, 3);  // by which some editors mark UTF-8
    line.erase(0, line.find_first_not_of(" \t\r"));
    if (line.starts_with('#')) continue;
    if (std::string wrong = player.Play(line, top, shown); !wrong.empty())
      return "line " + std::to_string(number) + ": " + wrong;
  }
  return "";
}

std::string LogPlayer::Play(const std::string& line, const QORBaseUnknown_var& top, const QORBaseUnknown_var& shown) {
  result = {};
  try {
    if (!line.empty()) result = LineReader(line, top, shown, results).Play();
  } catch (const Problem& problem) {
    return problem.text;
  }
  return "";
}

std::string WriteValue(const VARIANT& value, const std::function<std::string(QORBaseUnknown*)>& nameOf) {
  switch (value.kind) {
    case VARIANT::Empty:
      return "empty";
    case VARIANT::Integer:
      return std::to_string(value.integer);
    case VARIANT::Real: {
      std::string number = WriteNumber(value.real);
      return number.find_first_of(".en") == std::string::npos ? number + ".0" : number;
    }
    case VARIANT::Boolean:
      return value.boolean ? "true" : "false";
    case VARIANT::Text:
      return InQuotes(TextOf(value.text));
    case VARIANT::Object:
      return nameOf(value.object);
    case VARIANT::Array:
      std::string items;
      for (long i = 0; i < value.array->count; ++i)
        items += (i ? ", " : "") + WriteValue(value.array->values[i], nameOf);
      return "[" + items + "]";
  }
  return "";
}

LoggedCall::LoggedCall(QORBaseDispatch* receiver, const OperationTable& table, const Operation& operation,
                       const VARIANT* inputs) {
  if (log().depth++ || !log().recording) return;
  NameMovedDocuments();  // until now by hand
  CallRecord record;
  record.SetMethod(operation.name.c_str(), 0);
  record.SetInterface(FaceOf(receiver, table.face).c_str());
  record.SetReceiver(receiver);
  for (int place = 1; place <= int(operation.outputs.size()); ++place)
    if (!operation.outputs[place - 1]) record.arguments[place] = *inputs++;
  entry = Insert(record);
}

void LoggedCall::End(HRESULT status, const Variant& result) {
  if (!entry) return;
  Entry& line = log().entries[std::size_t(entry) - 1];
  line.failed = status < 0;
  line.onlyAsks = HasChangedNothing(line.transaction);
  LeaveMovedDocuments();
  SetResult(line, ObjectIn(result));
}

LoggedCall::~LoggedCall() { --log().depth; }
}  // namespace qor

void qor::LogCall(const char* interfaceName, const char* method, int resultPlace, const QORBaseUnknown_var& receiver,
                  const std::function<void(QORICallTrac2&)>& addArguments) {
  QORICallTrac2* call = QORIExecLogEnv::QueryActiveLog2();
  if (!call || !receiver) return;
  Flush(Guard([&] {
    call->SetMethod(method, resultPlace);
    call->SetInterface(interfaceName);
    call->SetReceiver(receiver);
    addArguments(*call);
  }));
  QORIExecLogEnv::InsertLogItem(call);
}
