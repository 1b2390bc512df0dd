#pragma once
// How hyperlinks tell displays, trees and their document what became of them; see the same services of markers.
#include "features/QORIContainer.h"

QORIContainer_var GetUrlStartupContainer();  // of the document that is being edited; empty without one
void QORURLCreateModelEvent(QORBaseUnknown* object, QORBaseUnknown* eventsHolder);
void QORURLModifyModelEvent(QORBaseUnknown* object, QORBaseUnknown* eventsHolder);
void QORURLDeleteModelEvent(QORBaseUnknown* object, QORBaseUnknown* eventsHolder);
void QORURLModifSpecEvent(QORBaseUnknown* object);
void QORUrlModifySpecEvent(const QORBaseUnknown_var& object);  // about its container alone
