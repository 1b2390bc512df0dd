#pragma once
// Traces of the joint commands: one object for each operation writes its beginning and its end.
//   SimuTrace trace("QORSiKinFilter::GetStatus");
#include <string>

class SimuTrace {
 public:
  explicit SimuTrace(const std::string& operation);
  SimuTrace(const SimuTrace&) = delete;
  ~SimuTrace();
};
