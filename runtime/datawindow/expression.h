#pragma once
// The language of filters, computed fields and properties that follow the row:
//   string(rq,'yyyy-mm-dd')>='2026-01-01' and spmc like '%麦%'
//   if(sl<0, '负库存', '正常')      sum(je for all)      sum(je for group 1)
#include "runtime/value/value.h"
#include <memory>

class datastore;

class expression_error : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Where an expression is evaluated.
struct place {
    const datastore &rows;
    int row; // from 0
    int page = 1;
    int pages = 1;
};

class expression {
public:
    struct node {
        virtual ~node() = default;
        virtual value evaluate(const place &at) const = 0;
    };

    /// Names are the columns and computed fields of the rows, whatever their case.
    expression(const QString &text, const datastore &rows);

    value evaluate(const place &at) const { return root->evaluate(at); }
    /// False for null, and so for every comparison with null.
    bool holds(const place &at) const { return is_true(evaluate(at)); }
    static bool is_true(const value &v) { return v.real() != 0; }

private:
    std::shared_ptr<const node> root;
};

/// A text as a literal of the language, whatever an operator typed into it.
QString quoted(const QString &text);
