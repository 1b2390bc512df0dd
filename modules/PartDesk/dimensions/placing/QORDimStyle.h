#pragma once
// Base of the styles of dimensions.
#include "PartFacets/interfaces/QORIDimStyle.h"

class QORDimStyle : public qor::Answers<qor::Object, QORIDimStyle> {
  QOR_CLASS(QORDimStyle, QORBaseUnknown)
};
