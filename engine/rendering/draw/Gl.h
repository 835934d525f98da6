// The functions of OpenGL 3.3 that we use, as `gl::DrawElements` and so on.
#pragma once
#include <GL/glcorearb.h>

// A list to be expanded with any macro `X` that takes two arguments, so that whatever has to be
// done for each function is written once. The first argument is the name in capitals, as in the
// pointer types of glcorearb.h; the second is the function's name without its `gl`. Both have to
// name the same function: a wrong first one either doesn't compile or gives the pointer another
// function's signature. To use a further function, add a row; every row but the last needs the
// backslash at its end, and a `//` comment within would swallow the rows after it.
#define GL_FUNCTIONS(X)                                                                                      \
    X(ACTIVETEXTURE, ActiveTexture)                                                                          \
    X(ATTACHSHADER, AttachShader)                                                                            \
    X(BINDATTRIBLOCATION, BindAttribLocation)                                                                \
    X(BINDBUFFER, BindBuffer)                                                                                \
    X(BINDBUFFERBASE, BindBufferBase)                                                                        \
    X(BINDBUFFERRANGE, BindBufferRange)                                                                      \
    X(BINDFRAMEBUFFER, BindFramebuffer)                                                                      \
    X(BINDRENDERBUFFER, BindRenderbuffer)                                                                    \
    X(BINDSAMPLER, BindSampler)                                                                              \
    X(GENSAMPLERS, GenSamplers)                                                                              \
    X(SAMPLERPARAMETERI, SamplerParameteri)                                                                  \
    X(BINDTEXTURE, BindTexture)                                                                              \
    X(BINDVERTEXARRAY, BindVertexArray)                                                                      \
    X(BLENDCOLOR, BlendColor)                                                                                \
    X(BLENDFUNC, BlendFunc)                                                                                  \
    X(BLENDFUNCSEPARATE, BlendFuncSeparate)                                                                  \
    X(BLITFRAMEBUFFER, BlitFramebuffer)                                                                      \
    X(BUFFERDATA, BufferData)                                                                                \
    X(BUFFERSUBDATA, BufferSubData)                                                                          \
    X(CLEAR, Clear)                                                                                          \
    X(CLEARCOLOR, ClearColor)                                                                                \
    X(CLIENTWAITSYNC, ClientWaitSync)                                                                        \
    X(COLORMASK, ColorMask)                                                                                  \
    X(COMPILESHADER, CompileShader)                                                                          \
    X(CREATEPROGRAM, CreateProgram)                                                                          \
    X(CREATESHADER, CreateShader)                                                                            \
    X(CULLFACE, CullFace)                                                                                    \
    X(DELETEBUFFERS, DeleteBuffers)                                                                          \
    X(DELETEFRAMEBUFFERS, DeleteFramebuffers)                                                                \
    X(DELETEPROGRAM, DeleteProgram)                                                                          \
    X(DELETERENDERBUFFERS, DeleteRenderbuffers)                                                              \
    X(DELETESHADER, DeleteShader)                                                                            \
    X(DELETESYNC, DeleteSync)                                                                                \
    X(DELETETEXTURES, DeleteTextures)                                                                        \
    X(DELETEVERTEXARRAYS, DeleteVertexArrays)                                                                \
    X(DEPTHFUNC, DepthFunc)                                                                                  \
    X(DEPTHMASK, DepthMask)                                                                                  \
    X(DISABLE, Disable)                                                                                      \
    X(DRAWARRAYS, DrawArrays)                                                                                \
    X(DRAWBUFFER, DrawBuffer)                                                                                \
    X(DRAWELEMENTS, DrawElements)                                                                            \
    X(DRAWELEMENTSINSTANCED, DrawElementsInstanced)                                                          \
    X(ENABLE, Enable)                                                                                        \
    X(ENABLEVERTEXATTRIBARRAY, EnableVertexAttribArray)                                                      \
    X(FENCESYNC, FenceSync)                                                                                  \
    X(FINISH, Finish)                                                                                        \
    X(FRAMEBUFFERRENDERBUFFER, FramebufferRenderbuffer)                                                      \
    X(FRAMEBUFFERTEXTURE2D, FramebufferTexture2D)                                                            \
    X(FRONTFACE, FrontFace)                                                                                  \
    X(GENBUFFERS, GenBuffers)                                                                                \
    X(GENERATEMIPMAP, GenerateMipmap)                                                                        \
    X(GENFRAMEBUFFERS, GenFramebuffers)                                                                      \
    X(GENRENDERBUFFERS, GenRenderbuffers)                                                                    \
    X(GENTEXTURES, GenTextures)                                                                              \
    X(GENVERTEXARRAYS, GenVertexArrays)                                                                      \
    X(GETERROR, GetError)                                                                                    \
    X(GETINTEGERV, GetIntegerv)                                                                              \
    X(GETPROGRAMINFOLOG, GetProgramInfoLog)                                                                  \
    X(GETPROGRAMIV, GetProgramiv)                                                                            \
    X(GETSHADERINFOLOG, GetShaderInfoLog)                                                                    \
    X(GETSHADERIV, GetShaderiv)                                                                              \
    X(GETSTRING, GetString)                                                                                  \
    X(GETUNIFORMBLOCKINDEX, GetUniformBlockIndex)                                                            \
    X(GETUNIFORMLOCATION, GetUniformLocation)                                                                \
    X(LINKPROGRAM, LinkProgram)                                                                              \
    X(MAPBUFFERRANGE, MapBufferRange)                                                                        \
    X(UNMAPBUFFER, UnmapBuffer)                                                                              \
    X(PIXELSTOREI, PixelStorei)                                                                              \
    X(POLYGONOFFSET, PolygonOffset)                                                                          \
    X(READPIXELS, ReadPixels)                                                                                \
    X(RENDERBUFFERSTORAGEMULTISAMPLE, RenderbufferStorageMultisample)                                        \
    X(SCISSOR, Scissor)                                                                                      \
    X(SHADERSOURCE, ShaderSource)                                                                            \
    X(STENCILFUNC, StencilFunc)                                                                              \
    X(STENCILMASK, StencilMask)                                                                              \
    X(STENCILOP, StencilOp)                                                                                  \
    X(TEXIMAGE2D, TexImage2D)                                                                                \
    X(TEXPARAMETERFV, TexParameterfv)                                                                        \
    X(TEXPARAMETERI, TexParameteri)                                                                          \
    X(TEXPARAMETERIV, TexParameteriv)                                                                        \
    X(TEXSUBIMAGE2D, TexSubImage2D)                                                                          \
    X(UNIFORM1I, Uniform1i)                                                                                  \
    X(UNIFORM4FV, Uniform4fv)                                                                                \
    X(UNIFORMBLOCKBINDING, UniformBlockBinding)                                                              \
    X(USEPROGRAM, UseProgram)                                                                                \
    X(VERTEXATTRIB4F, VertexAttrib4f)                                                                        \
    X(VERTEXATTRIBPOINTER, VertexAttribPointer)                                                              \
    X(VIEWPORT, Viewport)

namespace engine::gl {

// Turns a row into a pointer: `X(DRAWELEMENTS, DrawElements)` becomes `inline
// PFNGLDRAWELEMENTSPROC DrawElements = nullptr;`. As the variables are `inline`, all source files
// that include this header share one pointer for each function, and setting it once is enough.
// Until it is set it is null, so no function may be called before that. A call looks like that of
// an ordinary function but goes through the pointer.
#define GL_POINTER(type, name) inline PFNGL##type##PROC name = nullptr;
// Each row brings its own semicolon, so none follows here. The pointers are declared inside
// `engine::gl`, which lets short names such as `Clear` or `Enable` stand without clashing with
// others in `engine`.
GL_FUNCTIONS(GL_POINTER)
#undef GL_POINTER

/// Gives the name of a function that isn't there, or none.
const char* Load(void* (*find)(const char* name));

}
