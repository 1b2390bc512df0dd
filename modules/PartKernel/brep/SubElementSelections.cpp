// Selections of what comes with a face: its axis, its centre or apex, its plane.
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIRSur.h"

// The classes of these selections are still to come.
static QORIBRepAccess_var Refuse() { qor::Raise(new QORMfErrNotYetImplemented("selection of a sub-element")); }
QORIBRepAccess_var QORMfBRepUtils::CreateAxisAccess(const QORIRSur_var&) { return Refuse(); }
QORIBRepAccess_var QORMfBRepUtils::CreateExtremityAccess(const QORIRSur_var&) { return Refuse(); }
QORIBRepAccess_var QORMfBRepUtils::CreatePlanarSubElementAccess(const QORIRSur_var&) { return Refuse(); }
