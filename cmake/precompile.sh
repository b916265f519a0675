#!/bin/sh
# Compiles a header in advance, by the given command, and writes beside it the sum of all files that it holds. By that
# the compiler's cache knows it: the header itself names the folders of its checkout, so it would be another one in each.
set -e
"$@"
while [ $# -gt 1 ]; do
  case $1 in
    -MF) dependencies=$2 ;;
    -o) header=$2 ;;
  esac
  shift
done
sed -e 's/^[^ ]*: //' -e 's/\\$//' "$dependencies" | xargs cat | sha256sum >"$header.sum"
