// Answers for "TestSubType", brings a type that only another class can make, a command and an error.
#include "system/QORICreateInstance.h"
#include "system/errors.h"
#include "system/tests/plugins/interfaces.h"

class TestSpecial : public qor::Answers<qor::Object, QORITestName, QORITestExactSize> {
  QOR_CLASS(TestSpecial, QORBaseUnknown)

  const char* Name() override { return "special"; }

  int Size() override { return 2; }

  double ExactSize() override { return 2.5; }
};
QOR_REGISTER(TestSpecial, DataExtension, "SystemTests", "TestSubType")
QOR_ANSWERS(TestSpecial, QORITestName)
QOR_ANSWERS(TestSpecial, QORITestExactSize)

class TestMade : public qor::Object {
  QOR_CLASS(TestMade, QORBaseUnknown)
  static constexpr bool CreatedByName = false;
};
QOR_REGISTER(TestMade, Implementation, "SystemTests")

class TestMadeCreate : public qor::Answers<qor::Object, QORICreateInstance> {
  QOR_CLASS(TestMadeCreate, QORBaseUnknown)

  HRESULT CreateInstance(void** object) override {
    *object = new TestMade;
    return S_OK;
  }
};
QOR_REGISTER(TestMadeCreate, CodeExtension, "SystemTests", "TestMade")
QOR_ANSWERS(TestMadeCreate, QORICreateInstance)

extern "C" QORCommand* fctCreateTestCommand(void* argument) { return static_cast<QORCommand*>(argument); }

static const QORFillDictionary command("TestCommand", fctCreateTestCommand);

class TestError : public QORInternalError {
  QOR_ERROR(TestError, QORInternalError)
  using QORInternalError::QORInternalError;
};
QOR_ERROR_TABLE(TestError, "SystemTests", QOR_ERROR_TEXT(0x20001, "Key", "Title", "Feature {s1} failed"))

extern "C" void RaiseTestError() { (new TestError(0x20001, "Key", "NoSuchCatalog"))->Throw("first.cpp", 7, 0); }
