// Answers for all objects of "TestType", and of "TestShared" as the tests do themselves.
#include "system/tests/plugins/interfaces.h"

class TestGeneral : public qor::Answers<qor::Object, QORITestName, QORITestSize> {
  QOR_CLASS(TestGeneral, QORBaseUnknown)

  const char* Name() override { return "general"; }

  int Size() override { return 1; }
};
QOR_REGISTER(TestGeneral, DataExtension, "SystemTests", "TestType", "TestShared")
QOR_ANSWERS(TestGeneral, QORITestName)
QOR_ANSWERS(TestGeneral, QORITestSize)
