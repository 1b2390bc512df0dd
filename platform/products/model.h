#pragma once
// Products as records of features. A reference is a start-up in the container of its document, its components are
// instances of it. Below a component stand occurrences: records that live only in memory, one for each place in the
// tree.
#include <set>
#include <string>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "features/records/Document.h"
#include "features/records/Feature.h"

namespace products {
using features::Feature, features::Name, features::NameOf;

struct Names {
  // Of references. Never read from components, which would show them as defaults.
  Name components = NameOf("Components"), partNumber = NameOf("PartNumber"), revision = NameOf("Revision"),
       definition = NameOf("Definition"), nomenclature = NameOf("Nomenclature"), description = NameOf("DescriptionRef"),
       shapeTypes = NameOf("ShapeTypes"), shapePaths = NameOf("ShapePaths"), shapeTexts = NameOf("ShapeTexts"),
       content = NameOf("Content"), parameters = NameOf("Parameters"), contexts = NameOf("Contexts"),
       source = NameOf("Source"), connectors = NameOf("Connectors");
  // Of components.
  Name place = NameOf("Place"), ownConnectors = NameOf("OwnConnectors"), copiedInputs = NameOf("CopiedInputs"),
       copiedSources = NameOf("CopiedSources");
  // Of contexts, connectors and context inputs.
  Name path = NameOf("Path"), inputs = NameOf("Inputs"), standIn = NameOf("StandIn"), target = NameOf("Target"),
       shapeConnector = NameOf("_ShapeConnector"), connector = NameOf("Connector"), deleted = NameOf("Deleted");
};

const Names& Attribute();

Feature* RecordOf(const QORBaseUnknown_var& product);  // null for other objects
Feature& Present(QORBaseUnknown* product);             // an error when it is gone
Feature& Behind(Feature& product);                     // the component of an occurrence, else the product itself
bool IsReference(const Feature& product);
Feature& ReferenceOf(Feature& product);
Feature* FatherOf(Feature& product);  // in the tree, null for a root
Feature& RootOf(Feature& product);
std::vector<Feature*> ComponentsOf(Feature& reference);
std::vector<Feature*> Below(Feature& product);  // its components as they stand there in the tree
Feature* FindBelow(Feature& product, Feature& component);
// What stands to another place of the neighbour as the product stands to this one, by the same components; null where
// others lie around that place, and for products of different trees.
Feature* FindBeside(Feature& place, Feature& product, Feature& neighbour);
std::set<Feature*> ListReferences(Feature& product);  // the references that stand in it, at any depth, and its own
bool Holds(Feature& reference, Feature& other);       // at any depth; also when they are the same
bool IsEndless(Feature& reference);                   // it holds itself somewhere, or something that does

// What people insert, paste or drop at a place goes into the nearest product from there up that can hold it; null
// without one. Parts and the shapes of foreign files have no components, what goes where a file is missing would be
// lost, and nothing lies in itself. Without a component it is for something new.
Feature* FindAssemblyFor(Feature* component, Feature& place);

// The first file that the product should show and that is not there; empty when it has all.
std::string MissingFileOf(Feature& product);

// How a product is stored: its root, then the components down to it.
void WritePath(Feature& owner, Feature& product, Name path = Attribute().path);
Feature* ReadPath(Feature& owner, Name path = Attribute().path);  // null when a part of the way is gone
// Before the ways of a context change: they go back when the assembly closes without being saved.
void KeepAsSaved(Feature& context);

// Connectors belong to the product right below the root, where the assembly can be written.
void HoldConnector(Feature& connector, Feature& product);
void RemoveUnused(Feature& connector);  // unless somebody still needs it

// One with a number that is none, such as 0 / 0, or that is flat, could never be left again.
bool IsPlace(const QORMathTransformation&);
QORMathTransformation OwnPlace(Feature& product);    // in its father
QORMathTransformation WorldPlace(Feature& product);  // from the root down
void SetOwnPlace(Feature& product, const QORMathTransformation&);
// Before it moves, also when constraints make it follow what is dragged. True: logs of calls get its whole way when
// the drag ends.
bool NoteDragged(Feature& component);
bool IsSamePlace(const QORMathTransformation& a, const QORMathTransformation& b);  // but for rounding
bool IsTurned(const QORMathTransformation& from, const QORMathTransformation& to);

// The last change, in the count of the session, of anything that tells where the element of a connector lies: the way
// to it, the places of the components there, or the documents that they show.
std::uint64_t LastChange(Feature& connector);

// A reference named "ASMPRODUCT" + name, by which it is found as a start-up; null in a container without products.
Feature* MakeReference(features::Container& home, const QORUnicodeString& name);
// For a reference that lies in another document, one that stands for it in this container.
Feature& StandIn(Feature& reference, features::Container& home);
// Another instance of the same reference, with the place and the look of the component. Nothing holds it yet.
features::Ref<Feature> CopyComponent(Feature& component, const QORUnicodeString& name, features::Container& home);
}  // namespace products
