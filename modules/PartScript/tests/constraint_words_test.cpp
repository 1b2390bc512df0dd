// Constraints in the words of scripts and in those of parts and sketches.
#include <gtest/gtest.h>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartScript/constraints/QORMmCstExt.h"
#include "system/testing/errors.h"

using Script = QORMmCstExt;

TEST(ConstraintWords, TypesOfPartsAndSketches) {
  // By the types of scripts: those of parts, those of sketches, and what a part's type reads as.
  const int none = -1;

  const struct {
    int part, sketch, back;
  } types[] = {{1, 11, 0},     {2, 1, 1},      {3, 7, 2},      {4, 3, 3},      {5, 8, 4},      {6, 10, 5},
               {7, 2, 6},      {8, 255, 7},    {9, 5, 8},      {10, 255, 9},   {0, 12, none},  {11, 6, 11},
               {12, 255, 12},  {0, 100, none}, {13, 4, 14},    {14, 9, 15},    {0, 106, none}, {15, 108, 17},
               {0, 255, none}, {0, 255, none}, {0, 255, none}, {0, 255, none}, {0, 255, none}, {16, 255, 23},
               {17, 255, 24},  {0, 255, none}, {0, 109, none}};

  int type = 0;
  for (auto& [part, sketch, back] : types) {
    SCOPED_TRACE(type);
    EXPECT_EQ(Script::GetIntPartCstType(QorConstraintType(type)), part);
    EXPECT_EQ(Script::GetIntSketchCstType(QorConstraintType(type)), sketch);
    if (back != none) {
      EXPECT_EQ(Script::GetExternalCstType(part), back);
    }
    ++type;
  }
  EXPECT_EQ(Script::GetExternalCstType(18), QorConstraintType_Distance);
  for (int unknown : {0, 19, 99})
    EXPECT_NE(TextOfError<QORMfErrInternalError>([&] { Script::GetExternalCstType(unknown); }), "no error");
}

template <class Value>
static void ExpectWords(QORUnicodeString (*write)(Value), Value (*read)(const QORUnicodeString&),
                        const QORListValQORUnicodeString& words) {
  for (int i = 1; i <= words.Size(); ++i) {
    EXPECT_EQ(write(Value(i - 1)), words[i]);
    EXPECT_EQ(read(words[i]), Value(i - 1));
  }
  for (int beyond : {-1, words.Size()})
    EXPECT_NE(TextOfError<QORMfErrInternalError>([&] { write(Value(beyond)); }), "no error");
  EXPECT_NE(TextOfError<QORMfErrInternalError>([&] { read(""); }), "no error");
}

TEST(ConstraintWords, ValuesOfAttributes) {
  ExpectWords(Script::GetInternalCstMode, Script::GetExternalCstMode,
              {QORCstVal_Mode_Constrained, QORCstVal_Mode_Measured});
  ExpectWords(Script::GetInternalCstSide, Script::GetExternalCstSide,
              {QORCstVal_Side_Positive, QORCstVal_Side_Negative, QORCstVal_Side_Signed_FromValue,
               QORCstVal_Side_Signed_FromOppositeValue, QORCstVal_Side_Undefined});
  ExpectWords(Script::GetInternalCstDistConfig, Script::GetExternalCstDistConfig,
              {QORCstVal_Parallelism_NoParallel, QORCstVal_Parallelism_Parallel, QORCstVal_Parallelism_Same,
               QORCstVal_Parallelism_Opposite});
  const int statuses[] = {1, 0, 1, 2, 2, 3, 4, 5, 1};
  for (int status = 0; status < 9; ++status)
    EXPECT_EQ(Script::GetExternalCstStatus(QORCstStatus(status)), statuses[status]);
}
