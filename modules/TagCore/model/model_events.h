#pragma once
// How markers tell displays and their document what became of them. Those who hear it are told through the father;
// without one through the container of the object.
#include "system/component.h"

void QORMarkerCreateModelEvent(QORBaseUnknown* object, QORBaseUnknown* father);
void QORMarkerModifyModelEvent(QORBaseUnknown* object, QORBaseUnknown* father);
void QORMarkerDeleteModelEvent(QORBaseUnknown* object, QORBaseUnknown* father);
void QORMarkerModifSpecEvent(QORBaseUnknown* object);  // the document that is being edited changed there
