#include "PartDesk/dimensions/providing/QORDimElementAdapter.h"

#include "PartFacets/interfaces/QORIDimFactory.h"
#include "PartFacets/interfaces/QORIDimIconPlug.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

QORIDimIconPlug_var QORDimElementAdapter::GetIconPlug() {
  QORISpecObject_var element = GetImpl();
  QORListValQORISpecAttribute_var links = qor::LinksTo(element, QORIDimIconPlug::ClassName(), "elt");
  if (links.Size()) return links[1]->GetOwner();
  QORIDimFactory_var factory = element->GetFeatContainer();
  return factory ? factory->CreateIconPlug(element->GetFather(), element) : nullptr;
}
