#include "ProjectOps/cylinder/QORMapOperCyl.h"

QORMapOperCyl::~QORMapOperCyl() = default;

void Remove(QORMapOperCyl*& mapping) {
  delete mapping;
  mapping = nullptr;
}
