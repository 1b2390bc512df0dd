#pragma once
// What the mapping operators tell developers: which method runs, at which step it is, what it works on. Each of nine
// channels writes only while it is switched on.
//
// Lines are indented by how deep the methods are nested. Each method is told with QORMapIn and QORMapOut, which keep
// and restore the levels of the one that called it; a step counts as one level more for each of its number.
#include <vector>

#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORFace.h"
#include "geometry/QORPlane.h"
#include "system/text.h"
class QORMathAxis;
class QORMathNonLinearTransformation;
class QORMathPlane;
class QORMathPoint;
class QORMathTransformation;
class QORMathTransformation1D;
class QORMathVector;
class QORZRKJournalList;

class QORMapTracesTool {
 public:
  static void QORMapIn(QORUnicodeString text);
  static void QORMapOut(QORUnicodeString text);
  static void QORMapStep(int step, QORUnicodeString text);

  static void QORMapTopoDump(QORUnicodeString text);
  static void QORMapTopoTrace(QORUnicodeString text, QORIZRKObject_var object);

  template <class Object>
  static void QORMapTopoTrace(QORUnicodeString text, const QORListPtr<Object*>& list) {
    QORMapTopoDump(text);
    for (int i = 1; i <= list.Size(); ++i) QORMapTopoPointerDump(i, list.Size(), list[i]);
  }

  static void QORMapTopoPointerDump(int i, int n, QORIZRKObject* object);
  static void QORMapTopoTrace(QORUnicodeString text, int value);
  static void QORMapTopoTrace(QORUnicodeString text, long value);
  static void QORMapTopoTrace(QORUnicodeString text, double value);

  static void QORMapTransfoTrace(QORUnicodeString text, double value);
  static void QORMapTransfoTrace(QORUnicodeString text, const QORMathAxis& axis);
  static void QORMapTransfoTrace(QORUnicodeString text, const QORMathTransformation& transformation);
  static void QORMapTransfoTrace(QORUnicodeString text, const QORMathPoint& point);
  static void QORMapTransfoTrace(QORUnicodeString text, const QORMathVector& vector);
  static void QORMapTransfoTrace(QORUnicodeString text, const QORMathPlane& plane);
  static void QORMapTransfoTrace(QORUnicodeString text, const QORPlane_var& plane);
  // How far the images of the first p-curve lie from the second, whose parameters the map gives.
  static void QORMapTransfoVerifyAssociationTrace(QORUnicodeString, QORPCurve* first, QORPCurve* second,
                                                  const QORMathNonLinearTransformation* transformation,
                                                  const QORMathTransformation1D& map);

  static void QORMapDumpZRKJournal(QORUnicodeString text, const QORZRKJournalList* journal);
  static void QORMapDumpLineZRKJournal(QORUnicodeString text, QORIZRKObject_var before, QORIZRKObject_var after);
  static void QORMapCheckZRKJournal(QORUnicodeString text, const QORZRKJournalList* journal, QORBody* input,
                                    QORBody* result);

  // A body with its domains, their cells, and what bounds these, down to the vertices.
  static void QORMapDumpTopology(QORUnicodeString text, const QORGeometry_var& geometry);
  static void QORMapDumpTopoHandler(QORUnicodeString text, const QORIZRKObject_var& object, short orientation);
  static void QORMapDumpTopoMessage(QORUnicodeString text);
  static void QORMapCheckTopology(QORUnicodeString text, QORGeometry* geometry);

  static void QORMapNZRKSaveBody(const QORUnicodeString& fileName, const QORBody_var& body);
  static void QORMapNZRKSaveBody(const QORUnicodeString& fileName, QORBody* body);

  static int getDumpLevel() { return m_dumpTopoLevel; }

  static int dumpLevelPlusPlus() { return ++m_dumpTopoLevel; }

  static int dumpLevelMoinsMoins();

 private:
  static long GetLevel();
  static void Stack();
  static void StackTraceLevel();
  static void StackStepLevel();
  static void UnStack();
  static void UnStackTraceLevel();
  static void UnStackStepLevel();
  static void Initialize();
  static void whiteSpaces(int n, QORUnicodeString& text);
  static QORUnicodeString OfMethod(QORUnicodeString text);  // as deep as the method and its steps
  static QORUnicodeString OfValue(QORUnicodeString text);   // one deeper
  template <class Value>
  static void DumpValue(const char* heading, const QORUnicodeString& text, const Value& value);

  static long GetTraceLevel() { return _TraceLevel; }

  static long GetStepLevel() { return _StepLevel; }

  static void SetStepLevel(long step);
  static long GetNextTraceLevel();
  static long GetPreviousTraceLevel();
  static long GetNextStepLevel();
  static long GetPreviousStepLevel();

  static long _TraceLevel, _StepLevel;
  static std::vector<long> _pTraceLevelsArray, _pStepLevelsArray;  // those of the methods around
  static int m_dumpTopoLevel;
};
