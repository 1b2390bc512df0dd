#pragma once
// The frame in which the user's editor shows coordinates. Models tell it when it changes; the library of editors enters
// how the active one learns that. Programs without editors have nobody to tell.
class QORMathAxis;

namespace qor {
void SetLocalAxisSystem(const QORMathAxis&);
void EnterLocalAxisSystem(void (*tell)(const QORMathAxis&));
}  // namespace qor
