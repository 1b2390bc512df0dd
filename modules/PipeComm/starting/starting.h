#pragma once
// Starts programs that then are interlocutors. The mode is XcoDontWait or seconds; results are told in xco.h.
#include "PipeComm/registry/operations.h"
#include "PipeComm/transport/programs.h"

namespace qor::xco {
// From the forms in which callers pass them.
Program ProgramOf(const char* program, const void* arguments, int count);
std::string NodeOf(const char* node);

int zcofrk(const Program&, int mode, Name& generated, XcoCallback);
int zcoexe(const std::string& node, const Program&, int mode, Name& name, const Name& operation);
int zcorfrk(const std::string& node, const Program&, int mode, Name& generated, const Name& operation);
int zcorun(Name& application, int scope, const std::string& node, const Program&, int mode, const Name& operation);
}  // namespace qor::xco
