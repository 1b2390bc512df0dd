#pragma once
#include "NumKit/QORMathBox.h"

class QORRep;

// Of the faces that an object shows. Where it has none, of all but dimensions and other constraints: those may stand
// well beside it.
QORMathBox RoomOf(const QORRep& shown);
