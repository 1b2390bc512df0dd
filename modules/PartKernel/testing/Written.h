#pragma once
// What goes into the developers' trace while it lives.
#include <regex>
#include <string>

#include "PartKernel/traces/QORMfTrace.h"

struct Written : QORMfTrace {
  Written() { s_tee = this; }

  ~Written() override { s_tee = nullptr; }

  void Output(const char* piece) override { text += piece; }

  // And starts anew. Numbers of objects and addresses are left out, and the sign of nothing.
  std::string Take() {
    static const std::pair<std::regex, const char*> rules[] = {
        {std::regex("((0x|[#*]|tag|> :|:\\[) ?)[0-9a-f]+"), "$1"},
        {std::regex("((electingCell( :)?|[bB]ody|QORGeometry|faces|edges) [ :[]*)[0-9]+"), "$1"},
        {std::regex("-0\\.000"), " 0.000"}};
    std::string taken = std::exchange(text, "");
    for (auto& [pattern, replacement] : rules) taken = std::regex_replace(taken, pattern, replacement);
    return taken;
  }

  std::string text;
};
