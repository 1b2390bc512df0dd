#include "TolSurf/elements/early_values.h"

#include "TolSurf/elements/created_by_name.h"

void QOREarlyDataRGESpecObject::AllocateSpecObject() { objects = new QORListValQORISpecObject_var{nullptr}; }

int QOREarlyDataRGESpecObject::GetSpecObjectListRef(QORListValQORISpecObject_var*& list) const {
  list = objects;
  return 1;
}

void QOREarlyDataRGEInteger::AllocateInteger() { SetIntegerListRef(new int[2](), 2); }

int QOREarlyDataRGEInteger::GetIntegerListRef(int*& values, int& size) const {
  values = integers;
  size = count;
  return 1;
}

void QOREarlyDataRGEInteger::SetIntegerListRef(int* values, int size) {
  integers = values;
  count = size;
}

int QOREarlyDataRGEComponent::GetComponentListRef(QORListValQORISpecObject_var*& list) const {
  list = components;
  return 1;
}

// The modeler finds the factory of a value by the value's name.
#define VALUE_FACTORY(VALUE, FACTORY, EXTENSION)                    \
  class FACTORY : public QOREarlyDataFactory {                      \
    QOR_CLASS(FACTORY, QOREarlyDataFactory)                         \
    QOREarlyData* CreateData() override { return VALUE::Create(); } \
  };                                                                \
  QOR_REGISTER(FACTORY, Implementation, "TolSurf", "QORNULL")       \
  CREATED_BY_NAME(FACTORY, EXTENSION)

VALUE_FACTORY(QOREarlyDataRGESpecObject, QOREarlyDataFactoryRGESpecObject, QOREarlyDataFactoryExtRGESpecObject)
VALUE_FACTORY(QOREarlyDataRGEInteger, QOREarlyDataFactoryRGEInteger, QOREarlyDataFactoryExtRGEInteger)
VALUE_FACTORY(QOREarlyDataRGEComponent, QOREarlyDataFactoryRGEComponent, QOREarlyDataFactoryExtRGEComponent)
