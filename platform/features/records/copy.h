#pragma once
// Instances, copies and what they were made from.
#include <functional>

#include "features/records/Container.h"

namespace features {
// Of a start-up: a new feature without values. Of another feature: also its values, qualities and properties, with its
// components; links among the copied features lead to the copies.
Ref<Feature> Instanciate(Feature& source, const QORUnicodeString& name, Container&);
// The copy and its components refer to what their sources refer to, no longer to the sources.
void AdoptReferences(Feature& copy);
// Copies the named attributes (null: all that are no components) from the feature it was made from; a start-up gives
// none.
void Synchronize(Feature&, const std::vector<Name>* attributes);

// Leads the links of a feature, except to its components, from sources to what became of them (null: they stay).
void LeadLinks(Feature&, const std::function<Feature*(Feature&)>& copyOf);

Feature* ReferenceOf(const Feature&);  // start-up or feature; null after it was cut, and for a start-up
void ChangeReference(Feature&, Feature* reference);
std::vector<Feature*> Components(const Feature&);  // in the order of attributes and lists

// The name that the modeler gives: "<start-up>.<number>", above the numbers in use in the containers.
void NameAutomatically(Feature&, const Container* other = nullptr);
}  // namespace features
