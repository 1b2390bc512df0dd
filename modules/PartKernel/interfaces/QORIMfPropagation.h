#pragma once
// Rule that extends the selected cells.
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIMfPropagation)
class QORBrpScope;
class QORNamingReference;

class QORIMfPropagation : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfPropagation, QORBaseUnknown, "872d37bb-82bd-0000-0280-020cd6000000", "RidadudovaZavuzaz")
  virtual void Init() = 0;
  virtual int GetNbInits() = 0;
  virtual int GetCells(int index, QORBrpScope* scope, QORListValQORBaseUnknown_var& cells) = 0;
  virtual QORBody_var GetBody(QORBrpScope* scope) = 0;
  virtual int ResolveInitialCells(QORBrpScope* scope, QORListValQORBaseUnknown_var& cells,
                                  QORMfResolution resolution) = 0;
  virtual QORIMfBRep_var GetInitialBRep() = 0;
  virtual QORNamingReference* GetNamingReference() = 0;
  virtual int IsSame(const QORIMfPropagation_var& other) = 0;
  virtual QORUnicodeString GetJournalingName() = 0;
  virtual int IsSolvable(QORBrpScope* scope, QORMfResolution resolution) = 0;
  virtual void Resolve(QORBrpScope* scope, QORListValQORBaseUnknown_var& cells, QORMfResolution resolution) = 0;
  virtual void ResolveSecours(QORBrpScope* scope, QORListValQORBaseUnknown_var& fallbackCells,
                              QORListValQORBaseUnknown_var& cells, QORMfResolution resolution) = 0;
};
QOR_HANDLE(QORIMfPropagation)
