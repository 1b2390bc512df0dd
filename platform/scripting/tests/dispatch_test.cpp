// Calls by name on a small scripting object.
#include "scripting/dispatch.h"

#include <gtest/gtest.h>

#include <cmath>

#include "scripting/ZALVOBase.h"
#include "scripting/ZALVOCollection.h"
#include "system/errors.h"
#include "system/events.h"

namespace {
enum Colour : int { Red = 0, Blue = 3 };
}

// One operation for each kind of parameter.
class ZALVOProbe : public virtual QORBaseDispatch {
  QOR_INTERFACE(ZALVOProbe, QORBaseDispatch, "6f0e2a54-7a52-4b0e-9d8d-3a1d0c2f7b01", "Test")
  static constexpr const char* Alias = "Probe";
  virtual HRESULT Numbers(long whole, double real, unsigned char flag, Colour colour, double& sum) = 0;
  virtual HRESULT get_Name(BSTR& name) = 0;
  virtual HRESULT put_Name(BSTR name) = 0;
  virtual HRESULT Reverse(const SAFEARRAY& values, SAFEARRAY& reversed) = 0;
  virtual HRESULT KindOf(const VARIANT& index, long& kind) = 0;
  virtual HRESULT Same(ZALVOProbe* other, unsigned char& same, ZALVOProbe*& self) = 0;
  virtual HRESULT Fail(long how) = 0;
};
QOR_HANDLE(ZALVOProbe)
QOR_OPERATIONS(ZALVOProbe, &I::Numbers, &I::get_Name, &I::put_Name, &I::Reverse, &I::KindOf, &I::Same, &I::Fail)

// Another extension of the same object with an operation of the same name.
class ZALVOOther : public virtual QORBaseDispatch {
  QOR_INTERFACE(ZALVOOther, QORBaseDispatch, "6f0e2a54-7a52-4b0e-9d8d-3a1d0c2f7b02", "Test")
  virtual HRESULT get_Name(BSTR& name) = 0;
};
QOR_HANDLE(ZALVOOther)
QOR_OPERATIONS(ZALVOOther, &I::get_Name)

class ProbeHost : public qor::Object {
  QOR_CLASS(ProbeHost, QORBaseUnknown)
};
QOR_REGISTER(ProbeHost, Implementation, "Test")

class Probe : public qor::Answers<qor::Object, ZALVOProbe> {
  QOR_CLASS(Probe, QORBaseUnknown)

  HRESULT Numbers(long whole, double real, unsigned char flag, Colour colour, double& sum) override {
    sum = double(whole) + real + flag * 100 + colour * 1000;
    return S_OK;
  }

  HRESULT get_Name(BSTR& name) override {
    name = AllocText(text);
    return S_OK;
  }

  HRESULT put_Name(BSTR name) override {
    text = TextOf(name);
    return S_OK;
  }

  HRESULT Reverse(const SAFEARRAY& values, SAFEARRAY& reversed) override {
    std::vector<qor::Variant> items(std::reverse_iterator(values.values + values.count),
                                    std::reverse_iterator(values.values));
    return BuildFromVariantArray(qor::VariantArray(items).values, int(values.count), reversed);
  }

  HRESULT KindOf(const VARIANT& index, long& kind) override {
    kind = index.kind;
    return S_OK;
  }

  HRESULT Same(ZALVOProbe* other, unsigned char& same, ZALVOProbe*& self) override {
    same = other == static_cast<ZALVOProbe*>(this);
    self = this;
    self->AddRef();
    return S_OK;
  }

  HRESULT Fail(long how) override {
    if (how == 0) return E_NOTIMPL;
    qor::Raise(new QORInternalError(1));
  }

  QORUnicodeString text = "probe";
};
QOR_REGISTER(Probe, DataExtension, "Test", "ProbeHost")
QOR_ANSWERS(Probe, ZALVOProbe)

class Other : public qor::Answers<qor::Object, ZALVOOther> {
  QOR_CLASS(Other, QORBaseUnknown)

  HRESULT get_Name(BSTR& name) override {
    name = AllocText(u"other");
    return S_OK;
  }
};
QOR_REGISTER(Other, DataExtension, "Test", "ProbeHost")
QOR_ANSWERS(Other, ZALVOOther)

namespace {
using qor::Variant;
using qor::VariantArray;

struct Dispatch : testing::Test {
  Dispatch() { host->Release(); }

  Variant Call(const char* name, const std::vector<Variant>& inputs = {}) {
    Variant result;
    status = qor::Call(probe, name, inputs, &result);
    return result;
  }

  QORBaseUnknown_var host = new ProbeHost;
  ZALVOProbe_var probe = host;
  HRESULT status = S_OK;
};

TEST_F(Dispatch, PassesEveryKindOfArgument) {
  EXPECT_EQ(Call("Numbers", {5, 0.5, true, int(Blue)}), Variant(3105.5));
  EXPECT_EQ(Call("Numbers", {5, 2, false, 0}), Variant(7.0)) << "a real takes an integer too";
  Call("put_Name", {"Größe"});
  EXPECT_EQ(Call("get_Name"), Variant("Größe"));
  EXPECT_EQ(Call("Reverse", {VariantArray{1, "two", 3.5}}), Variant(VariantArray{3.5, "two", 1}));
  EXPECT_EQ(Call("KindOf", {1.0}), Variant(int(VARIANT::Real)));
  EXPECT_EQ(Call("KindOf", {true}), Variant(int(VARIANT::Boolean)));

  Variant self = static_cast<ZALVOProbe*>(probe);
  EXPECT_EQ(Call("Same", {self}), Variant(VariantArray{true, self})) << "two outputs come as an array";
  EXPECT_EQ(Call("Same", {static_cast<QORBaseUnknown*>(host)}), Variant(VariantArray{true, self}))
      << "another face of the object is asked for the interface";
  EXPECT_EQ(Call("Same", {static_cast<QORBaseUnknown*>(nullptr)}), Variant(VariantArray{false, self}));
}

TEST_F(Dispatch, RefusesWrongArgumentsBeforeTheCall) {
  QORBaseUnknown_var stranger = new QORNotification;
  stranger->Release();
  const std::pair<const char*, std::vector<Variant>> cases[] = {
      {"Numbers", {5, 0.5, true}},                         // one too few
      {"Numbers", {5, 0.5, true, 0, 0}},                   // one too many
      {"Numbers", {5.0, 0.5, true, 0}},                    // a real is no integer
      {"Numbers", {5, 0.5, 1, 0}},                         // nor an integer a flag
      {"Numbers", {5, 0.5, true, 1L << 40}},               // no such enumerator
      {"Numbers", {5, "0.5", true, 0}},                    //
      {"Numbers", {5, std::nan(""), true, 0}},             // 0 / 0
      {"Reverse", {VariantArray{1, std::nan("")}}},        // nor in a list
      {"put_Name", {1}},                                   //
      {"put_Name", {Variant()}},                           //
      {"Reverse", {1}},                                    //
      {"Same", {static_cast<QORBaseUnknown*>(stranger)}},  // an object without the interface
      {"Unknown", {}},                                     //
  };
  for (auto& [name, inputs] : cases) {
    EXPECT_EQ(Call(name, inputs), Variant()) << name;
    EXPECT_EQ(status, E_INVALIDARG) << name;
  }
  EXPECT_EQ(Call("get_Name"), Variant("probe"));
}

TEST_F(Dispatch, TurnsErrorsIntoAStatus) {
  Call("Fail", {0});
  EXPECT_EQ(status, E_NOTIMPL);
  long live = QORError::LiveErrors();
  Call("Fail", {1});
  EXPECT_EQ(status, E_FAIL);
  EXPECT_EQ(QORError::LiveErrors(), live) << "the error is flushed";
}

TEST_F(Dispatch, StaysWithTheExtensionThatWasGiven) {
  ZALVOOther_var other = host;
  Variant name;
  EXPECT_EQ(qor::Call(other, "get_Name", {}, &name), S_OK);
  EXPECT_EQ(name, Variant("other"));
  EXPECT_EQ(qor::Call(other, "put_Name", {"x"}, nullptr), E_INVALIDARG);
}
}  // namespace
