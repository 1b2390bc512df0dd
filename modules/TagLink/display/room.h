#pragma once
#include "NumKit/QORMathBox.h"

class QORRep;

// Of what an object shows, without dimensions and other constraints: those may stand well beside it.
QORMathBox RoomOf(const QORRep& shown);
