#include "naming/feature_numbers.h"

#include "features/CORBAAny.h"
#include "features/QORILinkableObject.h"
#include "features/QORINamingContext.h"

namespace qor::naming {
// An identifier is an octet with the kind of object, which may be missing, and the number, low octets first.
constexpr std::uint8_t FeatureKind = 9;

int NumberOf(const QORBaseUnknown_var& feature) {
  QORILinkableObject_var linkable = feature;
  if (!linkable) return 0;
  _SEQUENCE_octet identifier;
  linkable->GetIdentifier(identifier);
  if (identifier.size() != 4 && identifier.size() != 5) return 0;
  unsigned number = 0;
  for (std::size_t i = 1; i <= 4; ++i) number = number << 8 | identifier[identifier.size() - i];
  return int(number);
}

QORISpecObject_var FindFeature(int number, const QORINamingContext_var& context) {
  if (!context) return {};
  _SEQUENCE_octet identifier{FeatureKind};
  for (int shift = 0; shift < 32; shift += 8) identifier.push_back(std::uint8_t(unsigned(number) >> shift));
  QORBaseUnknown_var found = qor::Take(context->ResolveConnector(identifier, 0, QORISpecObject::ClassName()));
  return found;
}
}  // namespace qor::naming
