#pragma once
// Which bloc stands for what, in all parts that are split for solving. The owner is the bloc that was split.
#include "PartKernel/interfaces/QORIBloc.h"

// What one of these blocs was made for. Nothing is found for others.
struct PartitionedBloc {
  QORIBloc_var owner;
  QORBaseUnknown_var element;
  bool followsSibling = false;  // the bloc recorded before it has the same owner
};

void QORMfPartitionAddBlocPair(const QORIBloc_var& owner, const QORIBloc_var& bloc);
void QORMfPartitionAddBloc(const QORBaseUnknown_var& element, const QORIBloc_var& owner, const QORIBloc_var& bloc);
PartitionedBloc QORMfPartitionFindBloc(const QORIBloc_var& bloc);
void QORMfPartitionRemove(const QORIBloc_var& owner);  // empty: everything

// The bloc whose ancestry is being asked for.
void QORMfPartitionSetCurrentBloc(const QORIBloc_var& bloc);
QORIBloc_var QORMfPartitionGetCurrentBloc();
