#pragma once

#include <QString>
#include <optional>

// What became of an operation that can fail: done, or a reason in French that a message can show.
class [[nodiscard]] Outcome
{
public:
    static Outcome done() { return Outcome(true, {}); }
    static Outcome failed(const QString &reason) { return Outcome(false, reason); }

    explicit operator bool() const { return m_ok; }
    const QString &reason() const { return m_reason; }

private:
    Outcome(bool ok, const QString &reason)
        : m_ok(ok)
        , m_reason(reason)
    {
    }

    bool m_ok;
    QString m_reason;
};

// The same with what the operation yields.
template <class T> class [[nodiscard]] Result
{
public:
    Result(T value)
        : m_value(std::move(value))
    {
    }
    static Result failed(const QString &reason)
    {
        Result result;
        result.m_reason = reason;
        return result;
    }

    explicit operator bool() const { return m_value.has_value(); }
    T &operator*() { return *m_value; }
    const T &operator*() const { return *m_value; }
    T *operator->() { return &*m_value; }
    const T *operator->() const { return &*m_value; }
    const QString &reason() const { return m_reason; }

private:
    Result() = default;

    std::optional<T> m_value;
    QString m_reason;
};
