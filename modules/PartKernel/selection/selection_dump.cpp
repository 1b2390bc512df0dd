// What developers see of a selection in the trace: a line (kinds 2 and 3) or all that it holds.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/selection/BRepSelection.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "system/errors.h"

static const char* WordOf(QORMfBRepAccessElementType type) {
  static const char* const words[] = {"RSur",          "REdge",     "FVertex",    "BorderREdge",
                                      "BorderFVertex", "WireREdge", "WireFVertex"};
  return type >= 0 && type < 7 ? words[type] : "*** WARNING *** type inconnu";
}

static QORMfTrace& Out() { return QORMfTrace::trace; }

template <class List, class Write>
static void DumpList(const List& list, const Write& write) {
  const char* separator = "";
  for (auto& item : list) {
    Out() << separator;
    write(item);
    separator = ",";
  }
}

static void DumpNodes(const QORListPtrQORBrpObject& nodes) {
  DumpList(nodes, [](QORBrpObject* node) { Out() << "*" << (node ? node->GetBrpEle() : 0UL); });
}

static void DumpScope(const char* caption, QORBrpScope* scope) {
  Out() << comment << caption << " : ";
  if (!scope) {
    Out() << "NULL" << endl;
    return;
  }
  Out() << "*" << scope->GetBrpEle() << " <"
        << (scope->IsDeleted()   ? "Deleted"
            : scope->IsPassive() ? "Passif"
                                 : "Actif")
        << "> , feature : ";
  QORMfBRepDump::DumpFTR(QORMfFindFeature(scope), 0);
  Out() << " , body : " << (scope->GetNbAssociatedObjects() ? QORMfGetTag(scope->GetAssociatedObject(1)) : 0) << endl;
}

void BRepSelection::DumpLine(int kind) {
  Out() << (valid ? " -> " : "*** WARNING ***  -> invalid ") << WordOf(type) << " Detected : node (";
  DumpNodes(GetBrpObject() ? QORListPtrQORBrpObject{GetBrpObject()} : nodes);
  Out() << ")  selectingCell " << QORMfGetTag(selectingCell);
  if (kind == DumpLevel::LineWithLabel) {
    Out() << "  " << GetExtendedLabel();
  } else if (QORISpecObject_var feature = GetSelectingFeature()) {
    Out() << "                      [SelectingFeature : ";
    QORMfBRepDump::DumpFTR(feature, 1);
    Out() << "] ";
  }
  Out() << endl;
}

// Shows what is kept and resolves nothing.
void BRepSelection::DumpBlock(int kind) {
  Out() << endl << enter << "--- Dump Objet de selection -----------" << endl;
  Out() << comment << "-> " << WordOf(type) << " {" << GetImpl()->IsA() << "," << static_cast<const void*>(GetImpl())
        << "}" << endl;
  if (GetBrpObject()) DumpScope("creatingScope", GetCreatingScope());
  Out() << comment << "_valid : " << int(valid) << ", _BRepElementType : " << type
        << ", _selectorR : " << static_cast<const void*>(selector.get()) << endl;
  DumpScope("_selectingScope", selectingScope);
  Out() << comment << "_selectingCell  : " << QORMfGetTag(selectingCell) << endl;
  Out() << comment << " _nodes (" << nodes.Size() << ") : [";
  DumpNodes(nodes);
  Out() << "]" << endl << comment << "_cells (" << cells.Size() << ") : [ ";
  DumpList(cells, [](const QORBaseUnknown_var& cell) { Out() << QORMfGetTag(cell); });
  Out() << "]" << endl << comment;
  QORMfBRepDump::DumpGEO(QORGeometry_var(GetImpl()));
  Out() << endl;
  if (kind == DumpLevel::Block) Out() << comment << GetExtendedLabel() << endl;
  Out() << leave << "--- Dump Objet de selection -----------" << endl << endl;
}

void BRepSelection::Dump(int kind) {
  Out().Margin(0);
  QORError* error = qor::Guard(
      [&] { kind == DumpLevel::Line || kind == DumpLevel::LineWithLabel ? DumpLine(kind) : DumpBlock(kind); });
  if (error) Out() << comError << "Dump Objet de selection  (Catchee)" << endl << endl;
  Flush(error);
}
