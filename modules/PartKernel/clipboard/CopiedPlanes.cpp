#include "PartKernel/clipboard/CopiedPlanes.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORIContainer.h"

QORListValQORISpecObject_var ReferencePlanesAround(const QORBaseUnknown_var& container) {
  QORIPrtPart_var part = qor::PartIn(container);
  return part ? part->GetReferencePlanes() : QORListValQORISpecObject_var();
}

void CopiedPlanes::Remember(const QORISpecObject_var& copied) {
  planes = copied ? ReferencePlanesAround(copied->GetFeatContainer()) : QORListValQORISpecObject_var();
}

void CopiedPlanes::LeadOver(QORBaseUnknown_Associations& associations, const QORBaseUnknown_var& destination) const {
  QORListValQORISpecObject_var others = ReferencePlanesAround(destination);
  for (int i = 1; i <= std::min(planes.Size(), others.Size()); ++i)
    if (planes[i] && !(planes[i] == others[i]) && !associations.IsAssociatedTo(planes[i]))
      associations.AddAssociation(planes[i], others[i]);
}
