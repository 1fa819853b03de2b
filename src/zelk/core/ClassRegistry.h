#pragma once
#include "core/Processable.h"

#include <string_view>

namespace zk {

// Classes that are found by the path of their source file, with dots for the folders and one in front:
// ".module.modules.ShopModule.ShopModule". Two files may hold classes of one name. A class registers itself with
// ZK_CLASS(Name) in its source file.
class ClassRegistry {
public:
    using Make = Object* (*)();
    static void add(std::string_view sourceFile, Make make);
    // A new object of the class, or nothing when no file of that path holds one, or another kind of class.
    static Ref<Object> newInstance(std::string_view classPath);
    template <class T> static Ref<T> newInstance(std::string_view classPath) {
        return dynamic_cast<T*>(newInstance(classPath).get());
    }
    static bool has(std::string_view classPath);
};

struct ClassEntry {
    ClassEntry(std::string_view sourceFile, ClassRegistry::Make make) { ClassRegistry::add(sourceFile, make); }
};
#define ZK_CLASS(Class)                                                                                                \
    static const ::zk::ClassEntry classEntryOf##Class(__FILE__, []() -> ::zk::Object* { return new Class; });

} // namespace zk
