#pragma once
#include <string>
#include <string_view>

namespace zk {

// How the tables write a source file: ".module.modules.ShopModule.ShopModule" for the path that ends with
// "zelk/module/modules/ShopModule/ShopModule.cpp".
std::string classPathOf(std::string_view sourceFile);

} // namespace zk
