// What developers see of a selection in the trace: a line, or all that it holds. Nothing is resolved for it.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/selection/BRepSelection.h"
#include "PartKernel/selection/reference_words.h"

using namespace dumps;

static const char* WordOfSelection(QORMfBRepAccessElementType type) {
  const char* word = WordOfElement(type);
  return word ? word : "*** WARNING *** type inconnu";
}

static void WriteNodes(const QORListPtrQORBrpObject& nodes) {
  WriteList(nodes, [](QORBrpObject* node) { Write("*", node ? node->GetBrpEle() : 0UL); });
}

static int TagOfBody(const QORBrpScope* scope) { return ScopeState(scope, fullWords).tag; }

static const char* ActivityOf(const QORBrpScope* scope) {
  return scope->IsDeleted() ? "Deleted" : scope->IsPassive() ? "Passif" : "Actif";
}

static QORBaseUnknown_var AsObject(QORIBRepAccess& selection) { return QORBaseUnknown_var(&selection); }

// Those on a node are asked, the others show what they keep and resolve nothing.
struct BRepSelection::Shown {
  explicit Shown(BRepSelection& selection)
      : node(selection.GetBrpObject()),
        isValid(node ? selection.CheckValidity() : selection.valid),
        type(node ? selection.GetBRepElementType() : selection.type),
        cell(node ? selection.GetSelectingCell() : selection.selectingCell),
        scope(node ? selection.GetSelectingScope() : selection.selectingScope) {}

  QORBrpObject* node;
  bool isValid;
  QORMfBRepAccessElementType type;
  QORCell_var cell;
  QORBrpScope* scope;
};

// --- A line ---

void BRepSelection::DumpLine(int kind) {
  Shown shown(*this);
  if (shown.isValid)
    Write(" -> ");
  else
    Write(comWarning, " -> invalid ");
  Write(WordOfSelection(shown.type));
  if (shown.node) {
    Write(" Detected : node *", shown.node->GetBrpEle());
  } else {
    Write(shown.isValid ? " Detected : node (" : " Detected : nodes (");
    nodes.Size() ? WriteNodes(nodes) : Write(comment, "*** NoNodes ***", endl);
    Write(")");
  }
  Write("  selectingCell ", QORMfGetTag(shown.cell));
  if (kind == DumpLevel::LineWithLabel || kind == DumpLevel::OtherLineWithLabel) {
    QORMfBRepDump::DumpLabel(AsObject(*this));
  } else if (QORISpecObject_var feature = GetSelectingFeature()) {
    Write("                      [SelectingFeature : ");
    QORMfBRepDump::DumpFTR(feature, 1);
    Write("] ");
  }
  Write(endl);
}

// --- All that it holds ---

// The node that bears the selection, and where it was made.
static void DumpBearer(QORBrpObject* node) {
  int count = node->GetNbAssociatedObjects();
  Write(comment, "   node *", node->GetBrpEle(), " <", WordOfReport(node), ">  [");
  if (count) {
    QORBaseUnknown_var first = node->GetAssociatedObject(1);
    Write(" ", count, " ", first ? first->GetImpl()->IsA() : "", ",tag ", QORMfGetTag(first));
    for (int i = 2; i <= count; ++i) Write(",", QORMfGetTag(node->GetAssociatedObject(i)));
    Write("]", endl);
  } else {
    Write("*** Warning *** No Associated Object] ", endl);
  }
  const QORBrpScope* scope = node->GetCreatingScope();
  if (!scope) return WriteLine("creatingScope   : NULL");
  WriteLine("creatingScope   : *", scope->GetBrpEle(), " <", scope->IsPassive() ? "Passif" : "Actif",
            "> , feature : ", Named{FeatureOf(scope)}, " , body : ", TagOfBody(scope));
}

// Those on a node also say when they show another feature than the one on which they were picked.
void BRepSelection::DumpSelectingScope(const Shown& shown) {
  QORISpecObject_var feature = FeatureOf(shown.scope), picked = GetPickedFeature();
  if (shown.node && !(picked == feature))
    WriteLine("_selectingFeature : ", Named{picked}, " !=  selectingScope Feature : ", Named{feature});
  WriteLine(shown.node ? "selectingScope  : *" : "_selectingScope   : *", shown.scope->GetBrpEle(), " <",
            ActivityOf(shown.scope), shown.node ? "> , feature : " : "> , feature :", Named{feature},
            " , body : ", TagOfBody(shown.scope));
  Write(comment, "selectingFeature : ");
  QORMfBRepDump::DumpFTR(feature, 1);
  Write(endl);
}

void BRepSelection::DumpBlock(int kind) {
  static constexpr const char *title = "--- Dump Objet de selection -----------",
                              *endOfNode = "--- Dump Objet de selection ---------- ";
  bool hasTitle = kind >= 0;
  Shown shown(*this);
  auto address = [](QORBaseUnknown* object) { return static_cast<const void*>(object); };
  if (hasTitle) Write(endl, yellow, enter, green, title, endl);
  Write(comment, pink, "-> ", WordOfSelection(shown.type), white);
  const char* name = GetImpl()->IsA();
  if (shown.node) {
    Write(" {", name, ",", address(GetImpl()), "}", endl);
    DumpBearer(shown.node);
  } else {
    Write(" <", name, ",", name, "> {", address(Self()), ",", address(GetImpl()), "}", endl);
    DumpNodes();
  }
  WriteLine("_valid : ", int(shown.isValid), ", _BRepElementType : ", shown.type,
            ", _selectorR : ", static_cast<const void*>(selector.get()),
            " , _NamingContext : ", address(static_cast<const QORBaseUnknown_var&>(part)));
  if (!shown.scope)
    WriteLine("_selectingScope : NULL");
  else if (shown.node && shown.scope == shown.node->GetCreatingScope())
    WriteLine("_selectingScope == creatingScope");
  else
    DumpSelectingScope(shown);
  if (shown.cell) {
    QORBaseUnknown_var behind = shown.cell->GetImpl();
    if (!shown.node) behind = shown.cell->geometry();
    WriteLine("_selectingCell  : ", QORMfGetTag(shown.cell), " <", shown.cell->IsA(), ",", behind ? behind->IsA() : "",
              ">");
  } else
    WriteLine(shown.node ? "selectingCell  : NULL " : "_selectingCell  : NULL ");
  if (shown.node) DumpNodes();
  if (cells.Size()) {
    Write(comment, "_cells (", cells.Size(), ") : [ ");
    WriteList(cells, [](const QORBaseUnknown_var& cell) { Write(QORMfGetTag(cell)); });
    Write("]", endl);
  } else {
    WriteLine("_cells (0)");
  }
  QORMfBRepDump::DumpDelegatedGeometry(AsObject(*this));
  if (kind == DumpLevel::Block || kind == DumpLevel::BlockWithoutTitle) QORMfBRepDump::DumpLabel(AsObject(*this));
  if (hasTitle) Write(green, leave, green, shown.node ? endOfNode : title, endl, endl);
}

void BRepSelection::DumpNodes() {
  if (!nodes.Size()) return WriteLine(GetBrpObject() ? "" : "*** WARNING *** ", "_nodes  (0)");
  Write(comment, " _nodes (", nodes.Size(), ") : [");
  WriteNodes(nodes);
  Write("]", endl);
}

void BRepSelection::Dump(int kind) {
  QORMfTrace::trace.Margin(0);
  QORError* error = qor::Guard([&] { DumpLevel::IsLine(kind) ? DumpLine(kind) : DumpBlock(kind); });
  if (error) Write(red, leave, comError, "Dump Objet de selection  (Catchee)", endl, endl);
  Flush(error);
}
