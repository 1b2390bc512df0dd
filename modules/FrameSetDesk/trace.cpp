#include "FrameSetDesk/trace.h"

QORTrace& frames::UITrace() {
  static QORTrace trace("AxisSystemUI", "Axis System UI", 0, "STDERR", 1024);
  return trace;
}

// Without the type of its result and its arguments.
void frames::TracedOperation::Write(const char* direction) const {
  if (!UITrace().IsActive()) return;
  std::string name = where.function_name();
  name.erase(name.find('('));
  UITrace().Put((direction + name.substr(name.rfind(' ') + 1) + "\n").c_str());
}

void frames::Trace(const QORUnicodeString& text) {
  if (UITrace().IsActive()) UITrace().Put((text.ToUtf8() + "\n").c_str());
}

// Developers can switch the channel on as soon as the library is loaded.
static const QORTrace& declared = frames::UITrace();
