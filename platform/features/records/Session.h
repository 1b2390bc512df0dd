#pragma once
// What all documents share.
#include <cstdint>
#include <vector>

namespace features {
class Document;
class Feature;

struct Session {
  static Session& Get();

  std::vector<Document*> documents;  // open ones
  std::uint64_t linkSerial = 0;      // of the newest link; loading raises it above all serials read
  int stamp = 0;                     // of the newest build; loading raises it above all stamps read
  std::uint64_t changes = 0;         // how many there were; the newest one bears this number
  std::uint64_t versions = 0;        // of values, that were given so far

  // Copies of a file that are changed in different sessions must not get the same stamps: what follows one of them
  // would look up to date with the other. So the first stamp after loading is some way ahead, how far is left to
  // chance.
  int NextStamp();
  void HasLoaded(int stampRead);

  // Changes made while one lives are not recorded, send no events and make nothing stale: for loading and closing.
  class Quiet {
   public:
    Quiet() { ++Get().quiet; }

    ~Quiet() { --Get().quiet; }

    Quiet(const Quiet&) = delete;
  };

  int quiet = 0;

 private:
  bool mustLeap = false;
};
}  // namespace features
