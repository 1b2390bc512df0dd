#include "geometry/kernel/QORZRKObject.h"

#include "geometry/kernel/QORZRKContainer.h"

QOR_REGISTER(QORZRKObject, Implementation, "QORGeometricObjects")

QORZRKObject::~QORZRKObject() {
  if (container) container->Forget(*this);
}

namespace qor::kernel {
QORListValQORIZRKObject_var HandlesOf(const std::vector<QORZRKObject*>& objects) {
  QORListValQORIZRKObject_var handles;
  for (auto* object : objects) handles.Append(QORIZRKObject_var(object));
  return handles;
}

QORGeoFactory_var FactoryOf(const QORZRKObject& object) { return HandleOf<QORGeoFactory>(object.container); }

void Remove(QORZRKObject& object) {
  if (object.container) object.container->Remove(object);
}

void Describe(const QORZRKObject& object, std::ostream& stream) {
  stream << object.number << " " << object.IsA() << "\n";
}
}  // namespace qor::kernel
