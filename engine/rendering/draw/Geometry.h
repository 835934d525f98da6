#pragma once
#include "engine/meshes/Mesh.h"
#include "engine/rendering/Canvases.h"
#include "engine/rendering/draw/Gl.h"
#include "engine/rendering/draw/Skin.h"

namespace engine {

/// The triangles of one draw call, as the graphics card holds them.
struct Triangles
{
    GLuint arrays = 0;
    GLenum indexType = GL_UNSIGNED_INT;
    uint32_t first = 0, count = 0;
};

/// A mesh on the graphics card.
class UploadedMesh
{
public:
    ~UploadedMesh();
    /// Brings it up to date.
    static UploadedMesh& Of(const Mesh& mesh);
    /// One for each skinned renderer, as each deforms the mesh its own way.
    static UploadedMesh& Of(
        const Mesh& mesh, std::shared_ptr<UploadedMesh>& own, std::span<const SkinVertex> bent);

    /// The simplest level of detail that is nowhere farther off the true surface, in the mesh's units.
    int LevelWithin(float error) const;
    /// One part, or with -1 the whole mesh.
    Triangles Part(int part, int level = 0) const;

private:
    void Begin(const Mesh& mesh, bool withLevels);
    void AddSimplerLevels(const Mesh& mesh);
    void WriteVertices(const Mesh& mesh, std::span<const SkinVertex> bent, GLenum use);

    GLuint arrays = 0, vertices = 0, indices = 0;
    GLenum indexType = GL_UNSIGNED_INT;
    std::vector<uint32_t> starts; ///< Of each part, level after level, and the end of the last.
    std::vector<float> errors;    ///< Of each level but the first.
    int parts = 0;
    uint32_t version = 0, meshId = 0;
    int generation = 0;
};

/// Triangles that are made anew for each picture: lines, particles, texts, the user interface.
class Stream
{
public:
    /// Gives where the triangles lie among all; they can be drawn after `Upload`.
    static Triangles Add(std::span<const UiVertex> vertices, std::span<const uint32_t> indices);
    static void Upload();
    static size_t Start();  ///< Of the indices, in bytes.
    static GLuint Arrays(); ///< What all of them are drawn with.
    static void Clear();
    static void Release();
};

}
