/*
 * Opens Mesa's surfaceless EGL display and makes an OpenGL 3.3 core context current on the calling
 * thread. No surface belongs to it, so drawing has to go into framebuffer objects. Every step that
 * fails ends in an exception.
 */
#include "Engine/Rendering/Device/OffscreenContext.h"

#include "Engine/Base/Format.h"

#include <epoxy/egl.h>
#include <stdexcept>

namespace Engine
{
namespace
{
// EGL keeps only the error of its latest call on the thread, so call this right after the step it
// checks.
void Require(bool succeeded, std::string_view step)
{
    if (!succeeded)
        throw std::runtime_error(
            Format("Cannot draw without a display: {0} failed (EGL error {1:X4})", step, eglGetError()));
}
}

OffscreenContext::OffscreenContext()
{
    if (!epoxy_has_egl() || !epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
        throw std::runtime_error("Cannot draw without a display: Mesa's EGL driver is not installed");
    _display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    // EGL makes OpenGL ES contexts unless told otherwise, so the API is bound before the context
    // is made.
    Require(_display && eglInitialize(_display, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_API), "opening the driver");

    const EGLint attributes[] = {
        EGL_CONTEXT_MAJOR_VERSION,           3,       EGL_CONTEXT_MINOR_VERSION, 3, EGL_CONTEXT_OPENGL_PROFILE_MASK,
        EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT, EGL_NONE};
    _context = eglCreateContext(_display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, attributes);
    Require(_context && eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, _context),
            "making an OpenGL 3.3 context");
}

OffscreenContext::~OffscreenContext()
{
    // The display stays open: closing it unloads the driver, whose functions are looked up only once.
    eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    // Released above first, as a context that is still current would only be marked for deletion.
    eglDestroyContext(_display, _context);
}
}
