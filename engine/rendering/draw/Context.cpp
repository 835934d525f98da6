/*
 * Brings up OpenGL in the open window or, through EGL, without any display, and loads its
 * functions. Begin takes the offscreen steps only without a window, then calls gl::Load, and
 * undoes those steps when something fails; End undoes them as well. In a window the EGL display
 * stays unset, so EndOffscreen does nothing there.
 */
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/Gl.h"
#include "engine/window/Window.h"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>

namespace engine {

// Stops at the first function that can't be found and returns its name; null means that all were
// found.
const char* gl::Load(void* (*find)(const char* name))
{
#define GL_LOAD(type, name)                                                                                  \
    if (!(name = reinterpret_cast<PFNGL##type##PROC>(find("gl" #name))))                                     \
        return "gl" #name;
    GL_FUNCTIONS(GL_LOAD)
#undef GL_LOAD
    return nullptr;
}

namespace {

EGLDisplay display = EGL_NO_DISPLAY;
EGLContext context = EGL_NO_CONTEXT;

std::string BeginOffscreen()
{
    auto getDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (!getDisplay)
        return "EGL can't draw without a display";
    display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr))
        return "EGL has no surfaceless display";
    // Must come before eglCreateContext, since EGL makes OpenGL ES contexts by default.
    eglBindAPI(EGL_OPENGL_API);
    // A surface type of 0 demands none. If it were left out, EGL would ask for configurations that
    // can draw to windows.
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
    EGLConfig config;
    EGLint count = 0;
    if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0)
        return "EGL has no fitting configuration";
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 3,
        EGL_CONTEXT_OPENGL_PROFILE_MASK, EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT, EGL_NONE};
    context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    if (context == EGL_NO_CONTEXT || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context))
        return "OpenGL 3.3 isn't there";
    return {};
}

void EndOffscreen()
{
    // This also runs after a Begin that failed halfway, so the display and the context are each
    // checked.
    if (display == EGL_NO_DISPLAY)
        return;
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context != EGL_NO_CONTEXT)
        eglDestroyContext(display, context);
#ifndef __SANITIZE_ADDRESS__ // What an unloaded driver leaves behind would count as our leak.
    eglTerminate(display);
#endif
    display = EGL_NO_DISPLAY;
    context = EGL_NO_CONTEXT;
}

void* FindOffscreen(const char* name) { return reinterpret_cast<void*>(eglGetProcAddress(name)); }

}

std::string Context::Begin(bool inWindow)
{
    if (inWindow && !Window::IsOpen())
        return "there is no window";
    if (std::string problem = inWindow ? "" : BeginOffscreen(); !problem.empty()) {
        EndOffscreen();
        return problem;
    }
    if (const char* missing = gl::Load(inWindow ? &Window::GlFunction : &FindOffscreen)) {
        EndOffscreen();
        return std::string("the driver has no ") + missing;
    }
    // The counter isn't set back by End, so a new context gets a number that no earlier one had.
    generation = ++last;
    return {};
}

void Context::End()
{
    EndOffscreen();
    generation = 0;
}

}
