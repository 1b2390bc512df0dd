#pragma once
// Builders of labels: the texts that name faces, edges and vertices by the features that made them.
#include "system/lists.h"
#include "system/text.h"
using QORListValQORString = QORListVal<QORString>;
using QORListPtrQORString = QORListPtr<QORString*>;

struct QORReportPartition {
  enum FlagType { Whole = 0, PieceOfEdge = 3, PieceOfFace = 4 };
};

// Each answer is new and belongs to the caller. A text that is no label throws QORReportInternalError.
QORString* BuildFsurLabel(long tag, const QORString& name, const QORListValQORString& fathers = {});
QORString* BuildRsurLabel(const QORString& face, const QORListValQORString& limits = {},
                          QORReportPartition::FlagType flag = QORReportPartition::Whole);
QORString* BuildIRedgeLabel(const QORString& face1, const QORString& face2, const QORListValQORString& limits1 = {},
                            const QORListValQORString& limits2 = {},
                            QORReportPartition::FlagType flag = QORReportPartition::Whole);
QORString* BuildVertexLabel(const QORListValQORString& faces);
// The face or edge that a piece belongs to; another label as it is.
QORString* BuildWholeLabel(const QORString& piece);
