#pragma once
// The types behind constraints that are displayed as 3D dimensions: finds, creates and instantiates them.
#include "PartKernel/interfaces/QORIBloc.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

struct QORCstSpecDefsTable {
  const char* name;
  int kind;  // of a list: that of its elements
  int list;
};

class QORCstSpecDefs {
 public:
  // Knows from now on the types that the container finds, and makes nothing. Works once.
  void MapAllAttributes(QORBaseUnknown* container);
  // Makes what is missing, types and attributes.
  void CreateAllStartup(QORBaseUnknown* container);

  // A new feature, in the container given to the operations above or in another one; empty when the type is not known.
#define QOR_INSTANCES(TYPE)                                                       \
  QORISpecObject_var TYPE##Instanciate() { return Instanciate(TYPE, container); } \
  QORISpecObject_var TYPE##Instanciate(QORIContainer_var& in) { return Instanciate(TYPE, in); }
  QOR_INSTANCES(style3d)
  QOR_INSTANCES(dimension3d)
  QOR_INSTANCES(iconicDimension3d)
  QOR_INSTANCES(MFstaticConstraint)
  QOR_INSTANCES(MFparameter)
  QOR_INSTANCES(MFiconsPlug)
  QOR_INSTANCES(MFdimension)

 private:
  enum Type {
    style3d,
    dimension3d,
    iconicDimension3d,
    MFstaticConstraint,
    MFparameter,
    MFconstraint,
    MFiconsPlug,
    MFdimension,
    Count
  };
  QOR_INSTANCES(MFconstraint)
#undef QOR_INSTANCES

  QORISpecObject_var FindStartUp(const QORUnicodeString& name) const;
  QORISpecObject_var Instanciate(Type type, const QORIContainer_var& in) const;

  QORBaseUnknown* container = nullptr;
  int mapped = 0;
  int create = 1;
  QORISpecObject_var startUps[Count];
};

// The mark of a bloc's fixed state in dumps.
QORUnicodeString QORFStringBlocFix(QORIBloc_var bloc);
