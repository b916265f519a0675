// What nearly every test needs besides; compiled once.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
