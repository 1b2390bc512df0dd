#pragma once
// Base of the factories from which the frame gets a workshop by its name.
//   class PrtWksFactory : public qor::WorkshopFactory<PrtWks, QORIPrtWksWorkshopFactory> {
//     QOR_CLASS(PrtWksFactory, QORBaseUnknown)
//     PrtWksFactory() : WorkshopFactory("PrtWks") {}
//   };
//   QOR_REGISTER(PrtWksFactory, DataExtension, "RidadudovaZavuzazUI", "QORApplicationFrame")
//   QOR_ANSWERS(PrtWksFactory, QORIPrtWksWorkshopFactory)
#include "commands/workshops/QORIGenericFactory.h"
#include "features/QORISpecObject.h"

namespace qor {
template <class Workshop, class Interface>
class WorkshopFactory : public Answers<Object, Interface> {
 public:
  explicit WorkshopFactory(const char* name) : name(name) {}

  unsigned char Support(const QORUnicodeString& asked) const override { return asked == name; }

  QORBaseUnknown* Create(const QORUnicodeString& interfaceName) const override {
    QORBaseUnknown_var made = Take(static_cast<Object*>(new Workshop));
    return made->QueryInterface(interfaceName.ConvertToChar());
  }

 private:
  const char* name;
};
}  // namespace qor
