#include "runtime/datawindow/expression.h"

#include "runtime/datawindow/datastore.h"
#include "runtime/value/collation.h"
#include "runtime/value/exact_sum.h"
#include "runtime/value/format.h"
#include <QRegularExpression>

namespace {

using node = expression::node;
using operand = std::shared_ptr<const node>;

template<class F>
struct computed : node {
    explicit computed(F f) : f(std::move(f)) {}
    value evaluate(const place &at) const override { return f(at); }
    F f;
};

template<class F>
operand make(F f)
{
    return std::make_shared<computed<F>>(std::move(f));
}

/// Numbers compare as numbers, all else as texts. Nothing where one side is nothing.
value compared(const value &a, const value &b, auto holds)
{
    if (a.is_null() || b.is_null())
        return {};
    if (a.is_number() || b.is_number())
        return int(holds(a.real() < b.real() ? -1 : a.real() > b.real() ? 1 : 0));
    return int(holds(a.text().compare(b.text())));
}

bool like(QStringView text, QStringView pattern)
{
    // "_" is one character, "%" any number of them.
    for (; !pattern.isEmpty(); pattern = pattern.mid(1), text = text.mid(1)) {
        if (pattern.front() == '%') {
            const QStringView rest = pattern.mid(1);
            const QStringView word = rest.left(rest.indexOf('%'));
            if (rest.size() == word.size() + 1 && !word.contains('_'))
                return text.contains(word, Qt::CaseInsensitive);
            for (qsizetype from = 0; from <= text.size(); ++from)
                if (like(text.mid(from), rest))
                    return true;
            return false;
        }
        if (text.isEmpty() || (pattern.front() != '_' && pattern.front().toCaseFolded() != text.front().toCaseFolded()))
            return false;
    }
    return text.isEmpty();
}

enum class over { all, group };

struct range {
    int first, behind;
};

range rows_of(const place &at, over reach, int level)
{
    if (reach == over::all)
        return {0, at.rows.row_count()};
    return {at.rows.group_start(at.row, level), at.rows.group_end(at.row, level)};
}

class parser {
public:
    parser(const QString &text, const datastore &rows) : text(text), rows(rows) { next(); }

    operand whole()
    {
        operand result = either();
        if (!token.isEmpty())
            fail();
        return result;
    }

private:
    // Tokens: names, numbers, 'texts', operators.
    void next()
    {
        static const QRegularExpression pattern(
            R"(\s*((?:'(?:[^'~]|~.)*')|(?:"[^"]*")|\d+(?:\.\d+)?|\.\d+|[\p{L}_][\p{L}\p{N}_.]*|<>|<=|>=|[-+*/=<>(),]))",
            QRegularExpression::UseUnicodePropertiesOption);
        const auto match =
            pattern.match(text, at, QRegularExpression::NormalMatch, QRegularExpression::AnchorAtOffsetMatchOption);
        if (!match.hasMatch() && !QStringView(text).mid(at).trimmed().isEmpty())
            fail();
        token = match.captured(1);
        word = token.toLower();
        at = match.hasMatch() ? match.capturedEnd() : text.size();
    }

    [[noreturn]] void fail() const { throw expression_error(("cannot read: " + text).toStdString()); }

    bool take(const char *wanted)
    {
        if (word != QLatin1String(wanted))
            return false;
        next();
        return true;
    }

    void expect(const char *wanted)
    {
        if (!take(wanted))
            fail();
    }

    operand either()
    {
        operand left = both();
        while (take("or"))
            left = make([left, right = both()](const place &at) -> value {
                return int(expression::is_true(left->evaluate(at)) || expression::is_true(right->evaluate(at)));
            });
        return left;
    }

    operand both()
    {
        operand left = negation();
        while (take("and"))
            left = make([left, right = negation()](const place &at) -> value {
                return int(expression::is_true(left->evaluate(at)) && expression::is_true(right->evaluate(at)));
            });
        return left;
    }

    operand negation()
    {
        if (!take("not"))
            return comparison();
        return make(
            [inner = negation()](const place &at) -> value { return int(!expression::is_true(inner->evaluate(at))); });
    }

    operand comparison()
    {
        const operand left = sum();
        const auto against = [&](auto holds) {
            return make([left, right = sum(), holds](const place &at) {
                return compared(left->evaluate(at), right->evaluate(at), holds);
            });
        };
        if (take("="))
            return against([](int order) { return order == 0; });
        if (take("<>"))
            return against([](int order) { return order != 0; });
        if (take("<"))
            return against([](int order) { return order < 0; });
        if (take(">"))
            return against([](int order) { return order > 0; });
        if (take("<="))
            return against([](int order) { return order <= 0; });
        if (take(">="))
            return against([](int order) { return order >= 0; });
        if (take("like"))
            return make([left, right = sum()](const place &at) -> value {
                const value text = left->evaluate(at), pattern = right->evaluate(at);
                if (text.is_null() || pattern.is_null())
                    return {};
                return int(like(text.text(), pattern.text()));
            });
        return left;
    }

    operand arithmetic(operand left, operand right, auto combine)
    {
        return make([left, right, combine](const place &at) -> value {
            return combine(left->evaluate(at), right->evaluate(at));
        });
    }

    operand sum()
    {
        operand left = product();
        while (true) {
            if (take("+"))
                left = arithmetic(left, product(), [](const value &a, const value &b) -> value {
                    if (a.is_null() || b.is_null())
                        return {};
                    return a.is_text() || b.is_text() ? value(a.text() + b.text()) : value(a.num() + b.num());
                });
            else if (take("-"))
                left = arithmetic(left, product(),
                                  [](const value &a, const value &b) -> value { return a.num() - b.num(); });
            else
                return left;
        }
    }

    operand product()
    {
        operand left = factor();
        while (true) {
            if (take("*"))
                left = arithmetic(left, factor(),
                                  [](const value &a, const value &b) -> value { return a.num() * b.num(); });
            else if (take("/"))
                left = arithmetic(left, factor(),
                                  [](const value &a, const value &b) -> value { return a.num() / b.num(); });
            else
                return left;
        }
    }

    operand factor()
    {
        if (take("-"))
            return make([inner = factor()](const place &at) -> value { return -inner->evaluate(at).num(); });
        if (take("(")) {
            const operand inner = either();
            expect(")");
            return inner;
        }
        if (token.isEmpty())
            fail();
        if (token.front() == '\'' || token.front() == '"')
            return literal();
        if (token.front().isDigit() || token.front() == '.') {
            const value constant = number::parse(token);
            next();
            return make([constant](const place &) { return constant; });
        }
        if (!token.front().isLetter() && token.front() != '_')
            fail();
        const QString name = word;
        next();
        return word == "(" ? call(name) : column(name);
    }

    operand literal()
    {
        static const QRegularExpression escaped("~(.)");
        const value constant = token.mid(1, token.size() - 2).replace(escaped, "\\1");
        next();
        return make([constant](const place &) { return constant; });
    }

    operand column(const QString &name)
    {
        const int index = rows.column(name);
        if (index >= 0)
            return make([index](const place &at) { return at.rows.get(at.row, index); });
        const object *field = rows.shown().find(name);
        if (!field || field->kind != object_kind::computed)
            fail();
        return parser(field->text, rows).whole();
    }

    operand aggregate(const QString &name)
    {
        const operand inner = either();
        over reach = over::all;
        int level = 0;
        if (take("for")) {
            if (take("group")) {
                reach = over::group;
                level = token.toInt();
                next();
            } else {
                expect("all");
            }
        }
        expect(")");
        if (name == "sum" || name == "avg" || name == "count")
            return make([inner, name, reach, level](const place &at) -> value {
                exact_sum sum;
                for (auto [row, behind] = rows_of(at, reach, level); row < behind; ++row)
                    if (const value v = inner->evaluate({at.rows, row, at.page, at.pages}); !v.is_null())
                        sum.add(v.is_number() || name != "count" ? v.real() : 0);
                if (name == "count")
                    return sum.count();
                if (!sum.count())
                    return {};
                return name == "sum" ? number(sum.total()) : number(sum.total()) / number(sum.count());
            });
        if (name == "cumulativesum")
            return make([inner, reach, level](const place &at) -> value {
                exact_sum sum;
                for (int row = rows_of(at, reach, level).first; row <= at.row; ++row)
                    sum.add(inner->evaluate({at.rows, row, at.page, at.pages}).real());
                return sum.total();
            });
        const int sign = name == "max" ? 1 : -1;
        return make([inner, sign, reach, level](const place &at) -> value {
            value best;
            for (auto [row, behind] = rows_of(at, reach, level); row < behind; ++row) {
                const value v = inner->evaluate({at.rows, row, at.page, at.pages});
                const auto better = [sign](int order) { return order * sign > 0; };
                if (best.is_null() || expression::is_true(compared(v, best, better)))
                    best = v;
            }
            return best;
        });
    }

    operand call(const QString &name)
    {
        expect("(");
        static const QStringList aggregates{"sum", "avg", "count", "max", "min", "cumulativesum"};
        if (aggregates.contains(name))
            return aggregate(name);
        std::vector<operand> inputs;
        while (!take(")")) {
            inputs.push_back(either());
            if (word != ")")
                expect(",");
        }
        using function = value (*)(const place &, const std::vector<operand> &);
        static const QHash<QString, std::pair<size_t, function>> functions{
            {"if",
             {3,
              [](const place &at, const std::vector<operand> &in) {
                  return in[expression::is_true(in[0]->evaluate(at)) ? 1 : 2]->evaluate(at);
              }}},
            {"isnull",
             {1,
              [](const place &at, const std::vector<operand> &in) -> value {
                  return int(in[0]->evaluate(at).is_null());
              }}},
            {"string",
             {2,
              [](const place &at, const std::vector<operand> &in) -> value {
                  const value v = in[0]->evaluate(at);
                  return v.is_null() ? v : value(formatted(v, in[1]->evaluate(at).text()));
              }}},
            {"round",
             {2,
              [](const place &at, const std::vector<operand> &in) -> value {
                  return round(in[0]->evaluate(at).num(), in[1]->evaluate(at).integer());
              }}},
            {"abs",
             {1,
              [](const place &at, const std::vector<operand> &in) -> value { return abs(in[0]->evaluate(at).num()); }}},
            {"getrow", {0, [](const place &at, const std::vector<operand> &) -> value { return at.row + 1; }}},
            {"rowcount",
             {0, [](const place &at, const std::vector<operand> &) -> value { return at.rows.row_count(); }}},
            {"page", {0, [](const place &at, const std::vector<operand> &) -> value { return at.page; }}},
            {"pagecount", {0, [](const place &at, const std::vector<operand> &) -> value { return at.pages; }}},
        };
        const auto known = functions.find(name);
        if (known == functions.end() || known->first != inputs.size())
            fail();
        return make([run = known->second, inputs](const place &at) { return run(at, inputs); });
    }

    const QString text;
    const datastore &rows;
    qsizetype at = 0;
    QString token; // as written
    QString word;  // in lower case
};

}

expression::expression(const QString &text, const datastore &rows) : root(parser(text, rows).whole()) {}

QString quoted(const QString &text)
{
    QString escaped = text;
    escaped.replace('~', "~~").replace('\'', "~'");
    return '\'' + escaped + '\'';
}
