#include "ProjectOps/traces/QORMapTracesTool.h"

#include <algorithm>
#include <array>
#include <iostream>
#include <memory>
#include <numeric>
#include <sstream>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "NumKit/QORMathTransformation1D.h"
#include "NumKit/services/QORZRKOutput.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORMathNonLinearTransformation.h"
#include "geometry/QORVertex.h"
#include "geometry/QORZRKDebug.h"
#include "geometry/operators/QORTopCheckJournal.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "system/traces.h"

long QORMapTracesTool::_TraceLevel = 1;
long QORMapTracesTool::_StepLevel = 0;
std::vector<long> QORMapTracesTool::_pTraceLevelsArray;
std::vector<long> QORMapTracesTool::_pStepLevelsArray;
int QORMapTracesTool::m_dumpTopoLevel = 0;

namespace {
enum Channel { InOut, Step, Topo, Transfo, Journal, JournalCheck, TopoDump, TopoCheck, BodySaving, ChannelCount };

constexpr int PutLevel = 2;

// Opened when first needed.
const QORTrace& On(Channel channel) {
  static constexpr struct {
    const char *name, *description;
  } channels[ChannelCount] = {
      {"MapInOutTrace", " Methodes In-Out..."},          {"MapStepTrace", " Etapes..."},
      {"MapTopoTrace", " Dump des Variables Topo..."},   {"MapTransfoTrace", "Dump des Variables Transformation..."},
      {"MapJournalTrace", "Dump des ZRK Journaux..."},   {"MapJournalCheckTrace", "Check des ZRK Journaux..."},
      {"MapDumpTopo", "Dump topologiques..."},           {"MapCheckTopo", "Check topologiques..."},
      {"MapSaveBody", "Save bodies into NZRK files..."},
  };

  static std::array<std::unique_ptr<QORTrace>, ChannelCount> opened;
  auto& trace = opened[channel];
  if (!trace)
    trace = std::make_unique<QORTrace>(channels[channel].name, channels[channel].description, 0, "STDERR", 1024);
  return *trace;
}

bool IsOn(Channel channel) { return On(channel).IsActive(); }

void PutLine(Channel channel, const QORUnicodeString& text) {
  if (IsOn(channel)) traput(On(channel).GetHandle(), PutLevel, text + "\n");
}

template <class Put, class Number>
void PutNumber(Channel channel, Put put, const QORUnicodeString& text, Number value) {
  if (IsOn(channel)) put(On(channel).GetHandle(), PutLevel, text, value, '\n');
}

QORUnicodeString Number(long value) {
  QORUnicodeString text;
  text.BuildFromNum(value);
  return text;
}

// A removed object is still in memory, but what it stood for is gone.
QORUnicodeString Describe(QORIZRKObject* object, const QORUnicodeString& ending) {
  if (!object) return " est NULL.";
  if (object->IsNull()) return " n'a pas d'implementation.";
  return " (tag : " + Number(object->tag()) + ") est un(e) " + object->GetImpl()->IsA() + ending;
}

const char* OrientationWord(short orientation) {
  return orientation == 1 ? "Positive" : orientation == -1 ? "Negative" : orientation == 2 ? "Unknown" : "";
}
}  // namespace

void QORMapTracesTool::whiteSpaces(int n, QORUnicodeString& text) {
  if (n > 0) text.Insert(0, std::string(std::size_t(2 * n), ' '));
}

long QORMapTracesTool::GetLevel() {
  long level = _StepLevel + _TraceLevel + 2;
  for (auto* stack : {&_pTraceLevelsArray, &_pStepLevelsArray})
    level = std::accumulate(stack->begin(), stack->end(), level);
  return level;
}

void QORMapTracesTool::StackTraceLevel() { _pTraceLevelsArray.push_back(_TraceLevel); }

void QORMapTracesTool::StackStepLevel() { _pStepLevelsArray.push_back(_StepLevel); }

void QORMapTracesTool::Stack() {
  StackTraceLevel();
  StackStepLevel();
}

static void TakeBack(long& level, std::vector<long>& stack) {
  if (stack.empty()) return;
  level = stack.back();
  stack.pop_back();
}

void QORMapTracesTool::UnStackTraceLevel() { TakeBack(_TraceLevel, _pTraceLevelsArray); }

void QORMapTracesTool::UnStackStepLevel() { TakeBack(_StepLevel, _pStepLevelsArray); }

void QORMapTracesTool::UnStack() {
  UnStackTraceLevel();
  UnStackStepLevel();
}

void QORMapTracesTool::Initialize() { SetStepLevel(0); }

void QORMapTracesTool::SetStepLevel(long step) {
  _StepLevel = step;
  _TraceLevel = 1;
}

long QORMapTracesTool::GetNextTraceLevel() { return _TraceLevel++; }

long QORMapTracesTool::GetPreviousTraceLevel() { return _TraceLevel == 1 ? 1 : --_TraceLevel; }

long QORMapTracesTool::GetNextStepLevel() {
  _TraceLevel = 1;
  return _StepLevel++;
}

long QORMapTracesTool::GetPreviousStepLevel() {
  _TraceLevel = 1;
  return _StepLevel == 0 ? 0 : --_StepLevel;
}

int QORMapTracesTool::dumpLevelMoinsMoins() {
  if (m_dumpTopoLevel > 0) --m_dumpTopoLevel;
  return m_dumpTopoLevel;
}

QORUnicodeString QORMapTracesTool::OfMethod(QORUnicodeString text) {
  whiteSpaces(int(GetLevel()) - 3, text);
  return text;
}

QORUnicodeString QORMapTracesTool::OfValue(QORUnicodeString text) {
  whiteSpaces(int(GetLevel()) - 2, text);
  return text;
}

void QORMapTracesTool::QORMapIn(QORUnicodeString text) {
  Stack();
  Initialize();
  PutLine(InOut, OfMethod("IN  : => " + text));
}

void QORMapTracesTool::QORMapOut(QORUnicodeString text) {
  Initialize();
  PutLine(InOut, OfMethod("OUT : => " + text));
  UnStack();
}

void QORMapTracesTool::QORMapStep(int step, QORUnicodeString text) {
  SetStepLevel(step);
  PutLine(Step, OfMethod(text));
}

void QORMapTracesTool::QORMapTopoDump(QORUnicodeString text) { PutLine(Topo, OfValue(text)); }

void QORMapTracesTool::QORMapTopoTrace(QORUnicodeString text, QORIZRKObject_var object) {
  QORMapTopoDump(text + Describe(object.Get(), "."));
}

void QORMapTracesTool::QORMapTopoPointerDump(int i, int n, QORIZRKObject* object) {
  QORMapTopoDump("  Element n* " + Number(i) + "/" + Number(n) + " : " + Describe(object, "."));
}

void QORMapTracesTool::QORMapTopoTrace(QORUnicodeString text, int value) {
  PutNumber(Topo, _traputl, OfValue(text), value);
}

void QORMapTracesTool::QORMapTopoTrace(QORUnicodeString text, long value) {
  PutNumber(Topo, _traputx, OfValue(text), value);
}

void QORMapTracesTool::QORMapTopoTrace(QORUnicodeString text, double value) {
  PutNumber(Topo, _traputf, OfValue(text), float(value));
}

void QORMapTracesTool::QORMapTransfoTrace(QORUnicodeString text, double value) {
  PutNumber(Transfo, _traputf, OfValue(text), float(value));
}

// Values dump themselves to the standard output.
template <class Value>
void QORMapTracesTool::DumpValue(const char* heading, const QORUnicodeString& text, const Value& value) {
  if (!IsOn(Transfo)) return;
  PutLine(Transfo, OfValue(heading + text));
  value.Dump();
}

void QORMapTracesTool::QORMapTransfoTrace(QORUnicodeString text, const QORMathAxis& axis) {
  DumpValue("Dump du system d'axe : ", text, axis);
}

void QORMapTracesTool::QORMapTransfoTrace(QORUnicodeString text, const QORMathTransformation& transformation) {
  DumpValue("Dump de la QORMathTransformation : ", text, transformation);
}

void QORMapTracesTool::QORMapTransfoTrace(QORUnicodeString text, const QORMathPoint& point) {
  DumpValue("Dump du QORMathPoint : ", text, point);
}

void QORMapTracesTool::QORMapTransfoTrace(QORUnicodeString text, const QORMathVector& vector) {
  DumpValue("Dump du QORMathVector : ", text, vector);
}

void QORMapTracesTool::QORMapTransfoTrace(QORUnicodeString text, const QORMathPlane& plane) {
  DumpValue("Dump du QORMathPlane : ", text, plane);
}

void QORMapTracesTool::QORMapTransfoTrace(QORUnicodeString text, const QORPlane_var& plane) {
  if (IsOn(Transfo)) QORMapTransfoTrace(text, plane->GetMathPlane());
}

void QORMapTracesTool::QORMapTransfoVerifyAssociationTrace(QORUnicodeString, QORPCurve* first, QORPCurve* second,
                                                           const QORMathNonLinearTransformation* transformation,
                                                           const QORMathTransformation1D& map) {
  if (!IsOn(Transfo)) return;

  // The first row that scales the distance below 1 tells it.
  static constexpr struct {
    double scale;
    const char* text;
  } sizes[] = {{1e25, "Dist really small *e-25"},
               {1e19, "Dist is small *e-19"},
               {1e13, "Dist is not so small *e-13"},
               {1e7, "Dist is quite a problem *e-7"},
               {10, "Dist really a problem *e-1"}};

  for (double t = 0; t <= 1; t += 0.1) {
    double x = QORCrvParam(t, first->limits()).value();
    QORMapTransfoTrace("xParam", x);
    QORMathPoint image = transformation->Eval(first->point(x), QORMathNonLinearTransformation::HighestAngle);
    double distance = second->point(map.Apply(x)).SquareDistanceTo(image);
    if (distance == 0) {
      QORMapTransfoTrace("Dist perfect 0", distance);
      continue;
    }
    auto size = std::find_if(std::begin(sizes), std::end(sizes), [&](auto& row) { return distance * row.scale < 1; });
    if (size == std::end(sizes))
      QORMapTransfoTrace("Dist BIG PROBLEME", distance);
    else
      QORMapTransfoTrace(size->text, distance * size->scale);
  }
}

void QORMapTracesTool::QORMapDumpZRKJournal(QORUnicodeString text, const QORZRKJournalList* journal) {
  if (!IsOn(Journal)) return;
  PutLine(Journal, OfValue("Dump du ZRK Journal : " + text + (journal ? "" : "est Null.")));
  std::ostream* out = QORZRKOutput::_std_out;
  if (journal && out) journal->print(*out, 0);
}

void QORMapTracesTool::QORMapDumpLineZRKJournal(QORUnicodeString text, QORIZRKObject_var before,
                                                QORIZRKObject_var after) {
  auto name = [](const QORIZRKObject_var& object) {
    return QORUnicodeString(object->GetImpl()->IsA()) + "(" + Number(object->tag()) + ")";
  };
  PutLine(Journal, OfValue(text + " " + name(before) + " est transforme en " + name(after) + "."));
}

void QORMapTracesTool::QORMapCheckZRKJournal(QORUnicodeString text, const QORZRKJournalList* journal, QORBody* input,
                                             QORBody* result) {
  if (!IsOn(JournalCheck)) return;
  PutLine(JournalCheck, "Check du ZRKJournal " + text);
  QORTopCheckJournal check(journal, result);
  check.AddInputBody(input, 1);
  check.Check();
  for (std::istringstream faults(check.faults()); !faults.eof();) {
    std::string fault;
    if (std::getline(faults, fault)) PutLine(JournalCheck, fault);
  }
}

void QORMapTracesTool::QORMapDumpTopoMessage(QORUnicodeString text) {
  whiteSpaces(m_dumpTopoLevel, text);
  PutLine(TopoDump, text);
}

void QORMapTracesTool::QORMapDumpTopoHandler(QORUnicodeString text, const QORIZRKObject_var& object,
                                             short orientation) {
  QORMapDumpTopoMessage(
      text + Describe(object.Get(), QORUnicodeString(". whith orientation ") + OrientationWord(orientation)));
}

namespace {
void DumpDomain(const QORDomain_var& domain);

// Whole numbers, truncated towards zero: enough to find a corner.
QORUnicodeString Whole(double coordinate) { return Number(long(coordinate)); }

QORMathPoint PlaceOf(const QORVertex_var& vertex) { return QORPoint_var(vertex->geometry())->GetPoint(); }

void DumpCell(const QORCell_var& cell, short orientation) {
  if (QOREdge_var edge = cell) {
    QORMathPoint from = PlaceOf(edge->vertex(1)), to = PlaceOf(edge->vertex(2));
    auto run = [](const char* axis, double a, double b) { return axis + Whole(a) + "->" + Whole(b) + ")"; };
    QORMapTracesTool::QORMapDumpTopoMessage(
        "Cell" + Describe(cell.Get(), " : " + run("X(", from.GetX(), to.GetX()) + run(" Y(", from.GetY(), to.GetY()) +
                                          run(" Z(", from.GetZ(), to.GetZ()) + ". whith orientation " +
                                          OrientationWord(orientation)));
  } else if (QORVertex_var vertex = cell) {
    QORMathPoint at = PlaceOf(vertex);
    QORMapTracesTool::QORMapDumpTopoMessage(
        "Cell" +
        Describe(cell.Get(), " : X=" + Whole(at.GetX()) + " Y=" + Whole(at.GetY()) + " Z=" + Whole(at.GetZ())));
  } else {
    QORMapTracesTool::QORMapDumpTopoHandler("Cell", cell, orientation);
  }
  QORMapTracesTool::dumpLevelPlusPlus();
  for (auto& domain : cell->boundingDomains()) DumpDomain(domain);
  QORMapTracesTool::dumpLevelMoinsMoins();
}

void DumpDomain(const QORDomain_var& domain) {
  QORMapTracesTool::QORMapDumpTopoHandler("Domain", domain, 2);
  QORMapTracesTool::dumpLevelPlusPlus();
  for (int i = 1; i <= domain->cellCount(); ++i) {
    int orientation = 0;
    QORCell_var cell = domain->cell(i, &orientation);
    DumpCell(cell, short(orientation));
  }
  QORMapTracesTool::dumpLevelMoinsMoins();
}

void DumpBody(const QORBody_var& body) {
  QORMapTracesTool::QORMapDumpTopoHandler("Body", body, 2);
  QORMapTracesTool::dumpLevelPlusPlus();
  for (int i = 1; i <= body->GetNbDomains(); ++i) DumpDomain(body->domain(i));
  QORMapTracesTool::dumpLevelMoinsMoins();
}
}  // namespace

void QORMapTracesTool::QORMapDumpTopology(QORUnicodeString text, const QORGeometry_var& geometry) {
  if (!IsOn(TopoDump)) return;
  QORMapDumpTopoMessage("Dump de : " + text);
  if (QORBody_var body = geometry)
    DumpBody(body);
  else if (QORDomain_var domain = geometry)
    DumpDomain(domain);
  else if (QORCell_var cell = geometry)
    DumpCell(cell, 2);
}

void QORMapTracesTool::QORMapCheckTopology(QORUnicodeString text, QORGeometry* geometry) {
  if (!IsOn(TopoCheck)) return;
  QORBody_var body = geometry;
  QORUnicodeString errors = body ? " a " + Number(body->check()) + " erreur(s)." : QORUnicodeString();
  PutLine(TopoCheck, "Check de : " + text + Describe(body.Get(), errors));
}

void QORMapTracesTool::QORMapNZRKSaveBody(const QORUnicodeString& fileName, const QORBody_var& body) {
  if (!IsOn(BodySaving) || !body) return;
  QORZRKDebug::PutColor(body, 0, 5, 0);
  QORZRKDebug::WriteContainer(body->factory(), fileName);
}

void QORMapTracesTool::QORMapNZRKSaveBody(const QORUnicodeString& fileName, QORBody* body) {
  QORMapNZRKSaveBody(fileName, QORBody_var(body));
}
