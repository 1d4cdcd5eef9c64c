#pragma once
// Money that moves between two accounts of the set.
#include "runtime/datawindow/datastore.h"

/// One transfer, retrieved by its number.
extern const definition account_transfer_row;

/// Writes the transfer and enters a receiving account that is new; a failure is a database_error and leaves
/// all as it was.
void save_account_transfer(datastore &transfer);
