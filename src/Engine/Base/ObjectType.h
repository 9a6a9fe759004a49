#pragma once

// A component or asset that files can name and templates can copy:
//
//     class Lamp : public Component { OBJECT_TYPE(Lamp) ... private: float _range = 10; };
//     DESCRIBE_TYPE(Lamp, Component, FIELD(_range));

#include "Engine/Base/RecordDesc.h"

#include <memory>

namespace Engine
{
struct ObjectType
{
    template <class T>
    explicit ObjectType(std::type_identity<T>) : Desc(T::Desc), Info(typeid(T))
    {
        FieldsOf = [](Object& object) -> void* { return static_cast<T*>(&object); };
        if constexpr (requires { new T; })
            Create = []() -> Object* { return new T; };
        Register();
    }

    /// Null for a name that no class has.
    static const ObjectType* Named(std::string_view name);
    /// The readable name of any C++ type, for error texts.
    static std::string NameOf(const std::type_info& info);

    const RecordDesc& Desc;
    const std::type_info& Info;
    void* (*FieldsOf)(Object&) = nullptr;
    /// Null for an abstract class.
    Object* (*Create)() = nullptr;

private:
    void Register() const;
};
}

/// Stands in the body of a class that asset files can name. What follows it is public.
#define OBJECT_TYPE(Type)                                                                                              \
    RECORD(Type)                                                                                                       \
    static const ::Engine::ObjectType RegisteredType;                                                                  \
    const ::Engine::ObjectType* GetType() const override                                                               \
    {                                                                                                                  \
        return &RegisteredType;                                                                                        \
    }

/// Stands in the .cpp file of a class with an `OBJECT_TYPE`, in its namespace, and lists the fields that files can set.
#define DESCRIBE_TYPE(Type, Base, ...)                                                                                 \
    DESCRIBE_DERIVED(Type, Base, __VA_ARGS__);                                                                         \
    const ::Engine::ObjectType Type::RegisteredType                                                                    \
    {                                                                                                                  \
        std::type_identity<Type>()                                                                                     \
    }
