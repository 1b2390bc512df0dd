#pragma once
// The table of constraint types.
#include <functional>
#include <vector>

#include "PartFacets/interfaces/constraint_script_codes.h"
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/lists.h"
#include "system/text.h"

// The kind of an element, counted from 1. It is found out when a rule asks for it.
using CstElementKind = std::function<QORFeatureType(int element)>;

struct CstTypeRules {
  const char* name;     // behind "CstType_"; the late type and the start-up are called so
  const char* builtAs;  // the type that its constraints get
  int elements;
  std::vector<std::pair<const char*, const char*>> values;  // "Length" or "Angle", and the name of the parameter
  QORListValQORUnicodeString (*attributes)(QORFeatureType kind1, QORFeatureType kind2);  // null: none

  QORCstElemValidity modes;                                   // that its constraints can have at all
  int checkedElements;                                        // how many elements are asked what they allow
  QORCstElemValidity (*inSpace)(const CstElementKind& kind);  // what their kinds allow in space; null: anything
  int solvedElements;  // how many are tried in a driving constraint; 0: none is tried

  static const CstTypeRules* Find(const char* name);
};
