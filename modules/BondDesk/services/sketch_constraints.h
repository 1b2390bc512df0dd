#pragma once
// The types of constraints in a sketch as people see them, and what such a constraint takes as its elements.
#include "PartKernel/interfaces/QORICst.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/sketch_codes.h"
#include "system/lists.h"
#include "system/text.h"

QORUnicodeString Str2DCstType(int type);  // "ERROR" for an unknown one

// The kinds stand in the order of the panel. Dimensional ones have a value.
enum QOR2DCstKind { QOR2DCstKind_All = 0, QOR2DCstKind_Dimensional = 1, QOR2DCstKind_Geometric = 2 };

QORRawCollint List2DCstTypes(int kind);

// 1 when nothing between these elements can be held, only measured. Elements may be empty from the end.
extern "C" int CstUI_ComputeReferenceMode(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                                          const QORI2DWFGeometry_var& element3);

// Of full circles people tell the diameter.
void ShowDiameterOfCircle(const QORICst_var& constraint, int type, const QORBaseUnknown_var& element);

// Geometry that only stands for an element in space gives that element.
QORBaseUnknown_var GiveConstraintElement(QORI2DWFGeometry_var geometry);
