// How traces tell which object they mean: by its names, its number, its class and its address.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "geometry/QORGeometry.h"
#include "naming/QORBrpScope.h"
#include "naming/QORNamingReference.h"
#include "system/errors.h"

using namespace dumps;

// --- Texts ---

void QORMfBRepDump::DumpAff(double value, QORString& text) {
  QORUnicodeString number;
  number.BuildFromNum(value, "%8.3f");
  text = number;
}

void QORMfBRepDump::DumpInt(int value, QORString& text) {
  QORUnicodeString number;
  DumpInt(value, number);
  text = number;
}

void QORMfBRepDump::DumpInt(int value, const char* format, QORUnicodeString& text) { text.BuildFromNum(value, format); }

QORUnicodeString QORMfBRepDump::GetDiezeleString(const QORISpecObject_var& feature) {
  QORUnicodeString text;
  DumpInt(QORMfGetDiezele(feature), text);
  return text;
}

static QORUnicodeString ShownName(const QORISpecObject_var& feature) {
  QORUnicodeString name = feature->GetDisplayName();
  return name.IsEmpty() ? feature->GetName() : name;
}

QORUnicodeString QORMfBRepDump::GetFeatureFullName(const QORISpecObject_var& feature) {
  QORUnicodeString name;
  if (!feature) return name;
  Flush(qor::Guard([&] {
    name = ShownName(feature);
    for (QORISpecObject_var father = feature->GetFather(); father; father = father->GetFather())
      name = ShownName(father) + "/" + name;
  }));
  return name;
}

// --- Pieces of lines ---

namespace {
// Handles of a selection that is not valid any more are empty, yet it can be told which one it was.
bool Exists(const QORBaseUnknown_var& object) { return static_cast<QORBaseUnknown*>(object) != nullptr; }

// An object has an address for each of its interfaces: the one of its implementation can be compared between lines.
const void* AddressOf(const QORBaseUnknown_var& object) {
  QORBaseUnknown* implementation = object->GetImpl();
  return implementation ? implementation : static_cast<QORBaseUnknown*>(object);
}

const char* ClassOf(const QORBaseUnknown_var& object) {
  QORBaseUnknown* implementation = object->GetImpl();
  return implementation ? implementation->IsA() : object->IsA();
}

// Dumps that fail say so and leave the program alone.
template <class Work>
void InLine(const char* operation, Work&& work) {
  QORError* error = qor::Guard(work);
  if (error) Write(comError, operation, " ", endl);
  Flush(error);
}
}  // namespace

// --- In the line being written ---

// The name that people see, then the number and whatever other names differ from it.
void QORMfBRepDump::DumpFTR0(const QORISpecObject_var& feature) {
  if (!feature) return Write("*** Null Pointer *** ");
  InLine("DumpFTR0", [&] {
    QORUnicodeString display = feature->GetDisplayName(), name = feature->GetName(),
                     journal = JournalingNameOf(feature), alias = qor::AliasOf(feature);
    bool hasAlias = !alias.IsEmpty() && !(alias == display);
    Write(hasAlias ? alias : display, " (#", QORMfGetDiezele(feature));
    if (!journal.IsEmpty() && !(journal == name)) Write(",", journal);
    if (hasAlias) Write(",", display);
    if (!(display == name)) Write(",", name);
    Write(") ");
  });
}

void QORMfBRepDump::DumpCompletePathFTR(const QORISpecObject_var& feature) {
  QORUnicodeString path = GetFeatureFullName(feature);
  if (!path.IsEmpty()) Write(" ----------------------> ", path, " <---");
}

void QORMfBRepDump::DumpFTR(const QORISpecObject_var& feature, int withPath) {
  InLine("DumpFTR", [&] {
    DumpFTR0(feature);
    if (withPath) DumpCompletePathFTR(feature);
  });
}

void QORMfBRepDump::DumpOBJ(const QORBaseUnknown_var& object, int withPath) {
  InLine("DumpOBJ", [&] {
    if (!Exists(object)) return Write(" : *** Null Pointer *** ");
    if (QORISpecObject_var feature = object) return DumpFTR(feature, withPath);
    if (QORIBRepAccess_var selection = object; Exists(selection)) {
      QORBrpObject* node = selection->IsValid() ? selection->GetBrpObject() : nullptr;
      if (node) return DumpGN(node);
      const char* state = selection->IsValid() ? " (" : " ( <*** SelectObject Invalid ***> ";
      return Write(state, ClassOf(object), ",", AddressOf(object), ") ");
    }
    if (QORGeometry_var(object)) return DumpGEO(object);
    Write(" ( ", AddressOf(object), ",", object->GetImpl() ? ClassOf(object) : " *** Deleted Implementation *** ",
          ") ");
  });
}

void QORMfBRepDump::DumpGEO(const QORBaseUnknown_var& geometry) {
  InLine("DumpGEO", [&] {
    if (!geometry) return Write(" *** Null Pointer *** ");
    Write(" (tag ", QORMfGetTag(geometry), ",", ClassOf(geometry), ",", AddressOf(geometry), ")");
  });
}

void QORMfBRepDump::DumpGN(QORBrpRoot* node) {
  InLine("DumpGN", [&] {
    if (!node) return Write(" *** Null Pointer *** ");
    Write(" (*", node->GetBrpEle(), ",", AddressOf(node), ") ");
  });
}

// --- In a line behind a caption ---

void QORMfBRepDump::DumpOBJ(const char* caption, const QORBaseUnknown_var& object) {
  Guarded("DumpOBJ", [&] {
    if (!Exists(object)) return WriteLine(caption, " : *** Null Pointer *** ");
    if (QORISpecObject_var(object)) return DumpFTR(caption, object);
    const char* state = object->GetImpl() ? " : " : " ***ERROR*** Impl = NULL  : ";
    if (QORIBRepAccess_var selection = object; Exists(selection)) {
      QORBrpObject* node = selection->IsValid() ? selection->GetBrpObject() : nullptr;
      if (node) return DumpGN(caption, node);
      state = selection->IsValid() ? " (SelectObject) : " : " <*** SelectObject Invalid ***> : ";
    } else if (QORGeometry_var(object)) {
      return DumpGEO(caption, object);
    }
    WriteLine(caption, state, " <", AddressOf(object), "> : ", ClassOf(object));
  });
}

void QORMfBRepDump::DumpFTR(const char* caption, const QORBaseUnknown_var& feature) {
  Guarded("DumpFTR", [&] {
    if (!QORISpecObject_var(feature)) return WriteLine(caption, " : *** Null Pointer *** ");
    Write(comment, caption, " : ");
    DumpFTR(QORISpecObject_var(feature), 0);
    Write(green, "{", ClassOf(feature), ",", AddressOf(feature), "}", endl);
  });
}

void QORMfBRepDump::DumpGEO(const char* caption, const QORBaseUnknown_var& geometry) {
  Guarded("DumpGEO", [&] {
    if (!geometry) return WriteLine(caption, " : *** Null Pointer *** ");
    WriteLine(caption, " <", AddressOf(geometry), "> : ", QORMfGetTag(geometry), green, " (", ClassOf(geometry), ")");
  });
}

void QORMfBRepDump::DumpGN(const char* caption, QORBrpRoot* node) {
  Guarded("DumpGN", [&] {
    if (!node) return WriteLine(caption, " : *** Null Pointer *** ");
    WriteLine(caption, " <", AddressOf(node), "> : *", node->GetBrpEle());
  });
}

void QORMfBRepDump::DumpJN(const char* caption, QORNamingReference* reference) {
  Guarded("DumpJN", [&] {
    if (!reference) return WriteLine(caption, " : *** Null Pointer *** ");
    WriteLine(caption, " <", AddressOf(reference), "> : ->", reference->PrintableName().GetPrintable(), "<-");
  });
}

void QORMfBRepDump::DumpDeleg(const char* caption, const QORBaseUnknown_var& object,
                              const QORBaseUnknown_var& geometry) {
  Guarded("DumpDeleg", [&] {
    if (!Exists(object))
      return WriteLine(caption, " : [objet *** Null Pointer *** ", " , geometry *** Null Pointer *** ]");
    if (QORISpecObject_var feature = object) {
      Write(comment, caption, " : [");
      DumpFTR(feature, 0);
      if (geometry) return Write(" , ", ClassOf(geometry), "(tag ", QORMfGetTag(geometry), ") ]", endl);
      return Write(" , geometry  *** Null Pointer *** ", endl);
    }
    QORIBRepAccess_var selection = object;
    if (!Exists(selection)) return;
    Write(comment, caption, " : <", AddressOf(object), "> [select ", ClassOf(object));
    if (QORBrpObject* node = selection->GetBrpObject()) Write(" (node *", node->GetBrpEle(), ")");
    if (geometry) return Write(" , ", ClassOf(geometry), "(tag", QORMfGetTag(geometry), ") ]", endl);
    Write(" , geometry  *** Null Pointer *** ]", endl);
  });
}

void QORMfBRepDump::DumpScope(const char* caption, const QORBaseUnknown_var& feature, QORBrpScope* scope) {
  Guarded("DumpScope", [&] {
    QORMfTrace::trace.Margin(0);
    if (!feature) return WriteLine(caption, " : [objet *** Null Pointer *** ", " , scope *** Null Pointer *** ]");
    QORISpecObject_var owner = feature;
    if (!owner) return;
    Write(comment, caption, " : [");
    DumpFTR(owner, 0);
    if (scope) return Write(" , scope : * ", scope->GetBrpEle(), " ]", endl);
    Write(" , scope  *** Null Pointer *** ]", endl);
  });
}

void QORMfBRepDump::DumpERR(const char* caption, QORError* error) {
  if (!error) return;
  Write(comError, comment, caption, " (", error->GetName(), ") : ", error->GetNLSMessage(), endl);
  if (*error->GetFile()) Write(comError, comment, "(", error->GetFile(), " @", error->GetLine(), ")", endl);
}

// --- Lists ---

template <class List, class Element>
static void DumpList(const char* operation, const char* caption, const List& list, Element&& dump) {
  QORError* error = qor::Guard([&] {
    if (!list.Size()) return WriteLine(caption, " : *** Empty ***");
    WriteLine(caption, " : ( nb Elem : ", list.Size(), ")");
    for (int i = 1; i <= list.Size(); ++i) {
      Write(comment, "   elem ", i, " : ");
      dump(list[i]);
      Write(endl);
    }
  });
  if (error) Write(comment, comError, operation, " ", endl);
  Flush(error);
}

void QORMfBRepDump::DumpOBJS(const char* caption, const QORListValQORBaseUnknown_var& objects) {
  DumpList("DumpOBJS", caption, objects, [](const QORBaseUnknown_var& object) { DumpOBJ(object, 0); });
}

void QORMfBRepDump::DumpOBJPS(const char* caption, const QORListPtrQORBaseUnknown& objects) {
  DumpList("DumpOBJPS", caption, objects, [](QORBaseUnknown* object) { DumpOBJ(object, 0); });
}

void QORMfBRepDump::DumpFTRS(const char* caption, const QORListValQORISpecObject_var& features) {
  DumpList("DumpFTRS", caption, features, [](const QORISpecObject_var& feature) { DumpFTR(feature, 0); });
}

void QORMfBRepDump::DumpINTS(const char* caption, const QORRawCollint& numbers) {
  DumpList("DumpINTS", caption, numbers, [](int number) { Write(number); });
}

void QORMfBRepDump::DumpNODES(const char* caption, const QORListPtrQORBrpObject& nodes) {
  DumpList("DumpNODES", caption, nodes, [](QORBrpObject* node) { DumpGN(node); });
}

void QORMfBRepDump::DumpSCOPES(const char* caption, const QORListPtrQORBrpScope& scopes) {
  DumpList("DumpSCOPES", caption, scopes, [](QORBrpScope* scope) { DumpGN(scope); });
}
