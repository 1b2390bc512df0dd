#pragma once
// Calls or starts an application on several nodes, which functions of the program, its exits, choose and prepare.
#include <string>
#include <vector>

#include "PipeComm/Name.h"
#include "PipeComm/xco.h"

namespace qor::xco {
struct NodeExit {
  XcoExit function = nullptr;
  Name name1{}, name2{};  // of an exit that a host would run
};

void xco_declare_nodex(const Name& application, int kind, const NodeExit&);
const NodeExit* xco_trouve_nodex(const Name& application, int kind);
void ActivateDefaultExit();

struct Submission {
  Name application;
  void *userOfSelection, *userOfEach;
  const char* program;
  void* arguments;  // with their count, the exit of each node may change them
  int& count;
  int mode;
  Name operation;
};

struct SubmittedNodes {
  std::string nodes, applications;  // fields of XcoNodeSize and Name::Size bytes
  std::vector<int> statuses;        // 1 it answered, else as of a start
};

int zcosub(const Submission&, SubmittedNodes&);  // -2 no nodes could be selected
}  // namespace qor::xco
