#pragma once
// Asks something when no input waits, once after each change of any document, whenever the user works in something
// else, and when he has settled what he could take back. So headers also notice what comes from other windows.
#include <cstdint>
#include <functional>
#include <memory>

class QORBaseUnknown;
class QORCommand;

namespace qor {
class IdleQuestion {
 public:
  explicit IdleQuestion(std::function<void()> ask);
  ~IdleQuestion();
  IdleQuestion(const IdleQuestion&) = delete;

 private:
  void AskIfNew();

  std::function<void()> ask;
  std::unique_ptr<QORCommand> key;  // what the application knows it by; none without an application
  std::uint64_t changes = 0;
  const QORBaseUnknown* active = nullptr;
  bool isSettled = true;
};
}  // namespace qor
