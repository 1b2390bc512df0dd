#pragma once
// A feature's place, fathers, parents, children, part.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIMechanicalFeature)
QOR_DECLARE(QORISpecObject)
class QORPathElement;
class QORUnicodeString;

class QORIMechanicalFeature : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalFeature, QORBaseUnknown, "d14c8476-1666-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORIMechanicalFeature_var GetNext() = 0;
  virtual QORIMechanicalFeature_var GetPrevious() = 0;
  virtual void InsertAfter(QORIMechanicalFeature_var target) = 0;

  virtual QORIMechanicalFeature_var GetMechanicalFather() = 0;
  virtual QORListValQORISpecObject_var ListMechanicalFathers() = 0;
  virtual void ChangeMechanicalFather(QORIMechanicalFeature_var father) = 0;

  virtual void SearchByName(const QORUnicodeString& name, QORListValQORISpecObject_var& found) = 0;
  virtual void AnalyseParents(const char* type, QORListValQORBaseUnknown_var& found) = 0;
  virtual void AnalyseChildren(const char* type, QORListValQORBaseUnknown_var& found) = 0;
  virtual void AnalyseDirectParents(const char* type, QORListValQORBaseUnknown_var& found) = 0;
  virtual void AnalyseDirectChildren(const char* type, QORListValQORBaseUnknown_var& found) = 0;
  // new list, null: none
  virtual QORListValQORISpecObject_var* GetLastParents(const char* type,
                                                       const QORListValQORBaseUnknown_var& features) = 0;
  // new list, null: none
  virtual QORListValQORISpecObject_var* GetFirstChildren(const char* type,
                                                         const QORListValQORBaseUnknown_var& features) = 0;
  virtual void Analyse(const char* type, QORListValQORBaseUnknown_var& found, int first, int second) = 0;
  virtual void Analyse(const char* type, QORListValQORBaseUnknown_var& found, int first) = 0;

  virtual int UnsetImplementationValue() = 0;
  virtual QORListValQORISpecObject_var ListParents() = 0;
  virtual QORListValQORISpecObject_var ListChildren() = 0;
  virtual QORPathElement* BuildPathElement(QORPathElement* context, QORBaseUnknown* leaf) = 0;

  virtual void GetFamily(QORListValQORISpecObject_var& family) = 0;
  virtual void GetExternalSpecifications(QORListValQORISpecObject_var& family,
                                         QORListValQORISpecObject_var& externals) = 0;
  virtual void ResetAllExternalSpecifications(QORListValQORISpecObject_var& family) = 0;
  virtual QORISpecObject_var GetPart() const = 0;
};
QOR_HANDLE(QORIMechanicalFeature)
