#include "PipeComm/tests/site.h"

static void Put(int number, XcoType type, const char* nature, const std::string& value) {
  EXPECT_EQ(xt0apui("PEER    ", "WORK    ", number, type, 0, nature, value.data(), int(value.size())), 0);
}

// "type nature value", or the status.
static std::string Get(int number, int room = 20) {
  char nature[8], value[20];
  int type = 0, size = 0;
  int status = Status(xt0aget, "PEER    ", "WORK    ", &number, &type, nullptr, nature, &room, value, &size);
  if (status != 0) return std::to_string(status);
  return std::to_string(type) + " " + std::string(nature, 8) + " " + std::string(value, size);
}

static const std::string fourArguments =
    "BXT0\3\0\0\0"
    "\xff\xff\xff\xff"
    "\x16\0\0\0"
    "\1\0\0\0"
    "FILEFILE"
    "/a\0\0"
    "\1\0\0\0"
    "\x19\0\0\0"
    "\1\0\0\0"
    "WORD    "
    "hello\0\0\0"
    "\2\0\0\0"
    "\x18\0\0\0"
    "\2\0\0\0"
    "COUNT   "
    "\1\2\0\0"
    "\3\0\0\0"
    "\x18\0\0\0"
    "\3\0\0\0"
    "BYTES   "
    "\0\1\2\3"
    "FXT0"s;

SITE_TEST(TypedMessages, HaveTheseBytes) {
  Wire peer = Wire::Called("PEER    ");
  auto sent = [&](int kind) { return Status(xt0msg, &kind, "PEER    ", "WORK    ") ? "failed" : peer.Waiting(); };
  EXPECT_EQ(sent(3), Segment("MS", "WORK    ", "BXT0\0\0\0\0FXT0"s));
  Put(3, XcoRaw, "BYTES   ", "\0\1\2\3"s);
  Put(1, XcoChar, "WORD    ", "hello");
  Put(2, XcoChar, "REPLACED", "by the next");
  xt0apui("PEER    ", "WORK    ", 2, XcoInt, 0, "COUNT   ", reinterpret_cast<void*>(513), 0);
  xt0fpui("PEER    ", "WORK    ", "/a", 2);
  EXPECT_EQ(sent(3), Segment("MS", "WORK    ", fourArguments));
  EXPECT_EQ(sent(3), Segment("MS", "WORK    ", fourArguments)) << "the table stays";
  EXPECT_EQ(sent(4), "");
  EXPECT_EQ(sent(7), "failed");
}

SITE_TEST(TypedMessages, AreTakenApart) {
  Wire peer = Wire::Called("PEER    ");
  int ofCallback = 1, highest = 0, status = 0;
  On("WORK    ", [&] {
    status = Status(xt0gmsg, &ofCallback, "PEER    ", "WORK    ", &highest);
    Status(xt0msg, &ofCallback, "PEER    ", "WORK    ");
  });
  Put(9, XcoChar, "DROPPED ", "by the next message that comes");
  peer.Send(Segment("MS", "WORK    ", fourArguments));
  Loop();
  EXPECT_EQ(std::pair(status, highest), std::pair(0, 3));
  EXPECT_EQ((Texts{Get(-1), Get(1), Get(2), Get(3), Get(4), Get(1, 4)}),
            (Texts{"1 FILEFILE /a", "1 WORD     hello", "2 COUNT    \1\2\0\0"s, "3 BYTES    \0\1\2\3"s, "-1", "-4"}));
  EXPECT_EQ(peer.Waiting(), Segment("AN", "WORK    ", "BXT0\0\0\0\0FXT0"s));

  peer.Send(Segment("MS", "WORK    ", "plain"));
  Loop();
  EXPECT_EQ(std::tuple(status, highest, Get(1), Get(2)), std::tuple(0, 1, "1          plain", "-1"));
}

SITE_TEST(TypedMessages, ThatAreMalformedEndTheConnection) {
  auto with = [](std::size_t at, const std::string& bytes) { return std::string(fourArguments).replace(at, 4, bytes); };
  int ofCallback = 1, highest = 0, status = 0;
  On("WORK    ", [&] { status = Status(xt0gmsg, &ofCallback, "PEER    ", "WORK    ", &highest); });
  for (const std::string& data :
       {"BXT0"s, fourArguments.substr(0, 40), with(12, "\0\0\0\0"s), with(12, "\xff\xff\xff\x7f"),
        with(16, "\2\0\0\0"s), with(fourArguments.size() - 4, "")}) {
    Wire peer = Wire::Called("PEER    ");
    peer.Send(Segment("MS", "WORK    ", data));
    Loop();
    EXPECT_EQ(std::pair(std::exchange(status, 0), Get(-1)), std::pair(-5, "-1"s)) << testing::PrintToString(data);
    EXPECT_TRUE(peer.IsClosed());
  }
}
