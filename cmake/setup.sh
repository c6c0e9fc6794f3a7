# Sourced by ./test and ./run: installs what packages.txt lists and this machine lacks.
missing=$(grep -v '^#' packages.txt | while read -r package; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || echo "$package"
done)
if [ -n "$missing" ]; then
    as_root=$([ "$(id -u)" = 0 ] || echo sudo)
    # A fresh machine may be updating itself, and apt-get waits for the locks of dpkg, but not for those of apt.
    apt_get() {
        for second in $(seq 300); do
            $as_root lslocks -n -o PATH | grep -q /apt/ || break
            [ "$second" -gt 1 ] || echo "Waiting until another program has done with apt."
            sleep 1
        done
        $as_root env DEBIAN_FRONTEND=noninteractive apt-get -q -o DPkg::Lock::Timeout=300 "$@"
    }
    apt_get update
    # shellcheck disable=SC2086
    apt_get install -y --no-install-recommends $missing
fi
