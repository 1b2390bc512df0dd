#include "PartKernel/traces/QORMfTracerClassFacade.h"

#include <cstdio>
#include <fstream>
#include <map>
#include <memory>

#include "PartKernel/traces/QORMfTracerMethodFacadeBase.h"
#include "PartKernel/traces/QORMfTracerSettings.h"
#include "system/traces.h"

static constexpr size_t MOST_FILES = 1024, MOST_POINTS = 256;

// --- Reading a source ---

static std::ifstream OpenSource(const QORString& name) {
  std::vector<QORString> places{name};
  for (auto& folder : QORMfTracerSettings::Get().folders) places.push_back(folder + "/" + name);
  places.push_back(name);
  places.back().Replace(":\\JWR1\\", ":\\");  // the drive of the build tree
  for (auto& place : places)
    if (std::ifstream source(place.Characters()); source) return source;
  return std::ifstream(name.Characters());  // leaves the reason in errno
}

// Without leading blanks; control characters, letters beyond ASCII and the end of the line become blanks.
static std::string Cleaned(const std::string& line) {
  std::string cleaned;
  for (signed char character : line + "\n")
    if (character > ' ' || !cleaned.empty()) cleaned += character < ' ' ? ' ' : char(character);
  return cleaned;
}

// The switch of the channel that a line names: MFTRA_ID("name") description. Files that name the same one share it.
static const int* ChannelOf(const std::string& line) {
  static auto* switches = new std::map<std::string, int*>;
  std::string id = line, description;
  size_t open = line.find('('), close = line.find(')', open == line.npos ? open : open + 1);
  if (close != line.npos && close > open + 1) {
    id = line.substr(open + 1, close - open - 1);
    description = line.substr(close + 1, line.find('*', close) - close - 1);
  }
  auto [entry, isNew] = switches->try_emplace(id);
  if (isNew)
    traopen(id.c_str(), QORMfTracerSettings::Get().channelLevel, &entry->second, "STDERR", 1, description.c_str());
  return entry->second;
}

void QORMfTracerFileFacade::Scan(std::istream& source) {
  const int* channel = nullptr;
  std::string text, method;
  for (int line = 1; points.size() < MOST_POINTS && std::getline(source, text); ++line) {
    text = Cleaned(text);
    size_t macro = text.find("MFTRA");
    if (text.find("::") != text.npos) {
      method = text;
    } else if (macro != text.npos) {
      auto rest = std::string_view(text).substr(macro + 5);
      if (rest.starts_with("_ID(")) channel = ChannelOf(text);
      if (!rest.starts_with("(") && !rest.starts_with("_S(") && !rest.starts_with("CE(")) continue;
      if (method.empty()) method = shortName.Characters() + "@" + std::to_string(line);
      points.push_back(
          QORMfTracerMethodFacadeBase::Make(QORMfTracerSettings::Get().mode, std::exchange(method, ""), line));
    }
  }
  if (!channel) channel = ChannelOf("MFTRA_ID(\"MFDefault\")");
  for (auto* point : points) point->SetChannel(channel);
}

QORMfTracerFileFacade::QORMfTracerFileFacade(const char* name) : fullName(name) {
  const std::string& path = fullName.Characters();
  size_t slash = path.rfind('/');
  if (slash == path.npos) slash = path.rfind('\\');
  shortName = path.substr(slash + 1);

  if (std::ifstream source = OpenSource(fullName)) {
    Scan(source);
  } else {
    QORMfTrace::trace << "*** warning : ";
    std::perror(name);
  }
  const auto& settings = QORMfTracerSettings::Get();
  if (settings.mode)
    SetMode(settings.mode);
  else
    ApplyPattern(settings.pattern);
}

// --- The table of files ---

static std::vector<QORMfTracerFileFacade*>& Files() {
  static auto* files = new std::vector<QORMfTracerFileFacade*>;
  return *files;
}

const std::vector<QORMfTracerFileFacade*>& QORMfTracerFileFacade::Loaded() { return Files(); }

QORMfTracerFileFacade* QORMfTracerFileFacade::Load(const char* name) {
  auto* file = new QORMfTracerFileFacade(name);
  if (Files().size() < MOST_FILES)
    Files().push_back(file);
  else
    QORMfTrace::trace << "***ERROR*** file table overflow " << endl;
  return file;
}

QORMfTracerClassFacade* QORMfTracerClassFacade::LocateFile(const char* name) {
  for (auto* file : Files())
    if (file->GetName() == name) return file;
  return QORMfTracerFileFacade::Load(name);
}

int QORMfTracerClassFacade::GetNumberOfLoadedFiles() { return int(Files().size()); }

QORMfTracerClassFacade* QORMfTracerClassFacade::GetLoadedFileAt(int position) {
  return position >= 0 && position < GetNumberOfLoadedFiles() ? Files()[position] : nullptr;
}

// --- All trace points of a file ---

int QORMfTracerFileFacade::GetCounter() {
  int calls, sum;
  long squares;
  GetStatistics(&calls, &sum, &squares);
  return calls;
}

void QORMfTracerFileFacade::SetMode(int mode) {
  for (auto* point : points) point->Current()->SetMode(mode);
}

void QORMfTracerFileFacade::ApplyPattern(const QORString& pattern) {
  if (pattern.Characters().find_first_of("/\\") != std::string::npos)
    return SetMode(fullName.FindPosition(pattern) >= 0 ? QORMfTracer::AllLines : QORMfTracer::Counted);
  for (auto* point : points) point->Current()->ApplyPattern(pattern);
}

void QORMfTracerFileFacade::GetStatistics(int* calls, int* timeSum, long* timeSquares) {
  *calls = 0;
  *timeSum = 0;
  *timeSquares = 0;
  for (auto* point : points) {
    int pointCalls, sum;
    long squares;
    point->Current()->GetStatistics(&pointCalls, &sum, &squares);
    *calls += pointCalls;
    *timeSum += sum;
    *timeSquares += squares;
  }
}

QORMfTracer::MethodFacade* QORMfTracerFileFacade::GetMethodAt(int position) {
  if (position < 0 || position >= GetNumberOfMethods()) return nullptr;
  return points[position] = points[position]->Current();
}

QORMfTracer::MethodFacade* QORMfTracerFileFacade::PointAt(int line) {
  for (auto* point : points)
    if (point->GetLine() == line) return point;
  return QORMfTracerMethodFacadeBase::Make(QORMfTracerSettings::Get().mode, shortName, line);
}

void QORMfTracerFileFacade::WriteLines(QORMfTrace& symbols) const {
  for (auto* point : points) point->Current()->WriteLine(symbols);
}
