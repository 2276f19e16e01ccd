/*
 * Draws straight through the graphics layer into a 64 by 64 window and reads pixels back. One test
 * covers instances that do not start at the first, the other the hiding of signs by a depth
 * texture made earlier. Shaders, shapes and textures live in an inner block, so they are destroyed
 * before Render::Close takes the context away.
 */
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/ui/ScreenBatch.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>
#include <list>

// One source serves both stages: VERTEX is defined for one of them and picks its half. The colour
// at location 1 comes from the instance, not the corner.
static constexpr std::string_view Plain = R"(
#ifdef VERTEX
layout(location=0) in vec2 aPoint;
layout(location=1) in vec4 iColour;
out vec4 vColour;
void main() { vColour = iColour; gl_Position = vec4(aPoint, 0, 1); }
#else
in vec4 vColour;
out vec4 pixel;
void main() { pixel = vColour; }
#endif
)";

TEST(GpuDrawn, DrawsInstancesFromAnyStartOn) {
    ASSERT_TRUE(Render::Open(64, 64, true));
    {
        const Shader shader("plain", Plain);
        Shape shape(sizeof(Vec2), {{0, Attribute::Float, 2, 0}}, sizeof(Colour), {{1, Attribute::Float, 4, 0}});
        // One triangle larger than the view: its long side just touches the upper left corner, so
        // every pixel is covered.
        const Vec2 corners[] = {{-3, -1}, {1, -1}, {1, 3}};
        const Colour colours[] = {{1, 0, 0, 1}, {0, 1, 0, 1}};
        shape.SetVertices(corners, 3, true);
        shape.SetInstances(colours, 2);
        // Drawing the empty scene first starts a new count, which is why exactly one call is
        // expected below.
        Render::DrawFrame();
        Gpu::SetState({.depthTest = false});
        shader.Use();
        // Starts at instance 1, so the colour must be the second one, green; if the start were
        // ignored, the pixel would be red.
        shape.DrawInstances(0, 3, 1, 1);
        uint8_t pixel[4] = {};
        glReadPixels(32, 32, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        EXPECT_EQ(pixel[0], 0);
        EXPECT_EQ(pixel[1], 255);
        EXPECT_EQ(Render::LastStats().drawCalls, 1);
        EXPECT_THROW(Shader("broken", "nonsense"), std::exception);
    }
    Render::Close();
}

TEST(GpuDrawn, WhatStandsHidesSignsHoweverManyPicturesTheyHave) {
    ASSERT_TRUE(Render::Open(64, 64, true));
    {
        const Target world(32, 32, 0);                   // half as large, and something stands on its left side
        world.Use();
        Gpu::Clear(nullptr, true);
        glEnable(GL_SCISSOR_TEST);
        // Limits the second clear to the left 16 of 32 columns. Depth 0 is the nearest there is,
        // so whatever is tested there lies behind it.
        glScissor(0, 0, 16, 32);
        glClearDepthf(0);
        Gpu::Clear(nullptr, true);
        glDisable(GL_SCISSOR_TEST);

        ScreenBatch signs;
        signs.Begin({64, 64});
        signs.SetOnGround(true);
        // Maps sign units to clip space: x = 0 gives -1 and x = 64 gives -1 + 64 / 32 = 1, so a
        // unit is one pixel of the window.
        signs.SetPlane({{-1, -1, 0, 1}, {1 / 32.f, 0, 0, 0}, {0, 1 / 32.f, 0, 0}});
        const uint32_t white = ~0u;
        // A list keeps its elements in place while it grows, so a picture handed to the batch
        // stays valid when later ones are added.
        std::list<Texture> pictures;
        for (int i = 0; i < 16; i++) {
            signs.SetPicture(pictures.emplace_back(Pixels::Colour, 1, 1, &white));
            signs.Add({float(i) * 4, 30, 4, 4}, {0, 0, 1, 1}, {1, 1, 1, 1});
        }
        signs.End();
        Gpu::UseWindow(64, 64);
        const Colour black{0, 0, 0, 1};
        Gpu::Clear(&black, false);
        signs.Draw(true, world.depths.get());
        for (int i = 0; i < 16; i++) {
            uint8_t pixel[4] = {};
            glReadPixels(i * 4 + 2, 32, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
            // Sign i spans x from 4i to 4i + 4. The first eight end at 32, which is column 16 of
            // the half-size depths, so they are hidden and the others show white.
            EXPECT_EQ(pixel[0], i < 8 ? 0 : 255) << i;
        }
    }
    Render::Close();
}
