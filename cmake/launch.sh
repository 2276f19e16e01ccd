#!/bin/sh
# Compiles through ccache, but for precompiled headers: one that comes out of the cache may be older than what it includes.
case " $* " in
    *" -x c++-header "*) exec "$@" ;;
esac
exec ccache "$@"
