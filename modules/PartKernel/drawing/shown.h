#pragma once
// What drawings leave out: everything hidden, itself or by one of its fathers.

#include "PartKernel/traces/TraceLines.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"

inline constexpr char MfUnfolded[] = "Unfolded";              // the mode in which sheet metal is drawn flat
inline constexpr char MaResultOUTFlat[] = "ResultOUT_FplFP";  // what holds the flat result of a body

inline bool IsHidden(QORISpecObject_var feature) {
  for (; feature; feature = feature->GetFather()) {
    QORIGraphicProperties_var properties = feature;
    if (properties && !properties->GetShowAttribut()) return true;
  }
  return false;
}

// Takes out, from the end, what the question answers true for.
template <class List, class Question>
void RemoveWhere(List& objects, Question&& question) {
  for (int i = objects.Size(); i >= 1; --i)
    if (question(objects[i])) objects.RemovePosition(i);
}

// The bodies in which a result consists.
inline QORListValQORBody_var BodiesOf(const QORBaseUnknown_var& result) {
  QORListValQORBody_var bodies;
  for (auto& value : qor::ResultsOf(result, QORBody::ClassName())) bodies.Append(value);
  return bodies;
}
