#pragma once
// Kinds of selected elements, naming nodes, connexity and sharpness.

// 0 face, 1 edge, 2 vertex, 3 border edge, 4 border vertex, 5 wire edge, 6 wire vertex, 7 axis, 8 extremity,
// 9 planar sub-element, 10 none
using QORMfBRepAccessElementType = int;
using QORMfNodeReportType = int;  // 0 modification, 1 generation, 2 covering, 3 any other node
using QORMfConnexityType = int;   // 0 and 1 as the selector answers, 2 anything else or no scope
using QORMfSharpnessType = int;   // 0 smooth, 1 sharp, 2 mixed or undetermined
