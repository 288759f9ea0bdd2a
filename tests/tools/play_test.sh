#!/usr/bin/env bash
# Tests ./play, which builds the game if necessary and starts it. To be fast, it builds a tiny program in place of the
# game, in folders with unusual names, copies, links and moved folders.
set -u
unset SUDO_UID
top=$(cd "$(dirname "$0")/../.." && pwd)
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
cd "$work" || exit 1
failed=0
check() { # check WHAT COMMAND...: the command must succeed
  local what=$1
  shift
  if "$@" >/dev/null 2>&1; then echo "ok      $what"; else echo "FAILED  $what" && failed=1; fi
}

first="Tom's é 下 & Ann"
mkdir "$first" && cd "$first" || exit 1
cp -r "$top"/{play,tools,CMakeLists.txt,CMakePresets.json} .
mkdir -p data src/base content scenes inspect benchmarks
echo 'inline const char* word() { return __FILE__; }' >src/base/word.h
echo 'int unused;' | tee src/base/word.cpp >scenes/none.cpp
echo 'int main() {}' | tee inspect/none.cpp >benchmarks/none.cpp
cat >src/corvane.cpp <<'END'
#include <cstdio>
#include "base/word.h"
int main(int, char** folder) { printf("%s in %s\n", word(), folder[1]); }
END
cat >content/content.cpp <<'END'
#include <filesystem>
#include <fstream>
int main(int, char** folders) {
    std::filesystem::create_directories(std::string(folders[2]) + "/user/saves");
    std::ofstream(std::string(folders[2]) + "/.made_files");
}
END
cd ..

says() { # says WORD FOLDER: whether the program prints this word when it is started from this folder
  [ "$("$2/play" 2>&1 | tail -n 1)" = "$1 in $(realpath "$2")/game" ]
}
builds_nothing() { "$1/tools/build" play | grep "no work to do"; }

check "the first start builds and starts the program" says src/base/word.h "$first"
check "the next start builds nothing" builds_nothing "$first"
check "no program contains the folder's name" test "$(grep -c Ann "$first"/build/play/corvane*)" = \
  "$(printf '%s:0\n' "$first"/build/play/corvane{,_content})"
ln -s "$first" link
check "a start through a link builds nothing" builds_nothing link
cp -r "$first" copy
sed -i 's/__FILE__/"copied"/' copy/src/base/word.h
check "a copy of the folder builds its own changed files" says copied copy

on_terminal() { (cd "$1" && script -qec ./play /dev/null </dev/null | tr -d '\r'); }
game="copied in $(realpath copy)/game"
check "if nothing is built, nothing about building is shown" test "$(on_terminal copy)" = "$game"
touch copy/src/base/word.cpp
on_terminal copy >said
check "a build shows its progress on one line of the terminal" test "$(sed 's/.*Building/Building/' said)" = "Building: 100%
Making pictures, sounds and music ...
$game"
touch copy/src/base/word.cpp
check "without a terminal, a build is announced once" test "$(copy/play 2>&1)" = "Building, this takes minutes the first time ...
$game"
echo '#error "the whole error"' >copy/src/base/wrong.cpp
on_terminal copy >said
check "a failed build shows the compiler's error" grep 'error: #error "the whole error"' said
rm copy/src/base/wrong.cpp

mv copy moved
mkdir small && busybox --install -s small
for tools in "$PATH" "$PWD/small:$PATH"; do
  PATH=$tools PKG_CONFIG_LIBDIR=/ moved/play >said 2>&1
  check "a missing library is named" grep "failed. It needs the libraries sdl2" said
done
check "with the library, a moved folder works" says copied moved
if [ "$(id -u)" = 0 ]; then
  SUDO_UID=1000 moved/play >said 2>&1
  check "a user of sudo is told to start without it" grep "with sudo" said
fi
exit $failed
