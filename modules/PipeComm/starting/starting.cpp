#include "PipeComm/starting/starting.h"

#include "PipeComm/directory/calling.h"
#include "PipeComm/registry/library.h"
#include "PipeComm/registry/peers.h"
#include "PipeComm/transport/connections.h"

namespace qor::xco {
enum { NotAttached = -8, NameInUse = -15 };

// Reads no further than the blank that ends it, since no NUL need follow.
static std::string UpToBlank(const char* text, std::size_t from, std::size_t most) {
  std::size_t end = from;
  while (end < most && text[end] && text[end] != ' ') ++end;
  return {text, end};
}

Program ProgramOf(const char* text, const void* arguments, int count) {
  constexpr int FieldSize = 80;
  Program program{count == -1 ? text : UpToBlank(text, 0, 1024), {}};
  if (count == -1)
    for (auto* next = static_cast<const char* const*>(arguments); next && *next; ++next)
      program.arguments.push_back(*next);
  for (int i = 0; i < count; ++i)
    program.arguments.emplace_back(TextIn(static_cast<const char*>(arguments) + i * FieldSize, FieldSize));
  if (count == 0) program.arguments.push_back(program.path);
  return program;
}

std::string NodeOf(const char* node) {
  constexpr std::size_t Most = XcoNodeSize - 1;
  std::size_t blanks = 0;
  while (blanks < Most && node[blanks] == ' ') ++blanks;
  return UpToBlank(node, blanks, Most);
}

static int StartHere(const Program& program, int mode) {
  VariableForChild withheld("PANELV2ODOTOP", "");
  return mode == XcoDontWait ? gucexed(program) : gucexec(program, mode);
}

static int StartOn(const std::string& node, const Program& program, int mode) {
  constexpr int NoService = -3;
  StartService service{node, "qorcom", "tcp"};
  int handle = node == "$LOAD_LEVELER" ? gucload(program)
               : mode == XcoDontWait   ? gucrexed(service, program)
                                       : gucrexe(service, program, mode);
  if (handle == 0) handle = NoService;  // nothing will ever call back
  return handle < -1 ? handle - 7 : handle;
}

// The program gets the name; a blank one is replaced, as soon as the program has called, by one that is generated.
static int Start(const std::string& node, const Program& program, int mode, Name& name, const Handler& handler) {
  Initialise();
  int handle = node.starts_with(LocalHost) ? StartHere(program, mode) : StartOn(node, program, mode);
  if (handle < 0) return handle;
  if (mode == XcoDontWait) {
    xco_ajoute_srv({.handle = handle, .name = name, .handler = handler});
    return 0;
  }
  Link child =
      xco_ajoute_dest({.handle = handle, .kind = Interlocutor::Accepted, .role = ParentName, .handler = handler});
  if (!child) return NotAttached;
  if (name.IsBlank()) name = child->peer;
  return child->peer == name || xco_alias(child, name) == 0 ? 0 : NameInUse;
}

int zcofrk(const Program& program, int mode, Name& generated, XcoCallback callback) {
  return Start(LocalHost, program, mode, generated = {}, {{}, callback});
}

int zcoexe(const std::string& node, const Program& program, int mode, Name& name, const Name& operation) {
  return Start(node, program, mode, name, HandlerOf(operation));
}

int zcorfrk(const std::string& node, const Program& program, int mode, Name& generated, const Name& operation) {
  return zcoexe(node, program, mode, generated = {}, operation);
}

int zcorun(Name& application, int scope, const std::string& node, const Program& program, int mode,
           const Name& operation) {
  int where = 0;
  if (!application.IsBlank() && zcocall(application, scope, where) == 0) return 1;
  return zcoexe(node, program, mode, application, operation);
}
}  // namespace qor::xco
