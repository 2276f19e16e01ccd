#!/bin/sh
# Compiles through ccache, but for precompiled headers: one that comes out of the cache may be older than what it includes.
# ccache knows each by the sum of all that went into it, since what the compiler makes of that differs from folder to folder.
case " $* " in
    *" -x c++-header "*) ;;
    *) exec ccache "$@" ;;
esac
for word; do
    case $last in
        -o) made=$word ;;
        -MF) list=$word ;;
    esac
    last=$word
    [ "$word" = "-I$CCACHE_BASEDIR" ] && word=-I$(realpath --relative-to=. "$CCACHE_BASEDIR")    # as ccache names it
    shift
    set -- "$@" "$word"
done
touch "$made.sum"
"$@" || exit
saved=$(find "$CCACHE_BASEDIR" -name '*.h' -newer "$made.sum")               # meanwhile: who knows which text was read
{ sed 's/^.*: //; s/\\$//' "$list" | xargs cat; [ -z "$saved" ] || cat "$made"; } | sha256sum >"$made.sum"
