#!/usr/bin/env bash
# The program from outside: its real window, its exit codes, and what it says when something is missing.
# program_test.sh PROGRAM GAME_FOLDER
set -u
program=$1 data=$2
work=$(mktemp -d)
trap 'kill $display 2>/dev/null; rm -rf "$work"' EXIT
display= failed=0

check() { # check WHAT COMMAND...: the command must succeed
  local what=$1; shift
  if "$@" >/dev/null 2>&1; then echo "ok      $what"; else echo "FAILED  $what"; failed=1; fi
}
new_game() { # the game's data, with a player's folder of its own, in a window of 800 x 600
  game=$work/$1
  mkdir -p "$game/user"
  local part
  for part in "$data"/*/; do
    part=$(basename "$part")
    case $part in user | snaps) ;; *) ln -s "$data/$part" "$game/$part" ;; esac
  done
  words 1 800 600 32 1 0 0 0 512 256 512 512 512 512 512 -1 1 >"$game/user/video.sav"
  echo TRACE >"$game/user/debug.txt"
}
words() { # as the settings files hold them: 32 bits, the lowest byte first
  local word shift
  for word; do
    for shift in 0 8 16 24; do printf "\\x$(printf %02x $((word >> shift & 255)))"; done
  done
}
start() { # start [NAME=VALUE...]: runs it in the background
  env "$@" "$program" "$game" 2>"$game/said" &
  running=$!
}
draws_frames() { # waits for the first of them
  local i
  for i in {1..300}; do
    grep -qs "Start Screen Render" "$game/trace_fl.txt" && return 0
    kill -0 "$running" 2>/dev/null || return 1
    sleep 0.1
  done
  return 1
}
ends_with() { # ends_with CODE: the game has 20 seconds to end
  local code
  (sleep 20; kill -KILL "$running" 2>/dev/null) & local guard=$!
  wait "$running"; code=$?
  kill $guard 2>/dev/null
  [ "$code" = "$1" ]
}
says() { grep -q "$1" "$game/said"; }
logged() { [ "$(grep -c "$2" "$game/$1")" = "$3" ]; } # logged FILE TEXT TIMES

unset SDL_VIDEODRIVER DISPLAY WAYLAND_DISPLAY
new_game no_display
start
check "without a display the game ends with code 1" ends_with 1
check "and says why" says "isplay"

export SDL_VIDEODRIVER=offscreen
new_game no_picture
rm "$game/textures"
start
check "without its pictures the game ends with code 1" ends_with 1
check "and names the file" says "textures/.*bmp"

new_game no_logs
mkdir "$game/error_fl.txt" # for root every folder is writable
start
sleep 2
check "without log files the game plays on" kill -TERM $running
check "until it is told to stop" ends_with 0
check "and says one line" test "$(wc -l <"$game/said")" = 1

new_game fault
start
check "the game draws frames" draws_frames
kill -SEGV $running
if [ "${SANITIZE:-}" = ON ]; then # these builds have no crash handler
  wait $running
else
  check "a fault ends the game with code 1" ends_with 1
  check "with one entry in the error log" logged error_fl.txt "FUNCTION : DUMP" 1
  check "and the trace" logged trace_fl.txt "DUMP in second" 1
fi

# ---- a real window, keys and mouse
unset SDL_VIDEODRIVER
Xvfb -displayfd 3 -screen 0 1024x768x24 3>"$work/display" 2>/dev/null &
display=$!
for i in {1..100}; do [ -s "$work/display" ] && break; sleep 0.1; done
export DISPLAY=:$(cat "$work/display")

new_game window
start
check "the window opens" draws_frames
window=$(xdotool search --name '^GAME$')
check "in the size of the settings" test "$(xdotool getwindowgeometry "$window" | grep -c 800x600)" = 1
xdotool key space # only the view moves from here on
photograph() { # photograph X NUMBER: with the pointer there; the camera needs a moment to follow it
  xdotool mousemove --window "$window" "$1" 300
  sleep 0.7
  xdotool key comma
  local i
  for i in {1..50}; do [ -s "$game/snaps/screen$2.bmp" ] && return 0; sleep 0.1; done
  return 1
}
check "a key takes a screenshot" photograph 200 0
check "of the picture's size" test "$(stat -c %s "$game/snaps/screen0.bmp")" = $((54 + 800 * 600 * 3))
check "and another one" photograph 600 1
check "the mouse turns the view" eval '! cmp -s "$game"/snaps/screen[01].bmp'
xdotool key Escape
check "Escape ends the game" ends_with 0
check "without an error" logged error_fl.txt "Failed" 0
exit $failed
