#pragma once
// The vocabulary of constraints: codes, stored names and shown texts, and which types join which kinds of geometry.
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/lists.h"
#include "system/text.h"

int QORFIntCstType(const QORUnicodeString& storedName);  // a type without a code of its own counts as Reference
QORUnicodeString QORFStrCstType(int type);
QORUnicodeString QORFStringCstType(int type);  // "Distance"
QORRawCollint QORFListCstType();
QORUnicodeString QORFStringCstMode(const QORUnicodeString& mode);
QORUnicodeString QORFStringCstStatus(QORCstStatus status);
QORUnicodeString QORFStringBlocFix(int state);  // a QORBlocFix

// The value of Side, Orientation or Parallelism that a sign of the solver stands for; empty when there is none.
QORUnicodeString QORFCastSolverToCstAttr(const QORUnicodeString& attribute, int sign);

// 1: the type may join two elements of these kinds, 0: it may not, -1: it may, but the solver does not load it.
// Kinds that no type joins in space are an error. An element of a sketch, in first place, is not checked.
int QORFCheckTypeCst(int type, int kind1, int kind2);
// 1 when the elements are of these two kinds, in either order.
int QORFTestTypeElem(int wantedA, int wantedB, int kind1, int kind2);
