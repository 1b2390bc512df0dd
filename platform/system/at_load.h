#pragma once

// Work that a library does as soon as it is loaded, to enter what it offers where others look for it:
//
//   QOR_AT_LOAD { qor::EnterLocalAxisSystem(TellCurrentEditor); };
namespace qor {
struct AtLoad {
  template <class Work>
  AtLoad(Work work) {
    work();
  }
};
}  // namespace qor

#define QOR_AT_LOAD_NAME(NUMBER) atLoad##NUMBER
#define QOR_AT_LOAD_NUMBERED(NUMBER) [[maybe_unused]] static const qor::AtLoad QOR_AT_LOAD_NAME(NUMBER) = []
#define QOR_AT_LOAD QOR_AT_LOAD_NUMBERED(__COUNTER__)
