#include "geometry/operators/QORTopCheckJournal.h"

#include "geometry/kernel/kernel.h"
#include "geometry/operators/origins.h"

using namespace qor::kernel;

void QORTopCheckJournal::AddInputBody(const QORBody_var& body, int kind) {
  if (!body) RaiseInput("No body that went into the operation");
  for (auto& cell : body->cells(-1)) AddInputObject(cell, kind);
}

void QORTopCheckJournal::AddInputObject(const QORGeometry_var& object, int) {
  if (!object) RaiseInput("No object that went into the operation");
  inputs.insert(object->GetImpl());
}

void QORTopCheckJournal::Tell(const char* fault, const QORGeometry_var& object) {
  ++count;
  found += std::to_string(object->tag()) + fault + "\n";
}

int QORTopCheckJournal::Check() {
  auto& body = OperandOf(result);
  if (!journal) RaiseInput("No journal to check");
  count = 0;
  found.clear();

  std::unordered_set<const QORBaseUnknown*> reached, goingOn;
  for (auto& item : journal->items) {
    for (auto& object : item.before) goingOn.insert(object->GetImpl());
    for (auto& object : item.after) reached.insert(object->GetImpl());
  }
  for (int dimension : {2, 1, 0})
    for (auto& cell : body.Table()[dimension])
      if (BearsName(body, *cell) && !inputs.count(cell->GetImpl()) && !reached.count(cell->GetImpl()))
        Tell(" comes from nothing", HandleOf<QORGeometry>(static_cast<QORCell*>(cell)));
  for (auto& item : journal->items)
    for (auto& object : item.after)
      if (auto* cell = Behind<QORZRKCell>(object);
          cell && !body.Holds(cell) && !goingOn.count(object->GetImpl()) && !journal->isOnTheWay(object))
        Tell(" is not in the result", object);
  if (count && throws) RaiseOperator(found.c_str());
  return count;
}
