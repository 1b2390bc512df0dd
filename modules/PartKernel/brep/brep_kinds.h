#pragma once
// Kinds of features for faces, edges and vertices, as their factory makes them.
#include "PartKernel/brep/QORMfBRepFactory.h"
#include "PartKernel/brep/QORMfBRepUtils.h"

struct QORMfBRepFactory::Kind {
  const char* lateType;
  QORMfBRepType type;
  decltype(&QORMfBRepUtils::GetFunctionalSupport) findSupport;
};

// Of a new selection of several cells: like its source, still without fallbacks.
inline unsigned long KindOfSeveral(unsigned long source) {
  return MfSBWithoutSecoursInit | (source & MfSBWithMultiBody ? MfSBWithMultiBody : MfSBWithMonoBody);
}
