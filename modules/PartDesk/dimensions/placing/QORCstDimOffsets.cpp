#include "PartDesk/dimensions/placing/QORCstDimOffsets.h"

#include "PartFacets/interfaces/QORIDimTextStyle.h"
#include "PartFacets/interfaces/QORIDimWDimension.h"

QORCstDimOffsets::QORCstDimOffsets(const QORIDimDimensionStyle_var& style) {
  if (!style) return;
  line = style->GetVerticalOffset();
  if (QORIDimTextStyle_var texts = style->GetTextStyle()) texts->GetTextOffsets(centre, text);
}

void QORCstDimOffsets::Save(const QORIDimDimensionStyle_var& style) const {
  QORIDimWDimension_var written = style;
  if (!written) return;
  written->SetVerticalOffset(line);
  written->SetTextOffsets(centre, text);
}
