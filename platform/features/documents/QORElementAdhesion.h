#pragma once
// What every container does, for extensions that change some of it. They say themselves which interfaces they answer.
#include "features/LifeCycleObject.h"
#include "features/QORIContainer.h"
#include "features/QORIFactoryOfContainers.h"

namespace features {
class Container;
}

class QORElementAdhesion : public qor::Answers<qor::Object, QORIContainer, QORIFactoryOfContainers, LifeCycleObject> {
  QOR_CLASS(QORElementAdhesion, QORBaseUnknown)
  QORListValQORBaseUnknown_var ListMembers(const char* interfaceName) override;
  HRESULT ListMembersHere(const char* interfaceName, QORListValQORBaseUnknown_var& members) override;
  QORBaseUnknown_var CreateContainer(const QORUnicodeString& type, const char* interfaceName,
                                     const QORUnicodeString& supertype) override;
  void remove(int closing) override;

 protected:
  features::Container& Record() const;
};
