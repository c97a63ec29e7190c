#!/usr/bin/env bash
# Unpacks the armhf builds of the libraries in packages.txt into build/arm-sysroot/root. It keeps an apt state of its own
# there, so it needs no privileges and changes nothing of the machine's.
set -euo pipefail
cd "$(dirname "$0")/.."
state=$PWD/build/arm-sysroot
wanted=$(grep -E '^(lib.*-dev|nlohmann-json3-dev|zlib1g-dev|libegl-mesa0|libgl1-mesa-dri)$' packages.txt | grep -v '^libclang')
[ "$wanted" != "$(cat "$state/unpacked" 2>/dev/null)" ] || exit 0

mkdir -p "$state"/{lists/partial,cache/archives/partial,root}
touch "$state/status"
apt=(apt-get -q -o APT::Architecture=armhf -o APT::Architectures=armhf -o APT::Sandbox::User="$(id -un)"
  -o Dir::State::Lists="$state/lists" -o Dir::State::status="$state/status" -o Dir::Cache="$state/cache" -o Debug::NoLocking=1)
"${apt[@]}" update
"${apt[@]}" install -y --download-only --no-install-recommends libc6-dev libstdc++-12-dev $wanted
for package in "$state"/cache/archives/*.deb; do dpkg-deb --extract "$package" "$state/root"; done

# An absolute link would lead out to the machine's own files.
find "$state/root" -type l -lname '/*' | while read -r link; do
  ln -sfnr "$state/root$(readlink "$link")" "$link"
done
echo "$wanted" >"$state/unpacked"
