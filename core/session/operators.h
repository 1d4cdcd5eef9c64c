#pragma once
#include "runtime/datawindow/datastore.h"

/// Writes the edited operators of the account set. Who is renamed keeps his rights and password, who is
/// deleted leaves no rights, and a name that is known from elsewhere comes with that name's password.
void save_operators(datastore &entries);

/// The number that an operator has in this account set or, if he is new to it, in another.
QString number_of_operator(const QString &empname);
