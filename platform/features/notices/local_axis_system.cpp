#include "features/notices/local_axis_system.h"

static void (*tellEditor)(const QORMathAxis&) = nullptr;

void qor::EnterLocalAxisSystem(void (*tell)(const QORMathAxis&)) { tellEditor = tell; }

void qor::SetLocalAxisSystem(const QORMathAxis& axis) {
  if (tellEditor) tellEditor(axis);
}
