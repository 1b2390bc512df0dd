#include "FrameSetDesk/trace.h"

QORTrace& frames::UITrace() {
  static QORTrace trace("AxisSystemUI", "Axis System UI", 0, "STDERR", 1024);
  return trace;
}

void frames::TracedOperation::Write(const char* direction) const {
  if (UITrace().IsActive()) UITrace().Put((std::string(direction) + name + "\n").c_str());
}

void frames::Trace(const QORUnicodeString& text) {
  if (UITrace().IsActive()) UITrace().Put((text.ToUtf8() + "\n").c_str());
}

// Developers can switch the channel on as soon as the library is loaded.
static const QORTrace& declared = frames::UITrace();
