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

 private:
  // Constraints that people should know of.
  struct Troubled {
    QORListValQORBaseUnknown_var constraints;
    bool areNews = false;  // some of them

    void Note(const QORBaseUnknown_var& constraint, bool isOne);
    void KeepThoseIn(const QORListValQORBaseUnknown_var& assemblies);
    void Tell(const char* catalog, const char* key);
  };

  void Look();
  void LookAtConstraints();
  void TellStrangers();
  void TellWayBack();

  QORBaseUnknown* const product;
  Troubled waiting, broken;
  std::uint64_t seen = 0;                   // the last change of constraints that is known
  const QORBaseUnknown* entered = nullptr;  // in which people work: they know the way back
  std::size_t documents = 0;                // open by then
  std::vector<std::string> astray, unfit;   // files and components that people have heard of
  qor::IdleQuestion question{[this] { Look(); }};
};
