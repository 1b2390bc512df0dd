#pragma once
// What the attributes of classified surfaces and of their groups hold.
#include "features/early/QOREasyEarlyData.h"

// The values are alike but for their kind. A copy starts with the storage of its source and gets its own then.
template <class Self>
class RGEValue : public QOREasyEarlyData {
 public:
  static QOREarlyData* Create() {
    auto* made = new Self;
    made->AllocateAll();
    return made;
  }

  int GetSizeInBytes() const override {
    return QOREasyEarlyData::GetSizeInBytes() + RealMemCost(sizeof(Self)) - RealMemCost(sizeof(QOREasyEarlyData));
  }

  QOREarlyData* Copy(QOREarlySpecAttr* owner, QOREarlyAttribute*, int mode) override {
    auto* copy = new Self(static_cast<const Self&>(*this));
    copy->flag = flag & 1;
    CopyLists(*copy, owner, mode);
    return copy;
  }
};

class QOREarlyDataRGESpecObject : public RGEValue<QOREarlyDataRGESpecObject> {
 public:
  const char* GetName() const override { return "RGESpecObject"; }

  int SpecObjectAsList() const override { return 1; }

  void AllocateSpecObject() override;  // one empty place
  int GetSpecObjectListRef(QORListValQORISpecObject_var*& list) const override;

  void SetSpecObjectListRef(QORListValQORISpecObject_var* list) override { objects = list; }

 private:
  friend RGEValue;
  QOREarlyDataRGESpecObject() = default;
  QOREarlyDataRGESpecObject(const QOREarlyDataRGESpecObject&) = default;

  ~QOREarlyDataRGESpecObject() override { delete objects; }

  QORListValQORISpecObject_var* objects = nullptr;
};

class QOREarlyDataRGEInteger : public RGEValue<QOREarlyDataRGEInteger> {
 public:
  const char* GetName() const override { return "RGEInteger"; }

  int IntegerAsList() const override { return 1; }

  void AllocateInteger() override;  // twice 0
  int GetIntegerListRef(int*& values, int& count) const override;
  void SetIntegerListRef(int* values, int count) override;

 private:
  friend RGEValue;
  QOREarlyDataRGEInteger() = default;
  QOREarlyDataRGEInteger(const QOREarlyDataRGEInteger&) = default;

  ~QOREarlyDataRGEInteger() override { delete[] integers; }

  int* integers = nullptr;
  int count = 0;
};

class QOREarlyDataRGEComponent : public RGEValue<QOREarlyDataRGEComponent> {
 public:
  const char* GetName() const override { return "RGEComponent"; }

  int ComponentAsList() const override { return 1; }

  void AllocateComponent() override { components = nullptr; }

  int GetComponentListRef(QORListValQORISpecObject_var*& list) const override;

  void SetComponentListRef(QORListValQORISpecObject_var* list) override { components = list; }

 private:
  friend RGEValue;
  QOREarlyDataRGEComponent() = default;
  QOREarlyDataRGEComponent(const QOREarlyDataRGEComponent&) = default;

  ~QOREarlyDataRGEComponent() override { delete components; }

  QORListValQORISpecObject_var* components = nullptr;
};
