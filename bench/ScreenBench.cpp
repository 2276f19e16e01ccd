// A panel with 500 widgets, laid out and drawn, beside the same boxes placed and drawn without a toolkit.
#include "engine/object/Template.h"
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/resources/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScreenBatch.h"
#include "engine/ui/ScreenRender.h"

#include <benchmark/benchmark.h>

namespace {
constexpr int Rows = 50, Columns = 5;                    // each cell is an image with a label

struct Panel {
    Node& screen;
    // The comma sets the content folder before the screen is made; a reference has to be bound
    // here, so there is no later place for it.
    Panel() : screen((Files::SetRoot("build/content"), Canvas::MakeScreen("Screen"))) {
        // The indentation says what lies in what: Panel, Row, Cell, Text. That is why a label is
        // found as Panel/Row20/Cell2/Text.
        std::string text = "Panel | Column gap=4\n";
        for (int row = 0; row < Rows; row++) {
            text += "  Row" + std::to_string(row) + " | size fit fit | Row gap=8\n";
            for (int column = 0; column < Columns; column++)
                text += "    Cell" + std::to_string(column) + " | size 180 40 | Image picture=chip\n      Text | Label text=\"第"
                    + std::to_string(row) + "格\" style=small\n";
        }
        Instantiate(*Template::Parse(text, "Panel"), &screen);
        // The first layout is done here, so that no loop times it.
        Layout::UpdateAll();
    }
    ~Panel() { DestroyNow(screen); }
};

void Arrange(benchmark::State& state) {
    const Panel panel;
    for (auto _ : state) Layout::RebuildNow(panel.screen);
}

void ArrangeOneChange(benchmark::State& state) {
    const Panel panel;
    Label& label = panel.screen.Get("Panel/Row20/Cell2/Text").Need<Label>();
    int number = 0;
    for (auto _ : state) {
        // Counts from 0 to 99 and round again, so each pass brings a text unlike the last and the
        // layout has a change to follow.
        label.SetText(std::to_string(number++ % 100));
        Layout::UpdateAll();
    }
}

void ArrangePlain(benchmark::State& state) {             // the bare arithmetic
    std::vector<Rect2> places(Rows * Columns * 2);
    for (auto _ : state) {
        // The sizes 180 and 40 plus the gaps 8 and 4 give steps of 188 and 44: cell 7 is column 2
        // of row 1, at {376, 44}. Image and label get the same box.
        for (int i = 0; i < Rows * Columns; i++)
            places[i * 2] = places[i * 2 + 1] = {float(i % Columns) * 188, float(i / Columns) * 44, 180, 40};
        benchmark::DoNotOptimize(places.data());
    }
}

void Draw(benchmark::State& state) {
    if (!Render::Open(1080, 2340, true)) return state.SkipWithError("no graphics library");
    {
        const Panel panel;
        for (auto _ : state) {
            Gpu::UseWindow(1080, 2340);
            // Emptied in each pass, so the counters read after the loop tell of one frame and not
            // of a sum.
            Gpu::Drawn() = {};
            ScreenRender::Draw();
        }
        state.counters["draw calls"] = Gpu::Drawn().drawCalls;
        state.counters["triangles"] = Gpu::Drawn().triangles;
    }
    Render::Close();
}

void DrawPlain(benchmark::State& state) {                // as many triangles of the same size, straight into the batch
    if (!Render::Open(1080, 2340, true)) return state.SkipWithError("no graphics library");
    {
        const SpriteRef sprite = Sprite::Find("chip");
        ScreenBatch batch;
        for (auto _ : state) {
            Gpu::UseWindow(1080, 2340);
            batch.Begin({1080, 2340});
            // Turns pixels into -1 to 1 on both axes: x = 540 gives 540 * 2 / 1080 - 1 = 0.
            batch.SetPlane({{-1, -1, 0, 1}, {2 / 1080.f, 0, 0, 0}, {0, 2 / 2340.f, 0, 0}});
            batch.SetPicture(Texture::Page(sprite->page));
            for (int i = 0; i < Rows * Columns; i++) {
                const Rect2 cell{float(i % Columns) * 188 + 70, float(i / Columns) * 44 + 70, 180, 40};
                batch.Add(cell, sprite->uv, {});
                // Fifteen pieces in place of a label, 10 apart; the last ends at 140 + 28 = 168,
                // inside the cell's 180. With the image that makes 16 boxes a cell and 4000 a
                // frame.
                for (int piece = 0; piece < 15; piece++) batch.Add({cell.x + float(piece) * 10, cell.y, 28, 36}, sprite->uv, {});
            }
            batch.End();
            batch.Draw(false);
        }
    }
    Render::Close();
}
}

BENCHMARK(Arrange);
BENCHMARK(ArrangeOneChange);
BENCHMARK(ArrangePlain);
BENCHMARK(Draw);
BENCHMARK(DrawPlain);
