#pragma once
// Trace lines of one source file: composed from texts, numbers and features (by their full names) only while the
// channel is on.
#include <concepts>

#include "PartKernel/dumps/QORMfBRepDump.h"
#include "system/traces.h"

class TraceLines {
 public:
  TraceLines(const char* name, const char* description) : channel(name, description, 0, "STDERR", 1024) {}

  template <class... Piece>
  void operator()(const Piece&... pieces) {
    if (channel.IsActive()) traput(channel.GetHandle(), 2, (Compose(pieces...) + "\n").ConvertToChar());
  }

  template <class... Piece>
  static QORUnicodeString Compose(const Piece&... pieces) {
    QORUnicodeString line;
    ((line += Text(pieces)), ...);
    return line;
  }

 private:
  static QORUnicodeString Text(const char* text) { return text; }

  static QORUnicodeString Text(const QORUnicodeString& text) { return text; }

  static QORUnicodeString Text(int number) { return std::to_string(number); }

  template <std::invocable Piece>
  static QORUnicodeString Text(const Piece& piece) {  // a piece that takes some work is given as a function
    return piece();
  }

  template <class I>
  static QORUnicodeString Text(const qor::Var<I>& feature) {
    return QORMfBRepDump::GetFeatureFullName(feature);
  }

  QORTrace channel;
};
