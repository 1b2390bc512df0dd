#pragma once

// What the solver asks and tells. Each setter takes a function or null; Release of a session brings back the functions
// that were set when it was reserved. Keys are those of the sets, leaves and constraints.

enum QOR_ALIGNED : int { QOR_ALIGNED_UNSPECIFIED = 0, QOR_ALIGNED_SAME = 1, QOR_ALIGNED_OPPOSITE = 2 };

enum QOR_orientation_cst : int { QOR_ORIENTATION_OPPOSITE = -1, QOR_ORIENTATION_SAME = 1 };

enum QOR_HALF_SPACE : int { QOR_HALF_SPACE_NEGATIVE = -1, QOR_HALF_SPACE_UNSPECIFIED = 0, QOR_HALF_SPACE_POSITIVE = 1 };

enum QOR_dim_status : int { QOR_DIM_IMPOSSIBLE = 0, QOR_DIM_CONTRADICTS = 1, QOR_DIM_INVOLVED = 2 };

enum QOR_CONTINUE_SOLVE : int { QOR_CONTINUE = 0 };

// Names for traces: at most 63 characters and a zero.
void SetQORSolverName(void (*)(void* key, char* buffer));

// A set moves: three rows of four numbers, a rotation and a translation.
void SetQORSolverTransform(void (*)(const double (*motion)[4], void* key));

// What a constraint leaves open.
void SetQORSolverConstraintAlignment(QOR_ALIGNED (*)(void* constraint));
void SetQORSolverConstraintOrientation(QOR_orientation_cst (*)(void* constraint));
void SetQORSolverTangencyLevel(int (*)(void* constraint));
void SetQORSolverHalfSpace(QOR_HALF_SPACE (*)(void* constraint, void* element));

// Constraints that cannot hold, told before anything moves, and those that the solver cannot treat. The arrays come
// from new[]; the function deletes them and sets them to null.
void SetQORSolverConstraintStatus(QOR_CONTINUE_SOLVE (*)(void* node, int& count, void**& constraints,
                                                         QOR_dim_status*& statuses));
void SetQORSolverIgnoredDim(QOR_CONTINUE_SOLVE (*)(void* node, int& count, void**& constraints));

// Keys come into use and get free: constraints both ways, sets and leaves only the latter.
void SetQORSolverReserveConstraint(void (*)(void* constraint));
void SetQORSolverFreeConstraint(void (*)(void* constraint));
void SetQORSolverFreeNode(void (*)(void* set));
void SetQORSolverFreeLeaf(void (*)(void* leaf));

// Nothing else solves or places: only null is ever given to these.
void SetQORSolverExternalSolver(void*);
void SetQORSolverReadLocation(void*);
