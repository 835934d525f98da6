/*
 * Remembers the latest OpenGL settings and calls the driver only where the wanted one differs.
 * That holds only while changes go through here, so whoever sets these things directly has to call
 * Invalidate afterwards.
 */
#include "engine/rendering/draw/State.h"

namespace engine {

namespace {

struct Values
{
    GLuint program = 0, arrays = 0;
    // -1 equals no wanted value, so the first call for each of these goes through.
    int blend = -1, cull = -1, face = -1, test = -1, write = -1;
} now;

bool Differs(int& known, int wanted) { return std::exchange(known, wanted) != wanted; }

void Switch(GLenum what, bool isOn) { (isOn ? gl::Enable : gl::Disable)(what); }

}

void State::Use(const Program& program)
{
    if (std::exchange(now.program, program.id) != program.id)
        gl::UseProgram(program.id);
}

void State::Arrays(GLuint arrays)
{
    if (std::exchange(now.arrays, arrays) != arrays)
        gl::BindVertexArray(arrays);
}

void State::Blending(Blend blend)
{
    if (!Differs(now.blend, static_cast<int>(blend)))
        return;
    Switch(GL_BLEND, blend != Blend::Opaque);
    if (blend == Blend::Alpha)
        gl::BlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else if (blend == Blend::Additive)
        gl::BlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
}

void State::BlendingOfDecal(Blend blend)
{
    // Decal modes count from 3 in the same field, so that a change from plain Alpha to a decal's
    // Alpha is noticed.
    constexpr int decals = 3;
    if (!Differs(now.blend, decals + static_cast<int>(blend)))
        return;
    Switch(GL_BLEND, true);
    if (blend == Blend::Additive)
        gl::BlendFuncSeparate(GL_DST_COLOR, GL_ONE, GL_ZERO, GL_ONE);
    else
        gl::BlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void State::Culling(Cull cull, bool isMirrored)
{
    if (Differs(now.cull, static_cast<int>(cull))) {
        Switch(GL_CULL_FACE, cull != Cull::Off);
        gl::CullFace(cull == Cull::Front ? GL_FRONT : GL_BACK);
    }
    // A mirrored transform reverses the winding of its triangles, so the front side has to change
    // with it.
    if (Differs(now.face, isMirrored))
        gl::FrontFace(isMirrored ? GL_CCW : GL_CW);
}

void State::Depth(DepthTest test, bool write)
{
    if (Differs(now.test, static_cast<int>(test))) {
        constexpr GLenum functions[] = {GL_LEQUAL, GL_ALWAYS, GL_GREATER};
        // Stays on even for Always, since OpenGL writes no depth while the test is off.
        gl::Enable(GL_DEPTH_TEST);
        gl::DepthFunc(functions[static_cast<int>(test)]);
    }
    if (Differs(now.write, write))
        gl::DepthMask(write);
}

void State::Invalidate() { now = {}; }

}
