#!/bin/sh
# Compiles through ccache, but for precompiled headers: one that comes out of the cache may be older than what it includes.
# ccache knows each by the sum of all that went into it, since what the compiler makes of that differs from folder to folder.
case " $* " in
    *" -x c++-header "*) ;;
    *) exec ccache "$@" ;;
esac
"$@" || exit
for word; do
    case $last in
        -o) made=$word ;;
        -MF) read=$word ;;
    esac
    last=$word
done
sed 's/^.*: //; s/\\$//' "$read" | xargs cat | sed "s|$CCACHE_BASEDIR||" | sha256sum >"$made.sum"
