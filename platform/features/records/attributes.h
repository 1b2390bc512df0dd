#pragma once
// Reading and writing attributes with all their rules, for those who know the name. Position 0 is the single value.
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecAttribute.h"
#include "features/records/Feature.h"
#include "features/update/Update.h"

namespace features {
const Declaration& DeclarationOf(const Feature&, Name);  // one of kind 0 when there is no such attribute

// T: int, double, QORUnicodeString, Feature*, _SEQUENCE_octet or void*. Values are read through the attributes that
// this one refers to.
template <class T>
T Read(Feature&, Name, int position);
bool IsValued(Feature&, Name);
int Size(Feature&, Name);  // of a single value 1, or 0 without it

// Position 0 appends to a list, an existing one is replaced, one past the end appends.
HRESULT Write(Feature&, Name, Element, int position);
HRESULT WriteLink(Feature&, Name, const QORBaseUnknown_var& target, int position);
HRESULT InsertLink(Feature&, Name, const QORBaseUnknown_var& target, int position);
HRESULT WriteOctets(Feature&, Name, const _SEQUENCE_octet&);
HRESULT WritePointer(Feature&, Name, void*);
HRESULT Refer(Feature&, Name, Feature& other, Name otherName);
Attribute Referred(const Feature&, Name);  // the first attribute on the way; without owner when there is none
Feature* ReadExternal(Feature&, Name, int position);  // opens the other document when it is closed
_SEQUENCE_octet ExternalName(Feature&, Name, int position);
void Clear(Feature&, Name);

// Attributes that point to the feature (Itself) or follow one of its attributes, oldest link first.
QORListValQORISpecAttribute_var* Pointing(const Feature&, Name, const char* interfaceName,
                                          const QORUnicodeString& name);
QORISpecAttribute_var Handle(Feature&, Name);
QORISpecAttrKey_var KeyOf(Feature&, Name);
}  // namespace features
