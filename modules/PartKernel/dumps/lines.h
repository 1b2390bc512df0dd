#pragma once
// How the sources of this folder write their lines.
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "naming/QORBrpScope.h"
#include "system/errors.h"

namespace dumps {
template <class... Piece>
void Write(const Piece&... pieces) {
  (QORMfTrace::trace << ... << pieces);
}

template <class... Piece>
void WriteLine(const Piece&... pieces) {
  Write(comment, pieces..., endl);
}

struct Named {  // says which feature is meant
  const QORISpecObject_var& feature;
};

inline QORMfTrace& operator<<(QORMfTrace& out, const Named& named) {
  QORMfBRepDump::DumpFTR(named.feature, 0);
  return out;
}

// Items with commas between them.
template <class List, class Item>
void WriteList(const List& list, Item&& write, const char* separator = ",") {
  const char* before = "";
  for (auto& item : list) {
    Write(before);
    write(item);
    before = separator;
  }
}

// A dump that fails says so in the trace and leaves the program alone. Answers whether it went well.
template <class Work>
bool Guarded(const char* caption, Work&& work) {
  QORError* error = qor::Guard(work);
  QORMfBRepDump::DumpERR(caption, error);
  Flush(error);
  return !error;
}

// --- Naming ---

const char* WordOfElement(int type);           // "RSur" for a face …, null for what is no cell of a body
const char* WordOfReport(QORBrpObject* node);  // how the node came about, or "Invalid"

// The words that lines use for the state of a scope and for what it names.
struct ScopeWords {
  const char *passive, *active, *deleted, *geometry, *body, *cell;
};

inline constexpr ScopeWords briefWords{"<P>", "   ", "<D>", "geometry", "body", "cell"},
    fullWords{"<Passif>", " ", "<Deleted>", "Geometry", "Body", "Geometry"};

struct ScopeState {
  ScopeState(const QORBrpScope* scope, const ScopeWords& words);  // of no scope: a geometry without tag

  const char *state, *kind;
  int tag;
};

// Null, too, when the scope belongs to no feature any more.
QORISpecObject_var FeatureOf(const QORBrpScope* scope);
QORUnicodeString JournalingNameOf(const QORISpecObject_var& feature);  // empty when it has none

bool IsTemporaryResult(const QORISpecObject_var& feature);  // of a selection that keeps no names of its own
}  // namespace dumps
