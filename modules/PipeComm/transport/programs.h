#pragma once
// Starts programs that connect back to this process; "PERE_PORT" and "PERE_ADR" in their environment tell them where.
// Each start answers a connection of connections.h. Those whose names end in "d" do not wait: theirs still listens,
// until gucaccd accepts the program.
#include <optional>
#include <string>
#include <vector>

namespace qor::xco {
struct Program {
  std::string path;
  std::vector<std::string> arguments;  // its name first
};

// Both start it here. -2 no listening socket, -3 no environment, -4 not found, -5 not started, -6 no call in time,
// -7 not accepted.
int gucexec(const Program&, int seconds);
int gucexed(const Program&);

// Through the start service of another host. -2, -6 and -7 as above; -3 unknown service, -4 it does not answer, -5 it
// broke off, -8 it could not start the program.
struct StartService {
  std::string host;
  const char *name, *protocol;
};

int gucrexe(const StartService&, const Program&, int seconds);
int gucrexed(const StartService&, const Program&);

// Submission to a batch system, of which there is none here.
inline int gucload(const Program&) { return 0; }

// The readable file of that name: as it stands, else in a folder of "PATH", also with ".exe".
std::optional<std::string> gucpath(const std::string& name);

// Sets a variable for the programs started while it lives. The empty text stands for no variable.
class VariableForChild {
 public:
  VariableForChild(const std::string& name, const std::string& value, const char* afterwardsIfUnset = "");
  ~VariableForChild();
  VariableForChild(const VariableForChild&) = delete;

  bool IsSet() const { return set; }

 private:
  std::string restoration;
  bool set;
};
}  // namespace qor::xco
