#pragma once
// What people hear of the assembly that they work in, once no input waits: each thing once, until it has come to an
// end.
#include <string>
#include <vector>

#include "commands/headers/IdleQuestion.h"
#include "products/QORIProduct.h"
#include "system/lists.h"

class AssemblyNews {
 public:
  explicit AssemblyNews(QORBaseUnknown* product) : product(product) {}  // which owns this

  void NoteBroken();  // whoever asks for this has told people himself

 private:
  void Look();
  void TellStrangers();

  QORBaseUnknown* const product;
  QORListValQORBaseUnknown_var waiting, broken;  // constraints that people have heard of
  std::vector<std::string> astray, unfit;        // likewise, files and components
  qor::IdleQuestion question{[this] { Look(); }};
};
