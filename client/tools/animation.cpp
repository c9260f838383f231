#include "client/tools/animation.h"
#include "client/base/helpers.h"
#include <array>
#include <numbers>
#include <span>
#include <variant>

namespace {

using Scope = Animation::Scope;
using Value = std::variant<double, bool>;
using Expression = std::function<Value(Scope&)>;
using Result = std::optional<Value>;
using Statement = std::function<Result(Scope&)>; // the value of a "return" that it came to

// What ends the reading, and what ends a frame's run.
struct Mistake {};
struct Failure {};

double number(const Value& value) {
    if (const double* n = std::get_if<double>(&value)) return *n;
    throw Failure();
}
bool isTrue(const Value& value) {
    const bool* truth = std::get_if<bool>(&value);
    return !truth || *truth;
}

// ---- What is called

using Arguments = std::span<const double>;
struct Function {
    std::string_view name;
    size_t fewest, most;
    double (*call)(Arguments a);
};

double randomOf(Arguments a) {
    constexpr size_t steps = 1 << 30;
    if (a.empty()) return double(table::randomPlace(steps)) / double(steps);
    const double low = a.size() == 2 ? std::ceil(a[0]) : 1, high = std::floor(a.back());
    if (!(low <= high) || high - low >= double(steps)) throw Failure();
    return low + double(table::randomPlace(size_t(high - low) + 1));
}

constexpr size_t any = 1000;
constexpr Function functions[] = {
    {"abs", 1, 1, [](Arguments a) { return std::fabs(a[0]); }},
    {"acos", 1, 1, [](Arguments a) { return std::acos(a[0]); }},
    {"asin", 1, 1, [](Arguments a) { return std::asin(a[0]); }},
    {"atan", 1, 1, [](Arguments a) { return std::atan(a[0]); }},
    {"atan2", 2, 2, [](Arguments a) { return std::atan2(a[0], a[1]); }},
    {"ceil", 1, 1, [](Arguments a) { return std::ceil(a[0]); }},
    {"cos", 1, 1, [](Arguments a) { return std::cos(a[0]); }},
    {"cosh", 1, 1, [](Arguments a) { return std::cosh(a[0]); }},
    {"deg", 1, 1, [](Arguments a) { return a[0] * 180 / std::numbers::pi; }},
    {"exp", 1, 1, [](Arguments a) { return std::exp(a[0]); }},
    {"floor", 1, 1, [](Arguments a) { return std::floor(a[0]); }},
    {"fmod", 2, 2, [](Arguments a) { return std::fmod(a[0], a[1]); }},
    {"log", 1, 1, [](Arguments a) { return std::log(a[0]); }},
    {"log10", 1, 1, [](Arguments a) { return std::log10(a[0]); }},
    {"max", 1, any, [](Arguments a) { return *std::ranges::max_element(a); }},
    {"min", 1, any, [](Arguments a) { return *std::ranges::min_element(a); }},
    {"pow", 2, 2, [](Arguments a) { return std::pow(a[0], a[1]); }},
    {"rad", 1, 1, [](Arguments a) { return a[0] * std::numbers::pi / 180; }},
    {"sin", 1, 1, [](Arguments a) { return std::sin(a[0]); }},
    {"sinh", 1, 1, [](Arguments a) { return std::sinh(a[0]); }},
    {"sqrt", 1, 1, [](Arguments a) { return std::sqrt(a[0]); }},
    {"tan", 1, 1, [](Arguments a) { return std::tan(a[0]); }},
    {"tanh", 1, 1, [](Arguments a) { return std::tanh(a[0]); }},
    {"random", 0, 2, randomOf},
    {"round", 1, 1, [](Arguments a) { return math::round(a[0]); }},
    {"clamp", 3, 3, [](Arguments a) { return math::clamp(a[0], a[1], a[2]); }},
};

struct Field {
    std::string_view name;
    Vector3Base Scope::*of;
    double Vector3Base::*axis;
};
constexpr Field fields[] = {
    {"entity.pos.x", &Scope::pos, &Vector3Base::x},   {"entity.pos.y", &Scope::pos, &Vector3Base::y},
    {"entity.pos.z", &Scope::pos, &Vector3Base::z},   {"entity.size.x", &Scope::size, &Vector3Base::x},
    {"entity.size.y", &Scope::size, &Vector3Base::y}, {"entity.size.z", &Scope::size, &Vector3Base::z},
};

// ---- Operators

struct Operator {
    std::string_view sign;
    Value (*apply)(const Value& a, const Value& b);
};
constexpr Operator comparisons[] = {
    {"==", [](const Value& a, const Value& b) -> Value { return a == b; }},
    {"~=", [](const Value& a, const Value& b) -> Value { return a != b; }},
    {"<=", [](const Value& a, const Value& b) -> Value { return number(a) <= number(b); }},
    {">=", [](const Value& a, const Value& b) -> Value { return number(a) >= number(b); }},
    {"<", [](const Value& a, const Value& b) -> Value { return number(a) < number(b); }},
    {">", [](const Value& a, const Value& b) -> Value { return number(a) > number(b); }},
};
constexpr Operator sums[] = {
    {"+", [](const Value& a, const Value& b) -> Value { return number(a) + number(b); }},
    {"-", [](const Value& a, const Value& b) -> Value { return number(a) - number(b); }},
};
constexpr Operator products[] = {
    {"*", [](const Value& a, const Value& b) -> Value { return number(a) * number(b); }},
    {"/", [](const Value& a, const Value& b) -> Value { return number(a) / number(b); }},
    {"%",
     [](const Value& a, const Value& b) -> Value {
         const double x = number(a), y = number(b);
         return x - std::floor(x / y) * y;
     }},
};

// ---- Reading

bool isOfName(char c) { return isLetterOrDigit(c) || c == '.'; }

class Reader {
    std::string_view text;
    std::string_view token; // the next one; empty at the end
    int depth = 0, length = 0;

    // Neither may grow so far that running it would take the game with it.
    struct Deeper {
        int& depth;
        explicit Deeper(int& depth) : depth(depth) {
            if (++depth > 60) throw Mistake();
        }
        ~Deeper() { --depth; }
    };

    void next() {
        if (++length > 1000) throw Mistake();
        text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
        size_t end = 0;
        if (text.empty()) {
        } else if (isDigit(text[0]) || (text[0] == '.' && text.size() > 1 && isDigit(text[1]))) {
            while (end < text.size() && (isOfName(text[end]) || ((text[end] == '+' || text[end] == '-') &&
                                                                 (text[end - 1] == 'e' || text[end - 1] == 'E'))))
                ++end;
        } else if (isOfName(text[0])) {
            while (end < text.size() && isOfName(text[end])) ++end;
        } else
            end = text.size() > 1 && text[1] == '=' && std::string_view("=~<>").find(text[0]) != text.npos ? 2 : 1;
        token = text.substr(0, end);
        text.remove_prefix(end);
    }
    bool take(std::string_view wanted) {
        if (token != wanted) return false;
        next();
        return true;
    }
    void expect(std::string_view wanted) {
        if (!take(wanted)) throw Mistake();
    }

    Expression call(std::string_view name) {
        const auto function = std::ranges::find(functions, name, &Function::name);
        if (function == std::end(functions)) throw Mistake();
        std::vector<Expression> arguments;
        expect("(");
        if (!take(")")) {
            do arguments.push_back(expression());
            while (take(","));
            expect(")");
        }
        return [function, arguments](Scope& scope) -> Value {
            std::vector<double> values;
            for (const Expression& argument : arguments) values.push_back(number(argument(scope)));
            if (values.size() < function->fewest || values.size() > function->most) throw Failure();
            return function->call(values);
        };
    }

    Expression operand() {
        const std::string_view word = token;
        next();
        if (word == "(") {
            Expression inner = expression();
            expect(")");
            return inner;
        }
        if (!word.empty() && (isDigit(word[0]) || word[0] == '.')) {
            const auto value = parseNumber(word);
            if (!value || word.find_first_not_of("0123456789.eE+-") != word.npos) throw Mistake();
            return [value = *value](Scope&) -> Value { return value; };
        }
        if (word == "X") return [](Scope& scope) -> Value { return scope.X; };
        if (word == "math.pi") return [](Scope&) -> Value { return std::numbers::pi; };
        if (word == "math.huge") return [](Scope&) -> Value { return HUGE_VAL; };
        if (word.starts_with("math.")) return call(word.substr(5));
        const auto field = std::ranges::find(fields, word, &Field::name);
        if (field == std::end(fields)) throw Mistake();
        return [field](Scope& scope) -> Value { return scope.*field->of.*field->axis; };
    }
    Expression power() {
        Expression base = operand();
        if (!take("^")) return base;
        return [base, exponent = prefixed()](Scope& scope) -> Value {
            const double b = number(base(scope));
            return std::pow(b, number(exponent(scope)));
        };
    }
    Expression prefixed() {
        const Deeper deeper(depth);
        if (take("-")) return [inner = prefixed()](Scope& scope) -> Value { return -number(inner(scope)); };
        if (take("not")) return [inner = prefixed()](Scope& scope) -> Value { return !isTrue(inner(scope)); };
        return power();
    }

    using Level = Expression (Reader::*)();
    // Operators of one rank, from the left to the right.
    Expression chain(std::span<const Operator> operators, Level operandOf) {
        struct Link {
            const Operator* op;
            Expression right;
        };
        Expression first = (this->*operandOf)();
        std::vector<Link> links;
        for (;;) {
            const auto op = std::ranges::find(operators, token, &Operator::sign);
            if (op == operators.end()) break;
            next();
            links.push_back({&*op, (this->*operandOf)()});
        }
        if (links.empty()) return first;
        return [first, links](Scope& scope) {
            Value value = first(scope);
            for (const Link& link : links) value = link.op->apply(value, link.right(scope));
            return value;
        };
    }
    Expression product() { return chain(products, &Reader::prefixed); }
    Expression sum() { return chain(sums, &Reader::product); }
    Expression comparison() { return chain(comparisons, &Reader::sum); }
    // "and" ends with the first value that is false, "or" with the first that isn't.
    Expression choice(std::string_view word, bool endsWith, Level operandOf) {
        std::vector<Expression> choices = {(this->*operandOf)()};
        while (take(word)) choices.push_back((this->*operandOf)());
        if (choices.size() == 1) return choices[0];
        return [choices, endsWith](Scope& scope) {
            Value value;
            for (const Expression& one : choices)
                if (isTrue(value = one(scope)) == endsWith) break;
            return value;
        };
    }
    Expression conjunction() { return choice("and", false, &Reader::comparison); }
    Expression expression() {
        const Deeper deeper(depth);
        return choice("or", true, &Reader::conjunction);
    }

    Statement condition() {
        struct Branch {
            Expression when;
            Statement then;
        };
        std::vector<Branch> branches;
        do {
            Expression when = expression();
            expect("then");
            branches.push_back({when, block()});
        } while (take("elseif"));
        const Statement otherwise = take("else") ? block() : [](Scope&) { return Result(); };
        expect("end");
        return [branches, otherwise](Scope& scope) {
            for (const Branch& branch : branches)
                if (isTrue(branch.when(scope))) return branch.then(scope);
            return otherwise(scope);
        };
    }
    bool atBlocksEnd() const { return token.empty() || token == "end" || token == "else" || token == "elseif"; }

public:
    explicit Reader(std::string_view text) : text(text) { next(); }

    Statement block() {
        const Deeper deeper(depth);
        std::vector<Statement> statements;
        while (!atBlocksEnd()) {
            const bool isLast = token == "return";
            if (take("X")) {
                expect("=");
                statements.push_back([value = expression()](Scope& scope) {
                    scope.X = number(value(scope));
                    return Result();
                });
            } else if (take("return"))
                statements.push_back([value = expression()](Scope& scope) { return Result(value(scope)); });
            else {
                expect("if");
                statements.push_back(condition());
            }
            take(";");
            if (isLast && !atBlocksEnd()) throw Mistake();
        }
        return [statements](Scope& scope) {
            for (const Statement& statement : statements)
                if (const Result result = statement(scope)) return result;
            return Result();
        };
    }
    void end() const {
        if (!token.empty()) throw Mistake();
    }
};

std::optional<double> numberIn(const Result& result) {
    if (!result) return {};
    const double* n = std::get_if<double>(&*result);
    return n && std::isfinite(*n) ? *n : 0;
}
}

std::optional<Animation> Animation::read(std::string_view text) {
    try {
        Reader reader(text);
        const Statement program = reader.block();
        reader.end();
        Animation animation;
        animation.code = [program](Scope& scope) -> std::optional<double> {
            try {
                return numberIn(program(scope));
            } catch (const Failure&) {
                return 0;
            }
        };
        return animation;
    } catch (const Mistake&) {
        return {};
    }
}
std::optional<double> Animation::run(Scope& scope) const { return code(scope); }
