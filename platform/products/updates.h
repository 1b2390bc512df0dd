#pragma once
#include "features/QORISpecObject.h"
#include "products/QORIProduct.h"

class QORError;

namespace products {
// Brings a product up to date with all parts and products below it, and whatever these read. Its components go where
// they belong, its parts follow their sources, then the constraints move the components. What was drawn on one that
// moved is behind again, so this goes on until all is at rest. What fails keeps nobody else from being updated.
//
// A window overrides what it shows of each update.
class ProductUpdate {
 public:
  virtual ~ProductUpdate() = default;
  void Run(const QORIProduct_var& product);  // raises the first failure that is left in the end

 protected:
  using Features = QORListValQORISpecObject_var;

  virtual void UpdatePart(const QORISpecObject_var& part);  // may raise what fails

  virtual void NoteUpdated(const QORISpecObject_var& /*assembly*/) {}

 private:
  void TurnBack(const Features&);
  QORError* UpdateAll(const Features&);
  QORError* UpdateToRest(const Features&, Features& restless);
  QORError* UpdateOnce(const Features&);
};
}  // namespace products
