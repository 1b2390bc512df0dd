#pragma once
// B-Rep features in one call, for modules that know a face only by the feature that made it and a keyword, or an edge
// only by its two faces. The new feature becomes a child of the part.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIMfFedge)
QOR_DECLARE(QORIMfFsur)
QOR_DECLARE(QORISpecObject)

// Made in the container given, else in the feature's own. The keyword must say all: "ExtrudedFrom" needs the sketch
// element.
QORIMfFsur_var QORFCreateEasyFsur(const QORIContainer_var& container, const QORISpecObject_var& feature,
                                  const QORUnicodeString& keyword);
QORIMfFsur_var QORFCreateEasyFsur(const QORIContainer_var& container, const QORISpecObject_var& feature,
                                  const QORUnicodeString& keyword, const QORISpecObject_var& sketchElement);
QORIMfFsur_var QORFCreateEasyFsur(const QORIContainer_var& container, const QORISpecObject_var& feature,
                                  const QORIMfBRep_var& brep);
QORIMfFsur_var QORFCreateEasyFsur(const QORISpecObject_var& feature, const QORUnicodeString& keyword);
QORIMfFsur_var QORFCreateEasyFsur(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                  const QORISpecObject_var& sketchElement);
QORIMfFsur_var QORFCreateEasyFsur(const QORISpecObject_var& feature, const QORIMfBRep_var& brep);

// Without container the faces must come from features of one and the same.
QORIMfFedge_var QORFCreateEasyFedge(const QORIContainer_var& container, const QORIMfFsur_var& face1,
                                    const QORIMfFsur_var& face2);
QORIMfFedge_var QORFCreateEasyFedge(const QORIMfFsur_var& face1, const QORIMfFsur_var& face2);

// A feature for each cell that the B-Rep feature stands for on a solid, or on the last solid of the part's main body.
// None when it is lost there.
QORListValQORBaseUnknown_var QORFResolveFBRepOnSolid(const QORIContainer_var& container, const QORIMfBRep_var& brep,
                                                     const QORISpecObject_var& solid);
QORListValQORBaseUnknown_var QORFResolveFBRepOnSolid(const QORIContainer_var& container, const QORIMfBRep_var& brep);

// No longer available: they only raise an error.
QORIMfFsur_var QORFCreateEasyFsur(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                  const QORUnicodeString& secondKeyword);
QORListValQORBaseUnknown_var QORFGetRsursFromFsur(const QORIMfFsur_var& face, const QORISpecObject_var& solid);
