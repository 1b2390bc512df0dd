#include "naming/identifiers.h"

#include "features/CORBAAny.h"
#include "features/QORILinkableObject.h"
#include "features/QORINamingContext.h"
#include "geometry/QORIZRKObject.h"

namespace qor::naming {
namespace {
QORBaseUnknown_var Find(_SEQUENCE_octet identifier, int number, const QORINamingContext_var& context,
                        const char* interfaceName) {
  if (!context) return {};
  for (int shift = 0; shift < 32; shift += 8) identifier.push_back(std::uint8_t(unsigned(number) >> shift));
  return Take(context->ResolveConnector(identifier, 0, interfaceName));
}
}  // namespace

// An identifier is the number, low octets first; that of a feature begins with an octet for its kind.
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
  return Find({9}, number, context, QORISpecObject::ClassName());
}

QORBaseUnknown_var FindGeometry(int tag, const QORINamingContext_var& context) {
  return Find({}, tag, context, QORIZRKObject::ClassName());
}
}  // namespace qor::naming
