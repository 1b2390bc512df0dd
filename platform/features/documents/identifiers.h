#pragma once
// The identifier of a feature in its container, and its name for other documents: the storage name of its document, the
// container and the number.
#include "features/records/Container.h"

namespace features {
_SEQUENCE_octet Identifier(const Feature&);
Feature* FindByIdentifier(const Container&, const _SEQUENCE_octet& identifier);

_SEQUENCE_octet ExternalName(const Feature&);
// Opens the other document when it is closed. Null when the document or the feature cannot be had.
Feature* FindByExternalName(const _SEQUENCE_octet& name);
}  // namespace features
