# What the commands at the root share: installing what is missing, and building a preset with all cores.

# need THING PACKAGE ...: makes sure that each thing, a command or an absolute path, is there; its Debian package
# brings it.
need() {
  local missing=() packages=() root=() said
  while [ $# -gt 0 ]; do
    command -v "$1" > /dev/null || [[ $1 == /* && -e $1 ]] || { missing+=("$1") packages+=("$2"); }
    shift 2
  done
  [ ${#missing[@]} -eq 0 ] && return
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  echo "installing ${packages[*]}"
  said=$({
    "${root[@]}" apt-get update &&
      "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${packages[@]}"
  } 2>&1 < /dev/null) && return
  printf '%s\n' "$(tail -n 5 <<< "$said")" "missing: ${missing[*]} (could not install ${packages[*]})" >&2
  exit 1
}

need_build_tools() {
  need g++-12 g++-12 cmake cmake ninja ninja-build javac openjdk-17-jdk-headless \
    /usr/include/gtest/gtest.h libgtest-dev /usr/include/benchmark/benchmark.h libbenchmark-dev
}

# build PRESET [OPTION-OF-CMAKE...] [-- TARGET...]
build() {
  local preset=$1 options=() said
  shift
  while [ $# -gt 0 ] && [ "$1" != -- ]; do
    options+=("$1")
    shift
  done
  [ $# -gt 0 ] && shift
  if command -v ccache > /dev/null; then
    options+=(-DCMAKE_CXX_COMPILER_LAUNCHER=ccache)
    export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=true  # so that another checkout finds what this one compiled
  fi
  said=$(cmake --preset "$preset" "${options[@]}" 2>&1) || { echo "$said"; exit 1; }
  ninja -C "build/$preset" --quiet "$@"
}
