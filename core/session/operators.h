#pragma once
// The operators: who there is, and how an edited list of them is stored.
#include <QStringList>

class datastore;

/// Writes the edited operators of the account set. Rights stay with an entry, whatever it is renamed to, and a new
/// entry has none. A name that is known from elsewhere comes with that name's password. A name that stands twice
/// is a database_error.
void save_operators(datastore &entries);

/// The number that an operator has in this account set or, if he is new to it, in another.
QString number_of_operator(const QString &empname);

QStringList all_operators(const QString &first);   // of all sets; `first` leads if he is one of them
QStringList colleagues_of(const QString &empname); // this name first, then the others of the chosen set
