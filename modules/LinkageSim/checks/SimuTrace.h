#pragma once

// Traces of the joint commands: one object for each operation writes its beginning and its end.
//   SimuTrace trace("QORSiKinFilter", "GetStatus");

class SimuTrace {
 public:
  SimuTrace(const char* type, const char* operation);
  SimuTrace(const SimuTrace&) = delete;
  ~SimuTrace();
};
