#include "products/QORAsmCout.h"

#include "NumKit/QORMathTransformation.h"

QORAsmCout::QORAsmCout(const char* trace, const char* operation) : trace(trace), operation(operation) {
  *this << "-> " << operation << "\n";
}

QORAsmCout::~QORAsmCout() { *this << "<- " << operation << "\n"; }

QORAsmCout& QORAsmCout::operator<<(const QORMathTransformation& transformation) {
  std::ostringstream text;
  if (trace.IsActive()) transformation.Dump(&text);
  return *this << text.str();
}
