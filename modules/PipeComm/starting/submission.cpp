#include "PipeComm/starting/submission.h"

#include <map>

#include "PipeComm/starting/starting.h"
#include "PipeComm/traces.h"
#include "PipeComm/transport/connections.h"

namespace qor::xco {
static bool defaultExit = false;

static auto& Exits() {
  static auto* exits = new std::map<std::pair<Name, int>, NodeExit>;
  return *exits;
}

void xco_declare_nodex(const Name& application, int kind, const NodeExit& exit) { Exits()[{application, kind}] = exit; }

const NodeExit* xco_trouve_nodex(const Name& application, int kind) {
  auto found = Exits().find({application, kind});
  if (found == Exits().end()) return nullptr;
  const NodeExit& exit = found->second;
  return exit.function || (!exit.name1.IsBlank() && !exit.name2.IsBlank()) ? &exit : nullptr;
}

void ActivateDefaultExit() { defaultExit = true; }

static void AddNode(SubmittedNodes& list, std::string node, const Name& application) {
  node.resize(XcoNodeSize);
  list.nodes += node;
  list.applications += application.Bytes();
  list.statuses.push_back(0);
}

static bool SelectNodes(const Submission& submission, SubmittedNodes& list, int& scope) {
  const NodeExit* exit = xco_trouve_nodex(submission.application, XcoSelectNodes);
  if (!exit && !defaultExit) AddNode(list, LocalHost, submission.application);
  if (!exit) return true;
  if (!exit->function) return false;
  int count = 0, ier = 0;
  const char *nodes = nullptr, *applications = nullptr;
  reinterpret_cast<XcoSelectNodesExit>(exit->function)(submission.application.Text(), submission.userOfSelection,
                                                       &count, &nodes, &applications, &scope, &ier);
  for (int i = 0; ier == 0 && i < count; ++i)
    AddNode(list, std::string(TextIn(nodes + i * XcoNodeSize, XcoNodeSize - 1)), applications + i * Name::Size);
  return ier == 0;
}

static int SubmitOn(const Submission& submission, int index, char* node, char* application, int scope) {
  if (const NodeExit* exit = xco_trouve_nodex(submission.application, XcoEachNode); exit && exit->function) {
    int ier = 0;
    reinterpret_cast<XcoEachNodeExit>(exit->function)(submission.application.Text(), submission.userOfEach, index, node,
                                                      application, submission.arguments, &submission.count, &ier);
  }
  Name name = application;
  Program program = ProgramOf(submission.program, submission.arguments, submission.count);
  bool startsOnly = scope < 0;
  int status = startsOnly ? zcoexe(NodeOf(node), program, submission.mode, name, submission.operation)
                          : zcorun(name, scope, NodeOf(node), program, submission.mode, submission.operation);
  name.CopyTo(application);
  return status;
}

static void TraceTable(const SubmittedNodes& list) {
  Trace("[%5d]TABLE OF SUBMITTED NODES\n", ProcessNumber());
  for (int i = 0; int status : list.statuses) {
    Trace("[%5d] %3d %-32s %.8s %4d %s\n", ProcessNumber(), i + 1, NodeOf(&list.nodes[i * XcoNodeSize]).c_str(),
          &list.applications[i * Name::Size], status,
          status > 0    ? "CAL"
          : status == 0 ? "OK"
                        : "KO");
    ++i;
  }
}

int zcosub(const Submission& submission, SubmittedNodes& list) {
  list = {};
  int scope = XcoGlobal;
  if (!SelectNodes(submission, list, scope)) return -2;
  for (int i = 0; i < int(list.statuses.size()); ++i)
    list.statuses[i] =
        SubmitOn(submission, i + 1, &list.nodes[i * XcoNodeSize], &list.applications[i * Name::Size], scope);
  TraceTable(list);
  return 0;
}
}  // namespace qor::xco
