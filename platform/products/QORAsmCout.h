#pragma once
// Traces of the product structure: one object for each operation writes its beginning, what is streamed into it, and
// its end.
//   QORAsmCout trace("MvServices", "GetRelativePosition");
//   trace << "angle = " << angle;
#include <sstream>

#include "system/text.h"
#include "system/traces.h"

class QORMathTransformation;

class QORAsmCout {
 public:
  QORAsmCout(const char* trace, const char* operation);
  QORAsmCout(const QORAsmCout&) = delete;
  ~QORAsmCout();

  template <class T>
  QORAsmCout& operator<<(const T& value) {
    if (!trace.IsActive()) return *this;
    std::ostringstream text;
    text << value;
    trace.Put(text.str().c_str());
    return *this;
  }

  QORAsmCout& operator<<(const QORUnicodeString& text) { return *this << text.ToUtf8(); }

  QORAsmCout& operator<<(const QORMathTransformation& transformation);

 private:
  QORTrace trace;
  const char* operation;
};
