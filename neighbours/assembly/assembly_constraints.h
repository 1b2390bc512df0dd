#pragma once
// Constraints between the components of a product. They belong to the reference that holds the components, and place
// these in it: what stands deeper moves with its component. Their elements are connectors, which lead through the
// components to faces, edges, points or whole products.
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "features/QORIContainer.h"
#include "products/QORIConnector.h"
#include "products/QORIProduct.h"

QOR_DECLARE(QORISpecObject)
QOR_DECLARE(QORIUsrCstFactory)

enum AsmCstType : int {
  AsmFix,          // a component stays where it is
  AsmCoincidence,  // points, lines and planes lie in each other
  AsmOCoincid      // two planes, which go on facing each other, or the same way, as they do now
};

// The container that makes and holds the constraints of the product.
QORIContainer_var GetAsmStartupFactory(const QORIProduct_var& product);

// Leads to the element as the product shows it. The way begins at the active product, in which a constraint is made.
// Empty when the product does not stand in it.
QORIConnector_var ConnectorOf(const QORILinkableObject_var& element, const QORIProduct_var& product,
                              const QORIProduct_var& active);

// Those of the types that can join the two: one for a pair of planes, lines or points, none for others. The records are
// the caller's; QORICstFactory::CreatePossibleConstraint makes a constraint of one.
QORListPtrQORMfPossibleCst TestConstraintsType(const QORIContainer_var& container, const QORIConnector_var& first,
                                               const QORIConnector_var& second, const QORRawCollint& types);

QORICst_var CreateConstraint(AsmCstType type, const QORIUsrCstFactory_var& factory,
                             const QORListValQORBaseUnknown_var& connectors);

// Updates the assembly after the constraints were made. How their planes look at each other was only guessed from how
// these stood: when nothing else can be solved, the component that people are putting somewhere turns over. Later
// updates turn nothing over.
void UpdateWithNew(const QORISpecObject_var& assembly, const QORListValQORBaseUnknown_var& made);
void ForgetGuess(const QORICst_var& constraint);  // as somebody sets it

// What constraints move when they move the product: the component behind it.
QORIBloc_var QORAsmGetBlocOfProd(const QORIProduct_var& product);

void RemoveFromAssembly(const QORISpecObject_var& member);  // and tells the tree; nothing when it is gone already

bool IsFixedComponent(const QORIBloc_var& component);  // by an active fix constraint

// How many active fix constraints hold the product itself, even while people work in it, or one of its fathers below
// the product that is being edited. The bloc is the nearest that is held.
int QORAsmGetActiveFatherFixT(const QORIProduct_var& product, QORIBloc_var& bloc);
