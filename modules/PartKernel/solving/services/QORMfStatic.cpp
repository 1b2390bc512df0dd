#include "PartKernel/solving/services/QORMfStatic.h"

#include <cstdio>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpObject.h"

QORTrace QORMfStatic::_trace_cst("MFCST", "Constraints", 0, "STDERR", 1024);
int QORMfStatic::_trace_cst_on = 1;
int QORMfStatic::_trace_cst_level = 0;
int QORMfStatic::_mode_analyse = 0;

static const QORTrace cstUpdateTrace("MFCSTupdate", "ConstraintsUpdate", 0, "STDERR", 1024);
static int cstUpdateTraceLevel = 0;

// The first and the last line of a call stand at its own depth, what lies between them three blanks deeper.
static void PrintNested(const QORTrace& channel, int& level, const char* mark, const QORUnicodeString& message,
                        int step) {
  if (!channel.IsActive()) return;
  if (step >= 0) ++level;
  std::string line(level > 1 ? 3 * (level - 1) : 0, ' ');
  line += mark + message.ToUtf8() + "\n";
  traput(channel.GetHandle(), 2, line.c_str());
  if (step <= 0) --level;
}

static QORUnicodeString TracedNumber(double value) {
  char text[32];
  std::snprintf(text, sizeof text, "%g", value);
  return text;
}

// The name of a feature; elements of sketches and selected faces are told apart by what they belong to.
static QORUnicodeString TracedFeature(const QORISpecObject_var& feature) {
  QORUnicodeString name = feature->GetName();
  if (QORI2DWFGeometry_var element = feature) {
    if (name == "AbsoluteAxis") name = "Supp";
    QORISpecObject_var sketch = element->GetSketch();
    return sketch ? name + "/" + sketch->GetName() : name;
  }
  QORIMfBRep_var selection = feature;
  QORISpecObject_var support = selection ? selection->GetSupport() : nullptr;
  return support ? name + "/" + support->GetName() : name;
}

// What tells an object that is no feature from others of its class.
static QORUnicodeString TracedNumbers(const QORBaseUnknown_var& object) {
  if (QORIBRepAccess_var selection = object) {
    QORBrpRoot* root = selection->GetBrpObject();
    return root ? ", *" + QORUnicodeString(std::to_string(root->GetBrpEle())) : "";
  }
  const char* kind = QORBody_var(object)       ? ", Body "
                     : QORCell_var(object)     ? ", Cell "
                     : QORGeometry_var(object) ? ", Geometry "
                                               : nullptr;
  return kind ? kind + QORUnicodeString(std::to_string(QORMfGetTag(object))) : "";
}

QORString QORMfStatic::GetTraceName(const QORBaseUnknown_var& object) {
  if (!object) return "NULL_var";
  QORISpecObject_var feature = object;
  QORUnicodeString name = feature ? TracedFeature(feature) : QORUnicodeString("Instance of a ") + object->IsA();
  QORUnicodeString numbers =
      feature ? ",#" + QORUnicodeString(std::to_string(QORMfGetDiezele(feature))) : TracedNumbers(object);
  return name + " (" + object->GetImpl()->IsA() + numbers + ")";
}

const char* QORMfStatic::TraceCst(QORCstElemValidity validity) {
  switch (validity) {
    case NoConstraint:
      return "NoConstraint";
    case MeasuredOnly:
      return "MeasuredOnly";
    case ConstrainedOnly:
      return "ConstrainedOnly";
    case ConstrainedOrMeasured:
      return "ConstrainedOrMeasured";
    default:
      return "??";
  }
}

QORUnicodeString QORMfStatic::TraceCstObjs(const QORListValQORBaseUnknown_var& objects) {
  if (!_trace_cst.IsActive()) return "";
  QORUnicodeString names;
  for (auto& object : objects) qor::AddToList(names, QORUnicodeString(GetTraceName(object)));
  return " (" + names + ")";
}

void QORMfStatic::TraceCstPrint(const QORUnicodeString& message, int step) {
  const char* mark = step > 0 ? "IN  " : step < 0 ? "OUT " : "    ";
  if (_trace_cst_on) PrintNested(_trace_cst, _trace_cst_level, mark, message, step);
}

void QORMfStatic::TraceCst(const char* message, int step) {
  if (_trace_cst.IsActive()) TraceCstPrint(message, step);
}

void QORMfStatic::TraceCst(const char* message, int value, int step) {
  if (_trace_cst.IsActive()) TraceCst(message, QORUnicodeString(std::to_string(value)), step);
}

void QORMfStatic::TraceCst(const char* message, double value, int step) {
  if (_trace_cst.IsActive()) TraceCst(message, TracedNumber(value), step);
}

void QORMfStatic::TraceCst(const char* message, double x, double y, double z, int step) {
  if (_trace_cst.IsActive()) TraceCst(message, TracedNumber(x) + ", " + TracedNumber(y) + ", " + TracedNumber(z), step);
}

void QORMfStatic::TraceCst(const char* message, const QORUnicodeString& text, int step) {
  if (_trace_cst.IsActive()) TraceCstPrint(message + (" " + text), step);
}

void QORMfStatic::TraceCst(const char* message, QORCstElemValidity validity, int step) {
  if (_trace_cst.IsActive()) TraceCst(message, QORUnicodeString(TraceCst(validity)), step);
}

void QORMfStatic::TraceCst(const char* message, QORCstElemValidity first, QORCstElemValidity second, int step) {
  if (_trace_cst.IsActive()) TraceCst(message, QORUnicodeString(TraceCst(first)) + " " + TraceCst(second), step);
}

void QORMfStatic::TraceCst(const char* message, const QORBaseUnknown_var& object, int step) {
  if (_trace_cst.IsActive()) TraceCst(message, QORListValQORBaseUnknown_var{object}, step);
}

void QORMfStatic::TraceCst(const char* message, const QORBaseUnknown_var& object1, const QORBaseUnknown_var& object2,
                           int step) {
  if (_trace_cst.IsActive()) TraceCst(message, QORListValQORBaseUnknown_var{object1, object2}, step);
}

void QORMfStatic::TraceCst(const char* message, const QORBaseUnknown_var& object1, const QORBaseUnknown_var& object2,
                           const QORBaseUnknown_var& object3, int step) {
  if (_trace_cst.IsActive()) TraceCst(message, QORListValQORBaseUnknown_var{object1, object2, object3}, step);
}

void QORMfStatic::TraceCst(const char* message, int value, const QORBaseUnknown_var& object1,
                           const QORBaseUnknown_var& object2, int step) {
  if (!_trace_cst.IsActive()) return;
  QORUnicodeString text = std::to_string(value) + TraceCstObjs({object1, object2});
  TraceCst(message, text, step);
}

void QORMfStatic::TraceCst(const char* message, const QORListValQORBaseUnknown_var& objects, int step) {
  if (_trace_cst.IsActive()) TraceCstPrint(message + TraceCstObjs(objects), step);
}

void QORMfStatic::TraceCst(const char* message, const QORListValQORISpecObject_var& objects, int step) {
  if (!_trace_cst.IsActive()) return;
  QORListValQORBaseUnknown_var list;
  for (auto& object : objects) list.Append(object);
  TraceCst(message, list, step);
}

void QORMfCstTraceUpdate(const char* message, int step) {
  PrintNested(cstUpdateTrace, cstUpdateTraceLevel, "    ", message, step);
}

void QORMfCstTraceFeatures(const char* message, const QORISpecObject_var& feature, int step) {
  QORMfCstTraceObjects(message, {feature}, step);
}

void QORMfCstTraceObjects(const char* message, const QORListValQORBaseUnknown_var& objects, int step) {
  if (!cstUpdateTrace.IsActive()) return;
  QORUnicodeString names;
  for (auto& object : objects) {
    QORISpecObject_var feature = object;
    qor::AddToList(names, feature ? TracedFeature(feature) : QORUnicodeString("NULL_var"));
  }
  QORMfCstTraceUpdate((message + (" (" + names + ")")).ConvertToChar(), step);
}
