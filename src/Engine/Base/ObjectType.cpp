/*
 * Keeps a process-wide table from names to type descriptions, which each ObjectType enters as it
 * is constructed.
 */
#include "Engine/Base/ObjectType.h"

#include <cxxabi.h>

namespace Engine
{
namespace
{
std::unordered_map<std::string_view, const ObjectType*>& Registry()
{
    // Built on first use, so that types registered during static initialization find it ready.
    static std::unordered_map<std::string_view, const ObjectType*> types;
    return types;
}
}

void ObjectType::Register() const
{
    if (!Registry().emplace(Desc.Name, this).second)
        throw std::logic_error(std::string("Two classes are registered as ") + Desc.Name);
}

const ObjectType* ObjectType::Named(std::string_view name)
{
    const auto found = Registry().find(name);
    return found == Registry().end() ? nullptr : found->second;
}

std::string ObjectType::NameOf(const std::type_info& info)
{
    // The demangler allocates with malloc, and returns null for a name it cannot read.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(info.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : info.name();
}
}
