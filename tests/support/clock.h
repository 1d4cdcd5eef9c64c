#pragma once

/// How many days the clock that all of the program reads is ahead of the system's. Each test starts with none.
inline int days_ahead;
