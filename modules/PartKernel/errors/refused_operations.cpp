#include "PartKernel/errors/refused_operations.h"

#include "PartKernel/errors/mf_assert.h"

int AnswerByPosition(std::string_view operations, int position, std::initializer_list<RefusedOperation> others) {
  char answer = std::size_t(position) < operations.size() ? operations[position] : '.';
  if (answer == 'x') qor::Raise(new QORMfErrImpossibleOperation);
  if (answer == 'n') qor::Raise(new QORMfErrNotYetImplemented);
  for (auto& other : others)
    if (answer == other.letter) MfRefuse(other.text);
  return 0;
}
