// The output of the kernel's diagnostics.
#include "NumKit/services/QORZRKOutput.h"

#include <gtest/gtest.h>

#include <iomanip>

TEST(Output, TextInMemory) {
  QORZRKOutput s(QORZRKOutput::Memory);
  QORString text;
  s << "ab" << 12 << zrksetw(5) << 42 << QORZRKOutput::SetFormat(4) << 0.5 << std::setw(3) << 'c';
  s << QORRawCollint{1, 2, 3} << QORRawColldouble{};
  s.Get(text);
  EXPECT_EQ(text, "ab12   42 0.5  c(1 2 3)()");
  s.Get(text);
  EXPECT_EQ(text, "");
  QORZRKOutput copy = s;
  copy << "lost";
  EXPECT_EQ(copy.str(), nullptr);
}

TEST(Output, StandardChannelsAreSilentUntilTraced) {
  testing::internal::CaptureStdout();
  QORZRKOutput::SetTraceMode(0);
  QORZRKOutput::_std_out << "unheard";
  EXPECT_STREQ(QORZRKOutput::PrintLine("a.cpp", 12), "");
  QORZRKOutput::SetTraceMode(1);
  QORZRKOutput::_std_out << "heard";
  QORZRKOutput::SetTraceMode(0);
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "heard");
}
