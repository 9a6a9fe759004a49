#include "Runtime/StringBuilderPool.h"

#include <vector>

namespace Game
{
namespace
{
constexpr size_t MostIdle = 10000;
constinit std::vector<std::string> idle;
}

StringBuilderPool::Loan StringBuilderPool::Get()
{
    if (idle.empty())
        return Loan({});
    std::string builder = std::move(idle.back());
    idle.pop_back();
    builder.clear();
    return Loan(std::move(builder));
}

StringBuilderPool::Loan::~Loan()
{
    if (idle.size() < MostIdle)
        idle.push_back(std::move(Builder));
}
}
