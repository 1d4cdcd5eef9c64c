#pragma once
// Compiled once for all libraries. The program's own headers stay out: they change.
#include <QtWidgets>
#include <boost/multiprecision/cpp_dec_float.hpp>
#include <functional>
#include <memory>
#include <optional>
#include <variant>
#include <vector>
