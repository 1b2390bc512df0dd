#pragma once
// Services of the product structure.
#include <string>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"
#include "products/QORIMovable.h"
#include "products/QORIProduct.h"

class _SEQUENCE_octet;
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORPathElement)
QOR_DECLARE(QORDocument)

// Opens the catalogs that products need; a container that has them stays as it is.
void PrdInitContainerForPrdStructure(const QORIContainer_var& container);

// The nearest product from the place up that can hold the component, or something new without one; empty when none can.
QORIProduct_var PrdFindAssemblyFor(const QORIProduct_var& component, const QORIProduct_var& place);

// Makes a new part document, which stands below the product as a component of its own. Empty when it was refused.
QORIProduct_var PrdAddNewPart(const QORIProduct_var& product);

// 1 when the reference is the product's, or holds it somewhere: a component of it below the product would never end.
int PrdTestCycle(const QORIProduct_var& reference, const QORIProduct_var& product, int flag);

// The reference that is made of foreign files of that name. Before there is one, it is empty, and the name is the one
// to give it: "Car.1" when the father, or what holds it, is another "Car", or when that shows another file than the
// given one.
QORIProduct_var PrdFindImported(QORUnicodeString& name, const QORIContainer_var& container,
                                const QORIProduct_var& father, const QORUnicodeString& file = {});

// The place of the last product of the path, seen from its first.
QORMathTransformation ComputeTransfo(const QORPathElement& path);
QORMathTransformation ComputeTransfo(const QORPathElement* path);  // null: the identity

// The same motion with an exact rotation in place of one that has drifted.
QORMathTransformation PrdNormalizeMatrix(const QORMathTransformation& transformation);
// Whether it only turns and shifts, but for drift and for numbers that were written with few decimals.
bool PrdIsRigid(const QORMathTransformation& transformation);

// The path to the same object, as it is picked beside another place of that neighbour; empty where it does not stand to
// that place as it stands to the neighbour.
QORPathElement_var PrdFindBeside(const QORIProduct_var& place, const QORPathElement& path,
                                 const QORIProduct_var& neighbour);

// Notes a motion in the log of what a person does: as the root sees it, of the product where it stands in the tree.
void SetMoveJournaling(const QORIMovable_var& movable, const QORMathTransformation& transformation);

// Every place in the open documents where the reference of the product is shown as an instance.
QORListValQORBaseUnknown_var QORProdListAllVisualizableInstances(const QORBaseUnknown_var& product);

// The files that the components of a document should show, at any depth, or that these need, as a part the library of
// its material, and that are not there: each once.
std::vector<std::string> PrdListMissingFiles(const QORDocument_var& document);
// Parts that belong to another copy of the assembly, too, such as the one from which it was saved under another name,
// and follow something there that is not in this one.
std::vector<std::string> PrdListLeftBehind(const QORDocument_var& document);
// Those that follow what stands elsewhere there.
std::vector<std::string> PrdListAstray(const QORIProduct_var& assembly);
// Components that were copied together with what they stand on, where the copies of that stand otherwise by now: their
// shape cannot follow both. Names for people.
std::vector<std::string> PrdListUnfit(const QORIProduct_var& assembly);

// Components of the same name are told apart by the way there, as in "Arm.1 / Bar.2"; empty for a root.
QORUnicodeString PrdDescribeWay(QORIProduct_var component);

QORIProduct_var VMKGiveDocRootProduct(const QORDocument_var& document);  // the first root; empty without products

// How other documents name the product as which the part was edited in that context; empty without such a context.
_SEQUENCE_octet PrdGetExternalContextName(const QORIProduct_var& product, int context);

// Whether the product and all parts and products below it are up to date.
bool PrdIsUpToDate(const QORIProduct_var& product);
// What has to be updated for that, sources before those that read them: parts, also those that only others read, and
// products, whose constraints place their components; itself last.
QORListValQORISpecObject_var PrdListForUpdate(const QORIProduct_var& product);
