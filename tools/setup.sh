# What ./play and ./check share: the packages that the game needs, the build, and the baking.
# The field lists need Boost 1.77 or later, which Debian 12 has beside its usual one.
boost=libboost-dev
grep -qs '^VERSION_CODENAME=bookworm' /etc/os-release && boost=libboost1.81-dev

packages=(build-essential cmake ninja-build ccache pkg-config libsdl2-dev libepoxy-dev libpng-dev libwebp-dev libbullet-dev
    librecast-dev libfreetype-dev libopenal-dev libvorbis-dev nlohmann-json3-dev "$boost" libcurl4-openssl-dev libfmt-dev libssl-dev
    librsvg2-dev libharfbuzz-dev libgtest-dev libgmock-dev libbenchmark-dev fonts-noto-cjk protobuf-compiler
    libgl1-mesa-dri libegl1 libgles2)

Say() { printf '\033[1m%s\033[0m\n' "$*"; }

missing=()
for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
done
Install() {
    local root=()
    [ "$(id -u)" = 0 ] || root=(sudo)
    "${root[@]}" apt-get update -q &&
        "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends "${missing[@]}"
}
if [ ${#missing[@]} -gt 0 ]; then
    mkdir -p build
    Say "Installing ${missing[*]}"
    if ! Install >build/setup.log 2>&1; then
        tail -n 5 build/setup.log
        Say "These packages are missing and could not be installed: ${missing[*]}"
        exit 1
    fi
fi

Build() {
    local preset=$1; shift
    [ -f "build/$preset/build.ninja" ] || { Say "Configuring"; cmake --preset "$preset" >/dev/null; }
    Say "Building ($preset)"
    cmake --build --preset "$preset" ${1:+--target "$@"}
}

Bake() {
    Say "Baking what has changed of the content"
    build/release/bake content build/content
}
