// Words by which scenarios about movies fill the disk and ask an independent player.
#include <fcntl.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <vector>

#include "commands/scenarios/driver.h"
#include "system/files.h"

namespace {
using Words = qor::Driver::Words;

// What the program prints.
std::string Output(std::vector<std::string> arguments) {
  std::vector<char*> pointers;
  for (std::string& argument : arguments) pointers.push_back(argument.data());
  pointers.push_back(nullptr);
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) throw qor::ScriptError("the player does not start");
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
  pid_t player;
  int failed = posix_spawnp(&player, pointers[0], &actions, nullptr, pointers.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  close(ends[1]);
  std::string output;
  char part[65536];
  for (ssize_t count; !failed && (count = read(ends[0], part, sizeof part)) > 0;)
    output.append(part, std::size_t(count));
  close(ends[0]);
  if (failed) throw qor::ScriptError("the player does not start");
  int status = 0;
  waitpid(player, &status, 0);
  if (status != 0) throw qor::ScriptError("the player cannot read this");
  return output;
}

// The player also knows other sources than files, by how a name begins.
std::string AsFile(const std::string& name) { return "file:" + name; }

std::string DescribeMovie(qor::Driver&, const Words& words) {
  std::string told = Output({"ffprobe", "-v", "error", "-select_streams", "v:0", "-count_frames", "-show_entries",
                             "stream=width,height,r_frame_rate,nb_read_frames", "-of",
                             "default=noprint_wrappers=1:nokey=1", AsFile(words[0])});
  for (char& letter : told)
    if (letter == '\n') letter = ' ';
  return told.substr(0, told.find_last_not_of(' ') + 1);
}

// Rows from above, of red, green and blue.
struct Picture {
  int width = 0, height = 0, start = 0;
  std::string bytes;

  Picture(const std::string& file, int frame)
      : bytes(Output({"ffmpeg", "-nostdin", "-v", "error", "-i", AsFile(file), "-vf",
                      "select=eq(n\\," + std::to_string(frame) + ")", "-frames:v", "1", "-f", "image2pipe", "-c:v",
                      "ppm", "-"})) {
    if (std::sscanf(bytes.c_str(), "P6 %d %d 255%n", &width, &height, &start) != 2)
      throw qor::ScriptError(file + " has no such frame");
    ++start;
  }

  const unsigned char* Row(int y) const {
    return reinterpret_cast<const unsigned char*>(bytes.data()) + start + std::size_t(y) * width * 3;
  }
};

// How a frame, from 1, looks beside a picture. Where it is smaller, it shows the upper left part. Equal pictures need
// no player.
std::string CompareFrame(qor::Driver&, const Words& words) {
  const std::string bytes = qor::ReadFile(words[0].c_str());
  if (!bytes.empty() && bytes == qor::ReadFile(words[2].c_str())) return "same";
  Picture frame(words[0], int(qor::Driver::ReadNumber(words[1])) - 1), picture(words[2], 0);
  if (frame.width > picture.width || frame.height > picture.height) return "larger";
  constexpr int noticeable = 24;
  long different = 0, differing = 0;
  for (int y = 0; y < frame.height; ++y)
    for (int x = 0; x < frame.width * 3; ++x) {
      int difference = std::abs(frame.Row(y)[x] - picture.Row(y)[x]);
      different += difference > 0;
      differing += difference > noticeable;
    }
  return !different ? "same" : differing * 100 < long(frame.width) * frame.height * 3 ? "alike" : "other";
}

QOR_READING(movie, "file: its width, height, rate and number of frames, as a player sees them", DescribeMovie)
QOR_READING(shot, "movie number picture: whether this frame is the same, alike, or another", CompareFrame)
QOR_WORD(disk, "[bytes]: no file grows beyond this; without a number there is room again",
         [](qor::Driver&, const Words& words) {
           rlimit limit;
           getrlimit(RLIMIT_FSIZE, &limit);
           limit.rlim_cur = words.empty() ? limit.rlim_max : rlim_t(qor::Driver::ReadNumber(words[0]));
           setrlimit(RLIMIT_FSIZE, &limit);
         })
}  // namespace
