// Children of a part: their names are numbered within the part.
#include "PartKernel/part/QORMfRootDescendants.h"

class QORMfPartDescendants : public QORMfRootDescendants {
  QOR_CLASS(QORMfPartDescendants, QORMfRootDescendants)

 protected:
  QORBaseUnknown_var GetNamingFather() override { return GetImpl(); }
};
QOR_REGISTER(QORMfPartDescendants, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartDescendants, QORIDescendants)
QOR_ANSWERS(QORMfPartDescendants, QORINewDescendants)
