#include "features/clipboard/QORFormat.h"

#include <memory>
#include <vector>

// Never destroyed: formats are pointed to until the process ends.
static std::vector<std::unique_ptr<QORFormat>>& Formats() {
  static auto* formats = new std::vector<std::unique_ptr<QORFormat>>;
  return *formats;
}

int QORFormat::OpenSession() { return 1; }

QORFormat* QORFormat::GetRegisteredFormat(const char* name) {
  for (auto& format : Formats())
    if (format->IsNamed(name)) return format.get();
  return nullptr;
}

QORFormat* SpecBindNativeFormat(const char* name, const char* userName) {
  if (auto* known = QORFormat::GetRegisteredFormat(name)) {
    if (known->userName.IsEmpty()) known->userName = userName;  // a container may have needed the format before
    return known;
  }
  return Formats().emplace_back(new QORFormat(name, userName)).get();
}

QORFormat* ZALVOBindNativeFormat(const char* name) { return SpecBindNativeFormat(name, nullptr); }
