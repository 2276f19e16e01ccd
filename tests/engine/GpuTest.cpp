#include "engine/render/Gpu.h"
#include "engine/render/Render.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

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
        const Vec2 corners[] = {{-3, -1}, {1, -1}, {1, 3}};
        const Colour colours[] = {{1, 0, 0, 1}, {0, 1, 0, 1}};
        shape.SetVertices(corners, 3, true);
        shape.SetInstances(colours, 2);
        Render::DrawFrame();
        Gpu::SetState({.depthTest = false});
        shader.Use();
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
