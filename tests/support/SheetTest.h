/*
 * Gives a test a node in the middle of the frame layer to build on. stage() keeps the sheet that
 * is there, while sheet() discards it with all it holds and begins anew. One of them must run
 * before caption().
 */
#pragma once
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "module/LayerManager.h"
#include "module/util/Palette.h"
#include "support/PlayerTest.h"

namespace zk {

// Something to place widgets on, its origin in the middle of the screen.
class SheetTest : public PlayerTest {
protected:
    explicit SheetTest(Color ground = Color::rgb(0xcfdbe0)) : _ground(ground) {}

    Node* stage() { return _sheet ? _sheet.get() : sheet(_ground); }
    Node* sheet(Color ground = Color::rgb(0xcfdbe0)) { // an empty one
        if (_sheet) _sheet->remove();
        _sheet = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>()->pos(the<Scene>().centre());
        // A ground with an alpha of 0 gets no colour layer.
        if (ground.a) _sheet->add<ColorLayer>(ground);
        return _sheet.get();
    }
    void caption(Point at, std::string_view text) {
        _sheet->add<Label>(text, 16.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(at);
    }
    void TearDown() override {
        // Removed before the base class counts the nodes left alive.
        if (_sheet) _sheet->remove();
        _sheet = nullptr;
        PlayerTest::TearDown();
    }

    struct Owner : Object {};
    Ref<Owner> _owner = new Owner; // of callbacks

private:
    Color _ground;
    Ref<Node> _sheet;
};

} // namespace zk
