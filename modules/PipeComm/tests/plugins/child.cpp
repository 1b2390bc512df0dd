// A program that the tests start. It serves its starter until that closes or asks it to end.
#include <cstdlib>
#include <string>

#include "PipeComm/xco.h"

static std::string description;

static std::string Read() {
  char data[XcoSearchSize];
  int size = sizeof data, length = 0, ier = 0;
  xcorea(&size, data, &length, &ier);
  return std::string(data, length);
}

static void Answer(const std::string& data) {
  int length = int(data.size()), last = 0, ier = 0;
  xcowri(data.data(), &length, &last, &ier);
}

static void Describe(int*, const char*, const char*, std::intptr_t) { Answer(description); }

static void End(int*, const char*, const char*, std::intptr_t) { std::exit(std::stoi(Read())); }

static void Search(int*, const char*, const char*, std::intptr_t) {
  std::string found(XcoFoundSize, 0);
  zcoFindAppl(Read().data(), found.data());
  Answer(found);
}

int main(int count, char** arguments) {
  for (int i = 0; i < count; ++i) {
    std::string argument = arguments[i];
    description += "[" + argument + "]";
    if (argument.starts_with("ENV=")) setenv("zalvo_xc0_appli", argument.c_str() + 4, 1);  // as if on another host
  }
  if (std::getenv("PANELV2ODOTOP")) description += " with PANELV2ODOTOP";
  int ier = 0, forever = -1, treated = 0;
  xcoini(nullptr, &ier);
  if (ier != 1) return 1;
  xcoopr("DESCRIBE", Describe, &ier);
  xcoopr("END     ", End, &ier);
  xcoopr("XCOFCOLI", Search, &ier);
  xcoloop(&forever, &forever, &treated);
}
