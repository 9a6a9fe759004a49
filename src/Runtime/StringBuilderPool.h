#pragma once

#include <string>

namespace Game
{
/// Lends strings that keep their memory from use to use, for text that is built every frame. Main loop only.
class StringBuilderPool
{
public:
    /// Gives its string back when it ends.
    class Loan
    {
    public:
        Loan(const Loan&) = delete;
        Loan& operator=(const Loan&) = delete;
        ~Loan();

        std::string Builder;

    private:
        friend class StringBuilderPool;
        explicit Loan(std::string builder) : Builder(std::move(builder)) {}
    };

    /// An empty string: the one given back last, or a new one.
    static Loan Get();
};
}
