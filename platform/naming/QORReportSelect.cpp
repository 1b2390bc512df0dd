#include "naming/QORReportSelect.h"

#include <algorithm>
#include <sstream>

#include "naming/QORReportErrors.h"
#include "naming/label_feature.h"
#include "naming/label_reference.h"
#include "naming/resolve.h"

using qor::naming::Label;

namespace {
// The selector is of the same kind as the label; null for none.
QORReportSelect* NewSelector(const Label* label) {
  if (!label) return nullptr;
  switch (label->kind) {
    case Label::Edge:
      return new QORReportIRedge(label);
    case Label::Border:
      return new QORReportBRedge(label);
    case Label::Vertex:
    case Label::Corner:
      return new QORReportVertex(label);
    default:
      return new QORReportRsur(label);
  }
}

const Label* Read(const QORString* text) { return text ? qor::naming::Parse(text->Characters()) : nullptr; }

QORListPtrQORString* NewTexts(const Label::List& labels) {
  auto* texts = new QORListPtrQORString;
  for (auto* label : labels) texts->Append(new QORString(label ? Text(label) : QORString()));
  return texts;
}

// 1 when one gets from each cell to each other over what bounds them, else 0.
int HangTogether(const qor::naming::ScopeIndex& index, const std::vector<qor::naming::Match>& found) {
  std::vector<bool> isReached(found.size());
  std::vector<std::size_t> open{0};
  isReached[0] = true;
  auto bounds = [&](std::size_t i) -> auto& { return index.cells[std::size_t(found[i].cell)].boundary; };
  while (!open.empty()) {
    auto& from = bounds(open.back());
    open.pop_back();
    for (std::size_t i = 0; i < found.size(); ++i) {
      auto& to = bounds(i);
      if (isReached[i] || std::find_first_of(from.begin(), from.end(), to.begin(), to.end()) == from.end()) continue;
      isReached[i] = true;
      open.push_back(i);
    }
  }
  return std::find(isReached.begin(), isReached.end(), false) == isReached.end();
}

// Of an edge against the border of the first face that names it; of a border edge against its only face.
int Orientation(const qor::naming::ScopeIndex& index, const qor::naming::Match& match) {
  auto& cell = index.cells[std::size_t(match.cell)];
  if (cell.dimension != 1 || !index.body) return 0;
  auto face = match.nodes.front()->GetAssociatedObject(1);
  for (auto& bounded : cell.cell->bounded(index.body))
    if (cell.IsBorder() || bounded.cell == face) return bounded.side;
  return 0;
}
}  // namespace

QORReportSelect* QORReportSelect::GetSelect(QORBrpScope* scope, const QORCell_var& cell, int code,
                                            const QORListPtrQORBrpObject& as) {
  if (!scope) qor::Raise(new QORReportGNGraphError);
  auto& index = scope->Index();
  int at = index.Find(cell);
  if (at < 0) qor::Raise((new QORReportConnexityError)->PutList({cell}));
  auto* selector = NewSelector(LabelOf(index, at, code <= VertexPiece, {as.begin(), as.end()}));
  selector->connexity = Connected;
  return selector;
}

QORReportSelect* QORReportSelect::GetSelect(const QORString* label) { return NewSelector(Read(label)); }

QORReportSelect* QORReportSelect::GetSelect(const QORISpecObject_var& feature) {
  return NewSelector(qor::naming::ReadLabelFeature(feature));
}

QORReportSelect* QORReportSelect::GetSelect(const QORNamingReference* reference, const QORINamingContext_var& context) {
  return NewSelector(qor::naming::ReadReference(reference, context));
}

const Label& QORReportSelect::Readable() const {
  if (!label) qor::Raise(new QORReportInternalError("unreadable label"));
  return *label;
}

QORListPtrQORBrpObject* QORReportSelect::GetRsurNodes(const QORBrpScope* scope, QORRawCollint*& cards) {
  cards = nullptr;
  auto& index = scope->Index();
  if (index.cells.empty()) return nullptr;
  auto found = Resolve(index, &Readable(), {last, lastPlace});
  auto* nodes = new QORListPtrQORBrpObject;
  cards = new QORRawCollint;
  for (std::size_t side = 0; side < found.front().nodes.size(); ++side) {
    cards->Append(int(found.size()));
    for (auto& match : found) nodes->Append(match.nodes[side]);
  }
  return nodes;
}

QORListValQORBaseUnknown_var* QORReportSelect::GetRsurBrep(const QORBrpScope* scope, QORRawCollint*& cards) {
  std::unique_ptr<QORListPtrQORBrpObject> nodes(GetRsurNodes(scope, cards));
  if (!nodes) return nullptr;
  auto* faces = new QORListValQORBaseUnknown_var;
  for (auto* node : *nodes) faces->Append(node->GetAssociatedObject(1));
  return faces;
}

QORListValQORBaseUnknown_var* QORReportSelect::GetBrep(const QORBrpScope* scope, const QORBrpGraph*) {
  connexity = NothingAsked;
  orientations.RemoveAll();
  auto& index = scope->Index();
  if (index.cells.empty()) return nullptr;
  auto found = Resolve(index, &Readable(), {last, lastPlace});
  connexity = HangTogether(index, found);
  auto* cells = new QORListValQORBaseUnknown_var;
  for (auto& match : found) {
    cells->Append(index.cells[std::size_t(match.cell)].cell);
    orientations.Append(Orientation(index, match));
  }
  return cells;
}

static constexpr char BetweenNames = ' ';

QORString QORReportSelect::GetMemory(const QORBrpScope* scope) const {
  std::string names;
  for (auto* name : qor::naming::NamesOfParts(scope->Index(), &Readable(), {last, lastPlace}))
    names += (names.empty() ? "" : std::string(1, BetweenNames)) + Text(name).Characters();
  return names;
}

void QORReportSelect::Remember(const QORString& memory) {
  last.clear();
  std::istringstream names(memory.Characters());
  for (std::string name; std::getline(names, name, BetweenNames);)
    if (auto* label = qor::naming::Parse(name)) last.push_back(label);
}

QORString* QORReportSelect::GetExtendedLabel() const { return new QORString(Text(&Readable())); }

QORNamingReference* QORReportSelect::GetNamingReference(const QORINamingContext_var& context) const {
  return qor::naming::NewReference(&Readable(), context);
}

QORISpecObject_var QORReportSelect::CreateSpecObject(const QORIContainer_var& container) const {
  return qor::naming::CreateLabelFeature(&Readable(), container);
}

QORListPtrQORString* QORReportSelect::GetSupportLabel() const {
  if (!label) return nullptr;
  return NewTexts(label->kind == Label::Node ? Label::List{label} : label->parts);
}

long QORReportSelect::GetIDScope() const {
  auto* node = label;
  while (node && node->kind != Label::Node) node = node->parts.front();
  return node ? node->tag : 0;
}

QORRawCollint* QORReportSelect::GetNecessarySpec() const {
  auto* tags = new QORRawCollint;
  for (int tag : qor::naming::Tags(label)) tags->Append(tag);
  return tags;
}

int QORReportSelect::IsImpactedBy(long feature) const {
  auto tags = qor::naming::Tags(label);
  return std::find(tags.begin(), tags.end(), feature) != tags.end();
}

int QORReportSelect::IsEqual(const QORReportSelect* other) const {
  return other && IsA() == other->IsA() && MeanSame(label, other->label);
}

#define SELECTOR_KIND(CLASS)                                                  \
  CLASS::CLASS(const QORString* label) : QORReportSelect(Read(label)) {}      \
  const char* CLASS::GetSelectType() {                                        \
    static const char type[] = #CLASS; /* one address in the whole program */ \
    return type;                                                              \
  }
SELECTOR_KIND(QORReportRsur)
SELECTOR_KIND(QORReportIRedge)
SELECTOR_KIND(QORReportBRedge)
SELECTOR_KIND(QORReportVertex)

// Of a piece the name and fathers of the face that it belongs to.
const Label* QORReportRsur::Face() const { return label && label->kind != Label::Node ? label->parts.front() : label; }

QORString* QORReportRsur::GetName() const { return new QORString(Face() ? Face()->name : std::string()); }

QORListPtrQORString* QORReportRsur::GetFathers() const { return NewTexts(Face() ? Face()->parts : Label::List()); }
