#pragma once
#include "runtime/window/dialogs.h"

/// Asks, and at Yes copies the database to the place of the settings and says where that is. False when
/// the operator wanted a backup and got none, or dismissed the question.
bool offer_backup(const QString &question, message_icon icon = message_icon::none);
