#pragma once
#include "runtime/value/number.h"

/// An amount as it is written out on bills: 负壹仟贰佰叁拾元伍角整. Rounded to 2 places; "" for null.
QString f_amount_words(const number &amount);
