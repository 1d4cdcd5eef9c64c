/*
 * Turns the text of an expression into a tree of nodes that is then evaluated row by row. The
 * parser keeps one token in hand, and its functions return nodes that share ownership of their
 * operands, so evaluation walks from the root down. Column names become indexes while parsing, but
 * values are read from the datastore in the place given to evaluate. Unreadable text throws
 * expression_error before there is a tree. Aggregates also keep state: the results of their last
 * range.
 */
#include "runtime/datawindow/expression.h"

#include "runtime/datawindow/datastore.h"

#include "runtime/value/exact_sum.h"
#include "runtime/value/format.h"
#include <QRegularExpression>

namespace {

using node = expression::node;
using operand = std::shared_ptr<const node>;

// Wraps a lambda as a node; the operands it captures live as long as the node does.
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

/// Numbers compare as numbers, all else as texts. Null if either side is null.
value compared(const value &a, const value &b, auto holds)
{
    if (a.is_null() || b.is_null())
        return {};
    // One number among the two is enough. Two texts are ordered by character, so '10' comes before
    // '9', while the numbers 10 and 9 give 1.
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
            // With '%ab%' rest is 'ab%' and word is 'ab', so a plain search replaces the loop.
            // contains() would take an '_' literally, hence the second condition.
            if (rest.size() == word.size() + 1 && !word.contains('_'))
                return text.contains(word, Qt::CaseInsensitive);
            // Tries each tail of the text down to the empty one, so a closing '%' also matches
            // nothing: 'ab' like 'ab%' holds.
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

struct range {
    int first = 0, behind = 0;

    bool holds(int row) const { return row >= first && row < behind; }
};

/// sum(), max() and their like, over all rows (level 0) or the row's group. Every repaint and every printed row
/// asks for them, so the results of the last range are cached until the rows change.
class aggregate_node : public node {
public:
    aggregate_node(QString name, operand inner, int level)
        : name(std::move(name)), inner(std::move(inner)), level(level)
    {
    }

    value evaluate(const place &at) const override
    {
        // Level 0 has one range for all rows, so only a new version makes it stale. A group's
        // result is also replaced once the row leaves the cached group.
        if (version != at.rows.version() || (level > 0 && !cached.holds(at.row)))
            compute(at);
        if (name != u"cumulativesum")
            return result;
        // Indexed from the start of the range: in a group of rows 4 to 6, row 5 reads running[1].
        return cached.holds(at.row) ? running[size_t(at.row - cached.first)] : 0.0;
    }

private:
    range rows_of(const place &at) const
    {
        const range all{0, at.rows.row_count()};
        if (level == 0)
            return all;
        // Group bounds are asked only for a row that exists; otherwise the range is empty and a
        // sum over it is null.
        return all.holds(at.row) ? range{at.rows.group_start(at.row, level), at.rows.group_end(at.row, level)}
                                 : range{};
    }

    void compute(const place &at) const
    {
        // The range must be set before the loops below read it, and running emptied before
        // added_up appends to it.
        cached = rows_of(at);
        version = at.rows.version();
        running.clear();
        result = name == u"max" ? extreme(at, 1) : name == u"min" ? extreme(at, -1) : added_up(at);
    }

    value extreme(const place &at, int sign) const
    {
        value best;
        for (int row = cached.first; row < cached.behind; ++row) {
            const value v = inner->evaluate({at.rows, row, at.page, at.pages});
            // With sign -1 an order of -1 counts as better, which gives the minimum. Ties keep the
            // earlier value, and a null never replaces a value because its comparison counts as
            // false.
            const auto better = [sign](int order) { return order * sign > 0; };
            if (best.is_null() || expression::is_true(compared(v, best, better)))
                best = v;
        }
        return best;
    }

    value added_up(const place &at) const
    {
        const bool counts = name == u"count", runs = name == u"cumulativesum";
        exact_sum sum;
        for (int row = cached.first; row < cached.behind; ++row) {
            // Nulls enter neither sum nor count, so avg of 4, null and 8 is 12 / 2 = 6. For count
            // a 0 is added instead, so the value need not be a number.
            if (const value v = inner->evaluate({at.rows, row, at.page, at.pages}); !v.is_null())
                sum.add(counts ? 0 : v.real());
            // Pushed for null rows too, to keep one entry per row: 5, null, 3 gives 5, 5, 8.
            if (runs)
                running.push_back(sum.total());
        }
        if (counts)
            return sum.count();
        if (!sum.count())
            return {};
        return name == u"avg" ? number(sum.total()) / number(sum.count()) : number(sum.total());
    }

    const QString name;
    const operand inner;
    const int level;
    mutable std::optional<quint64> version;
    mutable range cached;
    mutable value result;
    mutable std::vector<double> running;
};

using operands = std::vector<operand>;

// Only the chosen branch is evaluated.
value if_of(const place &at, const operands &in)
{
    return in[expression::is_true(in[0]->evaluate(at)) ? 1 : 2]->evaluate(at);
}

value string_of(const place &at, const operands &in)
{
    const value v = in[0]->evaluate(at);
    return v.is_null() ? v : value(formatted(v, in[1]->evaluate(at).text()));
}

value round_of(const place &at, const operands &in)
{
    return round(in[0]->evaluate(at).num(), in[1]->evaluate(at).integer());
}

// The parser compares the number of arguments before it makes a call node, so run may index its
// operands unchecked.
struct function {
    const char *name;
    size_t arguments;
    value (*run)(const place &, const operands &);
};

// Names must be in lower case, because the parser looks them up by the lowered word.
constexpr function functions[] = {
    {"if", 3, if_of},
    {"string", 2, string_of},
    {"round", 2, round_of},
    {"isnull", 1, [](const place &at, const operands &in) { return value(int(in[0]->evaluate(at).is_null())); }},
    {"abs", 1, [](const place &at, const operands &in) { return value(abs(in[0]->evaluate(at).num())); }},
    {"getrow", 0, [](const place &at, const operands &) { return value(at.row + 1); }},
    {"rowcount", 0, [](const place &at, const operands &) { return value(at.rows.row_count()); }},
    {"page", 0, [](const place &at, const operands &) { return value(at.page); }},
    {"pagecount", 0, [](const place &at, const operands &) { return value(at.pages); }},
};

// "+" joins texts.
value added(const value &a, const value &b)
{
    if (a.is_null() || b.is_null())
        return {};
    return a.is_text() || b.is_text() ? value(a.text() + b.text()) : value(a.num() + b.num());
}

value subtracted(const value &a, const value &b) { return a.num() - b.num(); }
value multiplied(const value &a, const value &b) { return a.num() * b.num(); }
value divided(const value &a, const value &b) { return a.num() / b.num(); }

/// Recursive descent: one function for each level of precedence, from "or" down to a single factor.
class parser {
public:
    // Reads the first token at once: the parsing functions expect the current token in place and
    // leave behind the first one they don't use.
    parser(const QString &text, const datastore &rows) : text(text), rows(rows) { next(); }

    operand whole()
    {
        operand result = disjunction();
        if (!token.isEmpty())
            fail();
        return result;
    }

private:
    // Tokens: names, numbers, 'texts', operators.
    void next()
    {
        // Two-character operators stand before single ones, or '<=' would be read as '<' and '='.
        // In single quotes a ~ takes the next character with it, so ~' does not end the text.
        static const QRegularExpression pattern(
            R"(\s*((?:'(?:[^'~]|~.)*')|(?:"[^"]*")|\d+(?:\.\d+)?|\.\d+|[\p{L}_][\p{L}\p{N}_.]*|<>|<=|>=|[-+*/=<>(),]))",
            QRegularExpression::UseUnicodePropertiesOption);
        const auto match =
            pattern.match(text, at, QRegularExpression::NormalMatch, QRegularExpression::AnchorAtOffsetMatchOption);
        // Nothing matches at the end of the text either, so only a rest of more than blanks is an
        // error. The token is then empty.
        if (!match.hasMatch() && !QStringView(text).mid(at).trimmed().isEmpty())
            fail();
        token = match.captured(1);
        word = token.toLower();
        at = match.hasMatch() ? match.capturedEnd() : text.size();
    }

    [[noreturn]] void fail() const { throw expression_error(("cannot read: " + text).toStdString()); }

    bool take(const char *wanted)
    {
        // A text's token still has its quotes, so the literal 'or' is not taken for the operator.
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

    operand disjunction()
    {
        operand left = conjunction();
        // The lambda copies left before the assignment replaces it, so the tree so far becomes the
        // left operand. Null operands count as false, and the result is 0 or 1.
        while (take("or"))
            left = make([left, right = conjunction()](const place &at) -> value {
                return int(expression::is_true(left->evaluate(at)) || expression::is_true(right->evaluate(at)));
            });
        return left;
    }

    operand conjunction()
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
        // Binds more loosely than a comparison: 'not a = b' negates the whole of 'a = b', and
        // gives 1 if a is null.
        if (!take("not"))
            return comparison();
        return make(
            [inner = negation()](const place &at) -> value { return int(!expression::is_true(inner->evaluate(at))); });
    }

    operand comparison()
    {
        const operand left = sum();
        // Called after take has consumed the operator, so sum() reads the right-hand side.
        // Comparisons don't chain: the second '<' of 'a < b < c' is left over and refused.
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
        // Each product is folded into left before the next sign is read, so 10 - 4 - 3 is (10 - 4)
        // - 3 = 3.
        while (true) {
            if (take("+"))
                left = arithmetic(left, product(), added);
            else if (take("-"))
                left = arithmetic(left, product(), subtracted);
            else
                return left;
        }
    }

    operand product()
    {
        operand left = factor();
        while (true) {
            if (take("*"))
                left = arithmetic(left, factor(), multiplied);
            else if (take("/"))
                left = arithmetic(left, factor(), divided);
            else
                return left;
        }
    }

    operand factor()
    {
        if (take("-"))
            return make([inner = factor()](const place &at) -> value { return -inner->evaluate(at).num(); });
        if (take("(")) {
            const operand inner = disjunction();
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
        // next() has moved word to the token behind the name, which is why the name was copied
        // first.
        return word == "(" ? call(name) : column(name);
    }

    operand literal()
    {
        // Drops the ~ before an escaped character once the quotes are off: 'it~'s' becomes it's.
        static const QRegularExpression escaped("~(.)");
        const value constant = token.mid(1, token.size() - 2).replace(escaped, "\\1");
        next();
        return make([constant](const place &) { return constant; });
    }

    operand column(const QString &name)
    {
        // A column wins over a computed field of the same name. Only its index is kept, so
        // evaluate needs a datastore with the same column order.
        const int index = rows.column(name);
        if (index >= 0)
            return make([index](const place &at) { return at.rows.get(at.row, index); });
        const object *field = rows.shown().find(name);
        if (!field || field->kind != object_kind::computed)
            fail();
        // The field's own tree takes the place of its name, so evaluation never looks the field
        // up.
        return parser(field->text, rows).whole();
    }

    operand aggregate(const QString &name)
    {
        const operand inner = disjunction();
        int level = 0;
        if (take("for")) {
            if (take("group")) {
                // Without this clause the level stays 0, as with 'all'. toInt gives 0 for anything
                // but a whole number, which is refused like a level beyond the groups.
                level = token.toInt();
                if (level < 1 || level > int(rows.shown().groups.size()))
                    fail();
                next();
            } else {
                expect("all");
            }
        }
        expect(")");
        return std::make_shared<aggregate_node>(name, inner, level);
    }

    operand call(const QString &name)
    {
        expect("(");
        static const QStringList aggregates{"sum", "avg", "count", "max", "min", "cumulativesum"};
        if (aggregates.contains(name))
            return aggregate(name);
        operands inputs;
        // Accepts an empty list, as in getrow(). If the bracket is never closed, factor() fails on
        // the empty token and ends the loop.
        while (!take(")")) {
            inputs.push_back(disjunction());
            if (word != ")")
                expect(",");
        }
        const auto known = std::ranges::find_if(functions, [&](const function &each) { return name == each.name; });
        if (known == std::end(functions) || known->arguments != inputs.size())
            fail();
        return make([run = known->run, inputs](const place &at) { return run(at, inputs); });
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
    // The ~ must be doubled first, or those put before quotes would be doubled too. a'b becomes
    // 'a~'b', which literal() turns back.
    escaped.replace('~', "~~").replace('\'', "~'");
    return '\'' + escaped + '\'';
}
