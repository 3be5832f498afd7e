# What the other scripts share: the system packages, and an up-to-date build.
# GALLEONIX_PRESET picks another of CMakePresets.json than "release".

set -euo pipefail

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
preset=${GALLEONIX_PRESET:-release}
build=$root/build/$preset
extra_packages=()

missing_packages() {
  local installed package
  installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p')
  while read -r package; do
    # Node.js is often installed by other means.
    [[ $package == npm ]] && command -v npm >/dev/null && continue
    grep -qxF "$package" <<<"$installed" || echo "$package"
  done < <(printf '%s\n' $(<"$root/scripts/packages.txt") "${extra_packages[@]}")
}

install_packages() {
  if ! command -v dpkg-query >/dev/null; then
    echo "This is not Debian: assuming that the equivalents of scripts/packages.txt are installed." >&2
    return
  fi
  local missing as_root=()
  mapfile -t missing < <(missing_packages)
  ((${#missing[@]})) || return 0
  ((EUID == 0)) || as_root=(sudo)
  echo "Installing: ${missing[*]}" >&2
  "${as_root[@]}" apt-get update -qq >&2
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >&2
}

# Builds the given targets, or everything. All output goes to standard error.
build_targets() {
  install_packages </dev/null
  if [[ ! -f $build/build.ninja ]]; then
    (cd "$root" && cmake --preset "$preset" -DGALLEONIX_WERROR="${GALLEONIX_WERROR:-OFF}") >&2
  fi
  ninja -C "$build" "$@" </dev/null >&2
}
