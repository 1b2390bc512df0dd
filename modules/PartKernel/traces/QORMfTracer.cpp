#include "PartKernel/traces/QORMfTracer.h"

#include <algorithm>
#include <cmath>

#include "PartKernel/traces/QORMfTracerClassFacade.h"
#include "PartKernel/traces/QORMfTracerSettings.h"
#include "system/errors.h"

QORMfTracerRootTable* QORMfTracer::FileContext::set() { return root = QORMfTracerFileFacade::Load(name); }

QORMfTracer::MethodFacade* QORMfTracer::Context::set() {
  facade = (file->get() ? file->get() : file->set())->PointAt(id);
  facade->SetHolder(this);
  return facade;
}

QORMfTracer::QORMfTracer(Context& context) : context(&context), depth(QORMfTrace::trace.GetIndent()) {
  if (!context.get()) context.set();
  state = context.facade->Enter(this);
}

void QORMfTracer::Dump(const char* label) { QORMfTrace::trace << comment << label << endl; }

void QORMfTracer::Dump(const char* label, const char* text) {
  QORMfTrace::trace << comment << label << ": " << text << endl;
}

void QORMfTracer::Dump(const char* label, const QORError* error) {
  if (error) Dump(label, error->GetNLSMessage().ConvertToChar());
  DumpStack();
}

void QORMfTracer::Dump(const char* label, const QORBaseUnknown* object) const {
  if (!IsEnabled()) return;
  QORMfTrace& out = QORMfTrace::trace << comment << label << ": ";
  if (!object) {
    out << red << " *** Null Pointer *** " << endl;
    return;
  }
  const QORBaseUnknown* whole = object->GetImpl(0);
  out << pink << "<" << object->IsA() << "," << whole->IsA() << "> {" << static_cast<const void*>(whole) << "}" << endl;
}

void QORMfTracer::DumpStack() {
  static const char begin[] = "------ Begin DumpStack -------------------------------------------------------",
                    end[] = "------ End DumpStack ---------------------------------------------------------";
  QORMfTrace::trace << endl << purple << begin << endl << endl << purple << end << endl << endl << endl;
}

// --- The report ---

namespace {
struct Coverage {
  int calls = 0, points = 0;

  long Percent() const { return points ? calls * 100L / points : 0; }  // above 100 when points ran repeatedly
};

void Write(QORMfTrace& out, const QORString& name, const Coverage& coverage, const QORString& times = "") {
  long percent = coverage.Percent();
  auto colour = percent > 90 ? green : percent > 50 ? yellow : pink;
  out << name << ": test coverage " << coverage.calls << "/" << coverage.points << colour << times << " (" << percent
      << "%)" << endl;
}

// Mean, standard deviation and sum, in seconds.
QORString Times(int calls, int sum, long squares) {
  if (!calls) return "";
  double total = sum * 1e-3, mean = total / calls;
  double deviation = std::sqrt(std::max(0., squares * 1e-6 / calls - mean * mean));
  char text[100];
  std::snprintf(text, sizeof text, "[avg=%g, var=%g, tot=%gs]", mean, deviation, total);
  return text;
}
}  // namespace

void QORMfTracer::TestCoverage() {
  QORMfTrace& out = QORMfTrace::trace;
  const auto& settings = QORMfTracerSettings::Get();
  Coverage all;
  for (auto* file : QORMfTracerFileFacade::Loaded()) {
    int calls, sum;
    long squares;
    file->GetStatistics(&calls, &sum, &squares);
    Coverage coverage{calls, file->GetNumberOfMethods()};
    Write(out, file->GetName(), coverage, Times(calls, sum, squares));
    if (FILE* symbols = std::fopen((settings.symbols + "/" + file->GetName() + ".symbols"), "w")) {
      QORMfTracerFileTrace lines(symbols);
      Write(lines, file->GetName(), coverage);
      file->WriteLines(lines);
    }
    all = {all.calls + coverage.calls, all.points + coverage.points};
  }
  out << endl << endl;
  Write(out, " Total ", all);
  out << endl;
}
