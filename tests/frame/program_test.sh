#!/usr/bin/env bash
# Tests the program from outside: its real window, its exit codes, and its messages when something is missing.
# program_test.sh PROGRAM GAME_FOLDER
set -u
program=$1 data=$2 inspect=$1_inspect
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

check() { # check WHAT COMMAND...: the command must succeed
  local what=$1
  shift
  if "$@" >/dev/null 2>&1; then echo "ok      $game: $what"; else echo "FAILED  $game: $what"; fi
}

# ---- what all games here need
# new_game NAME: makes a new game folder with links to the game's data, and settings for a window of 800 x 600
new_game() {
  game=$1
  mkdir -p "$work/$game/user"
  cd "$work/$game" || exit 1
  local part
  for part in "$data"/*/; do
    case $(basename "$part") in user | snaps) ;; *) ln -s "$part" . ;; esac
  done
  words 1 800 600 32 1 0 0 0 512 256 512 512 512 512 512 -1 1 >user/video.sav
  echo TRACE >user/debug.txt
}
words() { # words NUMBER...: writes the numbers as settings files store them: 32 bits, the lowest byte first
  local word shift
  for word; do
    for shift in 0 8 16 24; do printf "\\x$(printf %02x $((word >> shift & 255)))"; done
  done
}
start() { # starts the game in the background; its messages go into the file "said"
  "$program" . 2>said &
  running=$!
}
draws_frames() { # waits until the game has drawn its first frame; fails if the game ends before
  local i
  for i in {1..600}; do
    grep -qs "Start Screen Render" trace_fl.txt && return 0
    kill -0 $running || return 1
    sleep 0.1
  done
  return 1
}
ends_with() { # ends_with CODE: waits up to a minute until the game ends; succeeds if it returned this code
  local i
  for i in {1..600}; do
    kill -0 $running || break
    sleep 0.1
  done
  kill -KILL $running
  wait $running
  [ $? = "$1" ]
}

# ---- the tests; they all run at the same time, each in the folder of a new game
no_display() {
  unset SDL_VIDEODRIVER DISPLAY WAYLAND_DISPLAY
  start
  check "the game ends with code 1" ends_with 1
  check "and says why" grep -i display said
}
foreign_folder() { # the game is started in a folder that isn't a game folder
  mkdir own && cd own || exit 1
  "$program" 2>../said
  check "the game ends with code 1" test $? = 1
  check "and says why" grep "Not a game folder" ../said
  check "and writes nothing there" test -z "$(ls -A)"
}
no_picture() { # the folder with the textures is missing
  rm textures
  start
  check "the game ends with code 1" ends_with 1
  check "and names the file" grep "textures/.*bmp" said
}
no_logs() { # the error log can't be written
  mkdir error_fl.txt # a read-only folder wouldn't stop the user root
  start
  sleep 3
  check "the game plays on" kill -TERM $running
  check "until it is told to stop" ends_with 0
  check "and says one line" test "$(wc -l <said)" = 1
}
fault() { # the game crashes; its log files are links, which it must not follow
  local file
  echo RECORD >>user/debug.txt
  for file in {error,warn,trace,diag_dump,diag}_fl.txt user/run.txt; do ln -s "$work/outside" $file; done
  start
  check "the game draws frames" draws_frames
  check "and writes no log through a link" test ! -e "$work/outside"
  kill -SEGV $running
  check "a fault ends it with code 1" ends_with 1
  [ "${SANITIZE:-}" = ON ] && return # these builds have no crash handler
  check "with one entry in the error log" test "$(grep -c "FUNCTION : DUMP" error_fl.txt)" = 1
  check "and the trace" grep "Start Screen Render" trace_fl.txt
}
crash_save() { # the game crashes in flight, and the next run loads what it saved
  [ "${SANITIZE:-}" = ON ] && return
  "$inspect" . save . 0 3 crash >saved
  check "a fault in flight leaves a save" test -s user/saves/CRASH*.sav
  "$inspect" . load LOAD 3 user/saves/CRASH*.sav >loaded
  check "which the next run loads" test "$(cut -f 1,4-13 loaded)" = "accepted	$(cut -f 1-10 saved)"
}
open_display() { # starts an X server with a virtual screen
  export SDL_VIDEODRIVER=x11
  Xvfb -displayfd 3 -screen 0 1024x768x24 3>display 2>/dev/null &
  server=$!
  local i
  for i in {1..100}; do [ -s display ] && break; sleep 0.1; done
  export DISPLAY=:$(cat display)
}
window() { # a real window, used with keys and mouse
  local server i id
  open_display
  start
  check "the game draws frames" draws_frames
  id=$(xdotool search --name '^GAME$')
  check "in a window of the size of the settings" test "$(xdotool getwindowgeometry "$id" | grep -c 800x600)" = 1
  xdotool key comma
  for i in {1..100}; do [ -s snaps/screen0.bmp ] && break; sleep 0.1; done
  check "a key takes a screenshot" test "$(stat -c %s snaps/screen0.bmp)" = $((54 + 800 * 600 * 3))
  xdotool key Escape mousemove --window "$id" 280 247 # the menu's QUIT
  sleep 0.5
  xdotool click 1
  check "the menu ends the game" ends_with 0
  check "without a word" test ! -s said
  kill $server
}

lines() { wc -l <user/run.txt; }
grows() { # succeeds if the recording of the player's input becomes longer, that is, if the game isn't waiting
  local i before
  before=$(lines)
  for i in {1..30}; do
    [ "$(lines)" -gt "$before" ] && return 0
    sleep 0.1
  done
  return 1
}
full_screen() { # the game waits while another window has the focus
  local server game_window i
  open_display
  words 1 800 600 32 1 0 0 0 512 256 512 512 512 512 512 -1 0 >user/video.sav
  echo RECORD >>user/debug.txt
  start
  check "the game draws frames" draws_frames
  check "and runs although no window has the focus" grows
  game_window=$(xdotool search --name '^GAME$')
  xdotool windowfocus "$game_window"
  sleep 1
  check "and also with the focus" grows
  xdotool windowfocus "$(xdotool search --maxdepth 0 '')"
  sleep 1
  check "it waits when the player changes to another window" eval '! grows'
  xdotool windowfocus "$game_window"
  check "until the player comes back" grows
  xdotool windowfocus "$(xdotool search --maxdepth 0 '')"
  sleep 1
  # More mouse movements than the queue of events can hold must not hide the request to end.
  for i in {1..35000}; do echo "mousemove 300 300 mousemove 310 300"; done | xdotool -
  kill -TERM $running
  check "and it ends when told to while it waits" ends_with 0
  kill $server
}

export SDL_VIDEODRIVER=offscreen
for name in no_display foreign_folder no_picture no_logs fault crash_save window full_screen; do
  (new_game $name; $name) >"$work/$name.txt" 2>/dev/null &
done
wait
cat "$work"/*.txt
! grep -q FAILED "$work"/*.txt
