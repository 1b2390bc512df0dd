#pragma once
// The developer's trace of all work on constraints, on the channel "MFCST". Lines are indented by their depth: a step
// above 0 tells that a function begins, one below 0 that it ends, 0 stands for a line in between.
#include "PartKernel/interfaces/constraint_codes.h"
#include "features/QORISpecObject.h"
#include "system/traces.h"

class QORMfStatic {
 public:
  static QORTrace _trace_cst;
  static int _trace_cst_on;  // 0: nothing is written, even on an active channel
  static int _trace_cst_level;
  static int _mode_analyse;  // 1 while possible constraints are tried: elements are taken as they are, nothing is built

  static void SetAnalyse(int mode) { _mode_analyse = mode; }

  static int GetAnalyse() { return _mode_analyse; }

  static void SetTraceCstOn() { _trace_cst_on = 1; }

  static void SetTraceCstOff() { _trace_cst_on = 0; }

  static QORTrace GetTraceCst() { return _trace_cst; }

  static int GetTraceCstLevel() { return _trace_cst_level; }

  static int IncTraceCstLevel() { return ++_trace_cst_level; }

  static int DecTraceCstLevel() { return --_trace_cst_level; }

  static QORString GetTraceName(const QORBaseUnknown_var& object);

  static void TraceCst(const char* message, int step);
  static void TraceCst(const char* message, int value, int step);
  static void TraceCst(const char* message, double value, int step);
  static void TraceCst(const char* message, double x, double y, double z, int step);
  static void TraceCst(const char* message, const QORUnicodeString& text, int step);
  static void TraceCst(const char* message, QORCstElemValidity validity, int step);
  static void TraceCst(const char* message, QORCstElemValidity first, QORCstElemValidity second, int step);
  static void TraceCst(const char* message, const QORBaseUnknown_var& object, int step);
  static void TraceCst(const char* message, const QORBaseUnknown_var& object1, const QORBaseUnknown_var& object2,
                       int step);
  static void TraceCst(const char* message, const QORBaseUnknown_var& object1, const QORBaseUnknown_var& object2,
                       const QORBaseUnknown_var& object3, int step);
  static void TraceCst(const char* message, int value, const QORBaseUnknown_var& object1,
                       const QORBaseUnknown_var& object2, int step);
  static void TraceCst(const char* message, const QORListValQORBaseUnknown_var& objects, int step);
  static void TraceCst(const char* message, const QORListValQORISpecObject_var& objects, int step);

 private:
  static QORUnicodeString TraceCstObjs(const QORListValQORBaseUnknown_var& objects);
  static void TraceCstPrint(const QORUnicodeString& message, int step);
  static const char* TraceCst(QORCstElemValidity validity);
};

// Traces that a function begins, with its arguments, and that it ends, however it is left:
//
//   TracedCall call("BuildBloc", element);
//   …
//   return call.Answer(bloc);  // the last line shows the result
class TracedCall {
 public:
  template <class... Argument>
  explicit TracedCall(const char* name, const Argument&... arguments) : name(name) {
    QORMfStatic::TraceCst(name, arguments..., 1);
  }

  TracedCall(const TracedCall&) = delete;

  ~TracedCall() {
    if (open) QORMfStatic::TraceCst(name, -1);
  }

  // Ends the trace with these values.
  template <class... Value>
  void End(const Value&... values) {
    QORMfStatic::TraceCst(name, values..., -1);
    open = false;
  }

  template <class Result>
  Result Answer(const Result& result) {
    End(result);
    return result;
  }

 private:
  const char* name;
  bool open = true;
};

// The steps of a bloc's update, on a channel of their own, "MFCSTupdate". Features stand there by their names alone.
void QORMfCstTraceUpdate(const char* message, int step);
void QORMfCstTraceFeatures(const char* message, const QORISpecObject_var& feature, int step);
void QORMfCstTraceObjects(const char* message, const QORListValQORBaseUnknown_var& objects, int step);
