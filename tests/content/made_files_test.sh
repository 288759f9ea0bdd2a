#!/usr/bin/env bash
# Making the data again: the player's edits stay, ours are renewed, and a failure is told.
# made_files_test.sh PROGRAM GAME_FOLDER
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
# The list: two names from before the checksums, and one whose file is no longer what was made.
sed "s,^$old\t.*,$old," "$data/.made_files" >.made_files
printf 'gone.txt\ngone_but_edited.txt\t1\n' >>.made_files
# Files outside of the folder: named by the list, and behind links. One folder was linked by the player.
mkdir ../outside
touch ../outside/{up,whole,linked}
mv midi ../outside/midi
ln -s ../outside ../outside/midi .
printf '%s\n' ../outside/up "$work/outside/whole" outside/linked >>.made_files
for file in $lost.new .made_files.new .made_files.part; do ln -s "$work/outside/${file##*/}" $file; done

"$make_content" "$content" . >../said
check "a lost file is made again" cmp $lost "$data/$lost"
check "an edited file stays" grep "# mine" $edited
check "so does what the designers have saved" cmp ../designed <(cksum $designed)
check "they are named" grep $edited ../said
check "an old file of ours is renewed" cmp $old "$data/$old"
check "one that is no longer made goes" test ! -e gone.txt
check "unless it was edited" test -e gone_but_edited.txt
check "nothing else counts as edited" test "$(wc -l <../said)" = 4
check "nothing is left aside" test -z "$(find . -name '*.new')"
check "nothing happens outside" test "$(ls -A ../outside | xargs)" = "linked midi up whole"
check "but in a folder that the player has linked" test -L midi -a midi/dock.mid -nt ../designed
check "a whole folder is left alone" "$make_content" "$(type -P false)" .

largest=galaxy/gal_db.txt
rm .made_files
(trap "" XFSZ; ulimit -f 8000; "$make_content" "$content" .) >/dev/null 2>../said # KB, as if the disk were full then
check "a full disk ends it with code 1" test $? = 1
check "after the file and the reason" grep "$largest.*too large" ../said
check "and costs no old file" cmp $largest "$data/$largest"
exit $failed
