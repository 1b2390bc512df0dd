#include "features/early/QOREasyEarlyData.h"

#include <algorithm>

#include "features/QORIContainer.h"
#include "features/early/QOREarlySpecAttr.h"

QOR_REGISTER(QOREarlyDataFactory, Implementation, "QORObjectSpecsModeler")

QOREarlyData* QOREarlyDataFactory::Make(const std::string& valueName) {
  QORBaseUnknown_var made = qor::Take(qor::CreateByName(("QOREarlyDataFactory" + valueName).c_str()));
  auto* factory = made ? dynamic_cast<QOREarlyDataFactory*>(made->GetImpl()) : nullptr;
  return factory ? factory->CreateData() : nullptr;
}

int QOREasyEarlyData::GetIntegerListRef(int*& values, int& count) const {
  values = nullptr;
  return count = 0;
}

int QOREasyEarlyData::GetSpecObjectListRef(QORListValQORISpecObject_var*& list) const {
  list = nullptr;
  return 0;
}

int QOREasyEarlyData::GetComponentListRef(QORListValQORISpecObject_var*& list) const {
  list = nullptr;
  return 0;
}

void QOREasyEarlyData::AllocateAll() {
  AllocateInteger();
  AllocateSpecObject();
  AllocateComponent();
}

// Empty places stay empty.
static QORListValQORISpecObject_var* CopyFeatures(const QORListValQORISpecObject_var& features,
                                                  const QOREarlySpecAttr& owner) {
  auto* copies = new QORListValQORISpecObject_var;
  QORIContainer_var home = static_cast<features::Container*>(owner.container);
  for (const QORISpecObject_var& feature : features)
    copies->Append(feature ? feature->InstanciateForCopy("", home, QORISpecObject::ClassName()) : nullptr);
  return copies;
}

void QOREasyEarlyData::CopyLists(QOREasyEarlyData& copy, QOREarlySpecAttr* owner, int mode) const {
  int *values, count;
  if (GetIntegerListRef(values, count) && values) {
    int* own = new int[count];
    std::copy(values, values + count, own);
    copy.SetIntegerListRef(own, count);
  }
  QORListValQORISpecObject_var* list;
  if (GetSpecObjectListRef(list) && list) {
    bool deep = mode == 0 || mode == 3;
    copy.SetSpecObjectListRef(deep ? CopyFeatures(*list, *owner) : new QORListValQORISpecObject_var(*list));
  }
  if (GetComponentListRef(list) && list)
    copy.SetComponentListRef(mode == 0   ? CopyFeatures(*list, *owner)
                             : mode == 1 ? new QORListValQORISpecObject_var(*list)
                                         : nullptr);
}
