#include <gtest/gtest.h>

#include "PartKernel/errors/QORMfErrUpdate.h"

static std::string MessageOf(QORError* error, unsigned* count = nullptr) {
  const QORErrDsc* table = nullptr;
  unsigned entries = 0;
  error->GetErrorTable(count ? count : &entries, &table);
  std::string text = std::string(error->GetKey()) + "|" + error->GetTitleText().ToUtf8() + "|" +
                     error->GetMessageText().ToUtf8() + "|" + static_cast<QORMfError*>(error)->ErrorString().ToUtf8();
  Flush(error);
  return text;
}

TEST(ModelerErrors, ReadTheirTextsAndParameters) {
  unsigned entries = 0;
  EXPECT_EQ(MessageOf(new QORMfErrOutOfRange("nCard", 5, 1, 3), &entries),
            "MfErrOutOfRange|Out Of Range|the variable is out of range.|nCard = 5 not in [1...3]");
  EXPECT_EQ(entries, 3u);
  EXPECT_EQ(MessageOf(new QORMfErrOutOfRange("ratio", 0.5, 1., 2.)),
            "MfErrOutOfRange|Out Of Range|the variable is out of range.|ratio = 0.5 not in [1...2]");
  EXPECT_EQ(MessageOf(new QORMfErrQorgeoError(12, "Pad")),
            "MfErrQorgeoError|Qorgeo Error n 12|Qorgeo Error n 12 in Mechanical Modeler| QORGEO Error 12 in Pad");
  EXPECT_EQ(MessageOf(new QORMfErrUpdateCycle, &entries),
            "MfErrUpdateCycle|Feature implied in an Update Cycle|Feature implied in an Update Cycle.|");
  EXPECT_EQ(entries, 2u);

  auto* second = new QORMfErrOutOfRange(0x20003);  // of three descriptors, with reals
  second->SetParameters(4, "u", 0.5, 1., 2.);
  EXPECT_EQ(MessageOf(second), "|Out Of Range|the index u is equal 0.5 and not in [ 1 ... 2 ].|");
}

TEST(ModelerErrors, AreCaughtByTheirBases) {
  QORError* error = qor::Guard([] { qor::Raise(new QORMfErrInvalidBRepLabelKO("lost")); });
  ASSERT_TRUE(error);
  for (const char* base : {"QORMfErrInvalidBRepLabelKO", "QORMfErrInvalidBRepFeature", "QORMfErrInvalidFeature",
                           "QORMfErrInvalidElement", "QORMfError", "QORInternalError"})
    EXPECT_TRUE(error->IsAKindOf(base)) << base;
  EXPECT_FALSE(error->IsAKindOf("QORMfErrInvalidBRepObject"));
  QORError* copy = error->CloneSelf();
  EXPECT_STREQ(copy->IsA(), error->IsA());
  Flush(copy);
  Flush(error);
}
