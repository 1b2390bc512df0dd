#pragma once
// A word of bits that switches developers' code on: read from a variable of the environment, until the program sets it.
#include <optional>
#include <string>
#include <vector>

class DebugSwitch {
 public:
  static constexpr unsigned long Forced = 1;  // the program set the word: the variable no longer counts

  struct Choice {  // what a value of the variable switches on
    const char* value;
    unsigned long bits;
    bool group = true;  // only these stay when the word is asked for
  };

  DebugSwitch(const char* variable, unsigned long counted, std::vector<Choice> choices, unsigned long everything,
              std::vector<unsigned long> settable);

  int Test(unsigned long mask);
  unsigned long Get();  // from here on the word counts when the variable chose a group

  void Clear() { word = Forced; }

  void Set(unsigned long mask, bool on);  // the first settable bit of the mask
  int CountOf(unsigned long bits) const;  // how many of them are set

 private:
  const std::optional<std::string>& Variable();

  const char* variable;
  unsigned long counted;  // the bits that a forced word switches
  std::vector<Choice> choices;
  unsigned long everything;  // the word of the value "5", which switches on whatever is asked
  std::vector<unsigned long> settable;
  unsigned long word = 0;
  std::optional<std::optional<std::string>> found;  // looked up once
};
