#pragma once
// What was made for something that is not finished. Unless it is kept, all of it goes again, the last one first.
#include <functional>
#include <vector>

#include "features/LifeCycleObject.h"
#include "system/errors.h"

class Unfinished {
 public:
  Unfinished() = default;
  Unfinished(const Unfinished&) = delete;

  ~Unfinished() {
    for (; !steps.empty(); steps.pop_back()) Flush(qor::Guard(steps.back()));
  }

  void Add(std::function<void()> takeBack) { steps.push_back(std::move(takeBack)); }

  // Answers the feature, which may also be empty.
  template <class I>
  const qor::Var<I>& Add(const qor::Var<I>& feature) {
    Add([feature] {
      if (LifeCycleObject_var made = feature) made->remove(0);
    });
    return feature;
  }

  void Keep() { steps.clear(); }

 private:
  std::vector<std::function<void()>> steps;
};
