#pragma once
// Marks the products that a person moves at present: those right below the one being edited.
#include "system/component.h"

class QORIUIComponent : public QORBaseUnknown {
  QOR_INTERFACE(QORIUIComponent, QORBaseUnknown, "3a7c52f2-5892-5735-81e6-3fbb373c2120", "QORProductStructure1")
};
QOR_HANDLE(QORIUIComponent)

// Whoever knows what is being edited enters the test here, once; until then nothing is marked.
void PrdSetUIComponentTest(int (*test)(QORBaseUnknown* product));
