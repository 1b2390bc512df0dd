#pragma once
// Whether the kernel made a solid that can exist. It answers wrong ones without a word: faces that cross, borders that
// run out of their face, solids turned inside out. Only what an operation made is looked at, since the rest was sound
// before.
#include <initializer_list>

#include "geometry/kernel/bodies.h"

class BRepAlgoAPI_BooleanOperation;

namespace qor::kernel {
enum class Outcome { Done, Doubtful, Failed };

// How well the kernel combined solids, by what it warned of.
Outcome OutcomeOf(BRepAlgoAPI_BooleanOperation&);

// False when a face that none of the operands has is faulty.
bool IsSound(const TopoDS_Shape& result, std::initializer_list<const QORZRKBody*> operands);
void RequireSound(const TopoDS_Shape& result,
                  std::initializer_list<const QORZRKBody*> operands);  // or QOROperatorError

// The same when some of these faces cut through others.
void RequireRoom(const TopoDS_Shape& result, const std::vector<TopoDS_Shape>& made);

// How much larger the second shape is. Faces that both have cost nothing. Without a precision round faces are summed up
// quickly: where they meet each other, that is off by some millionths.
double Growth(const TopoDS_Shape& from, const TopoDS_Shape& to, double precision = 0);
}  // namespace qor::kernel
