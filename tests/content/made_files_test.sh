#!/usr/bin/env bash
# made_files_test.sh PROGRAM GAME_FOLDER: tests what happens when the game's data is made again. Files that the player
# has edited must stay, all others must be renewed, and failures must be reported.
set -u
content=$(dirname "$1")/corvane_content data=$2
make_content=$(cd "$(dirname "$0")/../../tools" && pwd)/make_content
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
failed=0
check() { # check WHAT COMMAND...: the command must succeed
  local what=$1
  shift
  if "$@" >/dev/null 2>&1; then echo "ok      $what"; else echo "FAILED  $what" && failed=1; fi
}

mkdir "$work/game" && cd "$work/game" || exit 1
cut -f1 "$data/.made_files" | (cd "$data" && xargs -d '\n' cp --parents -t "$work/game")
edited=galaxy/systems/hip_0.txt lost=textures/radar.bmp old=galaxy/city.txt
echo "# mine" >>$edited
designed="ship_temps/sdsh_Tern.temp animations/sdan_wing_fly1.anim"
for file in $designed; do printf mine | dd of="$file" bs=1 seek=40 conv=notrunc status=none; done
cksum $designed >../designed
rm $lost
echo "made long ago" | tee $old gone.txt >gone_but_edited.txt
# The list of made files also gets two names without a checksum, as old versions wrote them, and one whose checksum
# doesn't fit its file.
sed "s,^$old\t.*,$old," "$data/.made_files" >.made_files
printf 'gone.txt\ngone_but_edited.txt\t1\n' >>.made_files
# Files outside of the game folder must not be touched, even if the list names them or links lead to them. The only
# exception is a folder that the player has linked (midi).
mkdir ../outside
touch ../outside/{up,whole,linked}
mv midi ../outside/midi
ln -s ../outside ../outside/midi .
printf '%s\n' ../outside/up "$work/outside/whole" outside/linked >>.made_files
for file in $lost.new .made_files.new .made_files.part; do ln -s "$work/outside/${file##*/}" $file; done

"$make_content" "$content" . >../said
check "a lost file is made again" cmp $lost "$data/$lost"
check "an edited file stays" grep "# mine" $edited
check "files saved by the game's designers stay" cmp ../designed <(cksum $designed)
check "edited files are reported" grep $edited ../said
check "an old file that nobody has edited is renewed" cmp $old "$data/$old"
check "a file that is no longer made is deleted" test ! -e gone.txt
check "but stays if it was edited" test -e gone_but_edited.txt
check "no other files are reported as edited" test "$(wc -l <../said)" = 4
check "no temporary files are left" test -z "$(find . -name '*.new')"
check "files outside of the game folder stay" test "$(ls -A ../outside | xargs)" = "linked midi up whole"
check "files in a folder linked by the player are renewed" test -L midi -a midi/dock.mid -nt ../designed
check "nothing is made if no file is missing" "$make_content" "$(type -P false)" .

largest=galaxy/gal_db.txt
rm .made_files
(trap "" XFSZ; ulimit -f 8000; "$make_content" "$content" .) >/dev/null 2>../said # at most 8,000 KB a file, as if the disk were full
check "a full disk ends the program with code 1" test $? = 1
check "a full disk is reported with the file and the reason" grep "$largest.*too large" ../said
check "a full disk destroys no old file" cmp $largest "$data/$largest"
exit $failed
