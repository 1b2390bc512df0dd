#pragma once
// Numbers one after the other, in few bytes: for what undo keeps and hardly ever asks for.
#include <concepts>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace qor {
// Small integers take one byte, and a measure is kept once, however often it returns. Nothing is rounded.
class PackedNumbers {
 public:
  template <std::integral Integer>
  void Put(Integer number) {
    PutInteger(std::int64_t(number));
  }

  void Put(double measure);
  void Close();                                       // nothing more will come
  void TurnAround(std::vector<std::size_t>&& parts);  // which begin there: the last one comes first

  std::size_t Size() const { return bytes.size(); }

  class Reader {
   public:
    explicit Reader(const PackedNumbers& numbers) : numbers(numbers) {}

    std::int64_t GetInteger();

    double GetMeasure() { return numbers.measures[std::size_t(GetInteger())]; }

   private:
    const PackedNumbers& numbers;
    std::size_t at = 0;
  };

 private:
  void PutInteger(std::int64_t);
  std::string bytes;
  std::vector<double> measures;
  std::unordered_map<std::uint64_t, std::size_t> places;  // of measures, while numbers come
};
}  // namespace qor
