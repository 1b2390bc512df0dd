# Sourced by run, test and bench: installs what is missing, then configures and builds.
cd "$(dirname "${BASH_SOURCE[0]}")/.."

packages=(g++ cmake ninja-build ccache libgtest-dev libgmock-dev libbenchmark-dev libeigen3-dev
  libocct-foundation-dev libocct-modeling-data-dev libocct-modeling-algorithms-dev libocct-visualization-dev
  libfreetype-dev fonts-dejavu-core libjpeg62-turbo-dev libpng-dev libxcb1-dev qt6-base-dev locales)

is_installed() { dpkg-query -W -f='${Status}' "$1" 2>/dev/null | grep -q 'ok installed'; }

install_packages() {
  echo "Installing $*"
  apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "$@" >/dev/null
}

install_missing() {
  local missing=()
  for package in "${packages[@]}"; do
    is_installed "$package" || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  if [ "$(id -u)" -ne 0 ]; then
    echo "These packages are missing. Install them, then try again:" >&2
    echo "  sudo apt-get update && sudo apt-get install --no-install-recommends ${missing[*]}" >&2
    exit 1
  fi
  install_packages "${missing[@]}"
}

# Tests show their movies to an independent player. Without it those tests are skipped, and all others run.
install_player() {
  command -v ffmpeg >/dev/null && return
  [ "$(id -u)" -eq 0 ] && install_packages ffmpeg && return
  echo "ffmpeg is missing, so the tests that play movies are skipped. To have them:" >&2
  echo "  sudo apt-get update && sudo apt-get install --no-install-recommends ffmpeg" >&2
}

# build FOLDER [cmake options…] [-- targets…]
build() {
  local folder=build/$1 options=() targets=()
  shift
  while [ $# -gt 0 ] && [ "$1" != -- ]; do options+=("$1"); shift; done
  [ $# -gt 0 ] && shift && targets=("$@")
  # One that was moved or copied with its project is configured anew.
  local cache=$folder/CMakeCache.txt
  [ ! -f "$cache" ] || grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$(pwd -P)" "$cache" || options+=(--fresh)
  install_missing
  cmake -S . -B "$folder" -G Ninja "${options[@]}" >"$folder.log" 2>&1 || { cat "$folder.log" >&2; exit 1; }
  cmake --build "$folder" ${targets:+--target "${targets[@]}"}
}
mkdir -p build
