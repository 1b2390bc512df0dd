#include "geometry/QORZRKDebug.h"

#include <fstream>

#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"
#include "system/files.h"

using namespace qor::kernel;

void QORZRKDebug::PutColor(const QORIZRKObject_var& object, int red, int green, int blue) {
  auto* own = Behind<QORZRKObject>(object);
  if (!own || !own->container) RaiseInput("No geometry to colour");
  own->container->colours[own->number] = {red, green, blue};
}

int QORZRKDebug::WriteContainer(const QORGeoFactory_var& factory, const QORUnicodeString& fileName) {
  auto* container = dynamic_cast<QORZRKContainer*>(factory.Get());
  if (!container) RaiseInput("No geometry container");
  QORStreamArea* area = nullptr;
  if (container->Stream(area) != S_OK) return 0;
  std::unique_ptr<QORStreamArea> owned(area);
  std::ofstream file(qor::NativePath(fileName), std::ios::binary);
  file.write(area->GetBlock(), std::streamsize(area->GetLength()));
  for (auto& [tag, colour] : container->colours)
    file << "\ncolour " << tag << " " << colour[0] << " " << colour[1] << " " << colour[2];
  return file.flush().good();
}
