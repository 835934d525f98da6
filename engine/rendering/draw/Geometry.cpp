/*
 * Brings triangles to the graphics card in two ways. An `UploadedMesh` keeps a mesh in buffers of
 * its own, with simpler levels of detail behind the full one, and is rewritten when the mesh's
 * version or the context's generation no longer matches. `Stream` gathers loose triangles from
 * many calls of `Add` and sends them together in `Upload`, through ring buffers. Both describe
 * their vertices with the same attribute numbers, so a shader can draw either.
 */
#include "engine/rendering/draw/Geometry.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/RingBuffer.h"
#include "engine/rendering/draw/State.h"
#include <meshoptimizer.h>

namespace engine {

namespace {

struct Vertex
{
    Vec3 position, normal;
    Vec2 uv;
    Color32 color;
};

// Scratch memory shared by all meshes and kept between uploads to save allocations, so only one
// mesh can be written at a time.
std::vector<Vertex> writing;
std::vector<uint32_t> writingIndices;

// Notes the layout in the vertex arrays that are bound, for the buffer that is bound to
// GL_ARRAY_BUFFER at that moment; both have to be bound before. `size` is the distance from one
// vertex to the next, and the others are byte offsets into the buffer.
void Describe(int size, size_t position, ptrdiff_t normal, size_t uv, size_t color)
{
    auto attribute = [size](GLuint index, int count, GLenum type, bool isNormalized, size_t offset) {
        gl::EnableVertexAttribArray(index);
        gl::VertexAttribPointer(
            index, count, type, isNormalized, size, reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, false, position);
    // A negative offset means there are no normals. The attribute then stays disabled, and each
    // vertex reads the constant that `Stream::Upload` sets.
    if (normal >= 0)
        attribute(1, 3, GL_FLOAT, false, normal);
    attribute(2, 2, GL_FLOAT, false, uv);
    // Normalized, so that a byte of 255 arrives in the shader as 1.0.
    attribute(3, 4, GL_UNSIGNED_BYTE, true, color);
}

GLuint streamArrays = 0;
RingBuffer streamVertices(GL_ARRAY_BUFFER), streamIndices(GL_ELEMENT_ARRAY_BUFFER);
size_t streamStart = 0; ///< Of the indices, in the buffer.
std::vector<UiVertex> streamed;
std::vector<uint32_t> streamedIndices;

}

UploadedMesh::~UploadedMesh()
{
    // Numbers from another generation mean nothing in the present context, where they may belong
    // to other objects, so they are left alone.
    if (!arrays || generation != Context::Generation())
        return;
    State::Arrays(0); // Another one may get the same number.
    gl::DeleteVertexArrays(1, &arrays);
    gl::DeleteBuffers(1, &vertices);
    gl::DeleteBuffers(1, &indices);
}

// Writes the indices of all parts and, if asked, of the simpler levels, and notes which mesh and
// version they are from. The vertices are left to `WriteVertices`, which must follow, as new
// buffers are still empty here.
void UploadedMesh::Begin(const Mesh& mesh, bool withLevels)
{
    if (!arrays || generation != Context::Generation()) {
        gl::GenVertexArrays(1, &arrays);
        gl::GenBuffers(1, &vertices);
        gl::GenBuffers(1, &indices);
        generation = Context::Generation();
        State::Arrays(arrays);
        gl::BindBuffer(GL_ARRAY_BUFFER, vertices);
        // Once is enough: later uploads give the same buffer new contents, and the layout stays.
        Describe(sizeof(Vertex), offsetof(Vertex, position), offsetof(Vertex, normal), offsetof(Vertex, uv),
            offsetof(Vertex, color));
    }
    version = mesh.Version();
    meshId = mesh.Id();
    // The vertex arrays remember the index buffer, so they have to be bound before it; otherwise
    // it would be attached to whichever were bound last.
    State::Arrays(arrays);
    gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);

    // `starts` has one more entry than there are parts, so each part ends where the next begins.
    // Parts of 300 and 600 indices give 0, 300, 900.
    starts.assign(1, 0);
    writingIndices.clear();
    parts = mesh.SubMeshCount();
    for (int part = 0; part < parts; ++part) {
        for (int index : mesh.Triangles(part))
            writingIndices.push_back(static_cast<uint32_t>(index));
        starts.push_back(static_cast<uint32_t>(writingIndices.size()));
    }
    errors.clear();
    if (withLevels)
        AddSimplerLevels(mesh);
    // With 65536 vertices the highest index is 65535, the last that fits into 16 bits. This halves
    // the index buffer.
    if (mesh.VertexCount() <= 65536) {
        indexType = GL_UNSIGNED_SHORT;
        static std::vector<uint16_t> small;
        small.assign(writingIndices.begin(), writingIndices.end());
        gl::BufferData(GL_ELEMENT_ARRAY_BUFFER, small.size() * 2, small.data(), GL_STATIC_DRAW);
    } else {
        indexType = GL_UNSIGNED_INT;
        gl::BufferData(
            GL_ELEMENT_ARRAY_BUFFER, writingIndices.size() * 4, writingIndices.data(), GL_STATIC_DRAW);
    }
}

// Each level has the same vertices and as few triangles as it can have while it is off by no more than twice
// as much as the one before.
void UploadedMesh::AddSimplerLevels(const Mesh& mesh)
{
    constexpr uint32_t fewest = 3 * 200; // Bands and labels lie close on what they are wrapped around.
    constexpr float finest = 0.0025f, coarsest = 0.04f; // Of the mesh's size.
    static std::vector<uint32_t> simpler;
    const std::vector<Vec3>& places = mesh.Vertices();
    if (starts.back() <= fewest)
        return;
    // The simplifier takes errors relative to the mesh's extent; this factor turns them into the
    // mesh's units.
    const float size = meshopt_simplifyScale(&places.data()->x, places.size(), sizeof(Vec3));
    size_t from = 0;
    float before = 0;
    // Tries 0.0025, 0.005, 0.01, 0.02 and 0.04, so there are at most five simpler levels. It ends
    // sooner once the latest level has no more than 200 triangles.
    for (float error = finest; error <= coarsest && starts.back() - starts[from] > fewest; error *= 2) {
        // Each level is made from the one before, so only the rest of the error may be spent, with
        // errors adding up as squares. After 0.0025, the step to 0.005 may add about 0.0043.
        const float more = std::sqrt(error * error - before * before);
        for (int part = 0; part < parts; ++part) {
            const size_t first = starts[from + part], count = starts[from + part + 1] - first;
            // The simplifier needs room for as many indices as it is given; the result is then cut
            // to what it wrote.
            simpler.resize(count);
            // The target of 0 indices leaves the error as the only limit. Parts are simplified one
            // by one, and locked borders keep gaps from opening where they meet.
            simpler.resize(meshopt_simplify(simpler.data(), writingIndices.data() + first, count,
                &places[0].x, places.size(), sizeof(Vec3), 0, more, meshopt_SimplifyLockBorder, nullptr));
            // Reorders the triangles so that the card can reuse more vertices it has already
            // transformed.
            meshopt_optimizeVertexCache(simpler.data(), simpler.data(), simpler.size(), places.size());
            writingIndices.insert(writingIndices.end(), simpler.begin(), simpler.end());
            starts.push_back(static_cast<uint32_t>(writingIndices.size()));
        }
        // Shading and thin layers suffer too, which shows on what is large however true its outline is.
        errors.push_back(error * size);
        before = error;
        // Now points at the level just added, from which the next one is made.
        from += parts;
    }
}

// Replaces all vertices, taking positions and normals from `bent` unless it is empty. `bent` must
// then have an entry for each of the mesh's vertices. Normals, uvs or colors whose number doesn't
// match the vertices are ignored, and missing normals point up.
void UploadedMesh::WriteVertices(const Mesh& mesh, std::span<const SkinVertex> bent, GLenum use)
{
    const size_t count = mesh.Vertices().size();
    const auto& normals = mesh.Normals();
    const auto& uvs = mesh.Uvs();
    const auto& colors = mesh.Colors();
    writing.resize(count);
    for (size_t i = 0; i < count; ++i) {
        Vertex& vertex = writing[i];
        if (bent.empty())
            vertex = {mesh.Vertices()[i], normals.size() == count ? normals[i] : Vec3::Up, {}, {}};
        else
            vertex = {bent[i].position, bent[i].normal, {}, {}};
        if (uvs.size() == count)
            vertex.uv = uvs[i];
        if (colors.size() == count)
            vertex.color = colors[i];
    }
    gl::BindBuffer(GL_ARRAY_BUFFER, vertices);
    gl::BufferData(GL_ARRAY_BUFFER, count * sizeof(Vertex), writing.data(), use);
}

UploadedMesh& UploadedMesh::Of(const Mesh& mesh)
{
    if (!mesh.uploaded)
        mesh.uploaded = std::make_shared<UploadedMesh>();
    auto& uploaded = *static_cast<UploadedMesh*>(mesh.uploaded.get());
    // Version 0 stands for never uploaded. An equal version means that only the context is new, so
    // the levels are worth making again. A mesh uploaded at version 3 and now at 4 goes without
    // them, which saves simplifying it at each change.
    if (uploaded.version != mesh.Version() || uploaded.generation != Context::Generation()) {
        // One that has changed once will change again.
        uploaded.Begin(mesh, uploaded.version == 0 || uploaded.version == mesh.Version());
        uploaded.WriteVertices(mesh, {}, GL_STATIC_DRAW);
    }
    return uploaded;
}

UploadedMesh& UploadedMesh::Of(
    const Mesh& mesh, std::shared_ptr<UploadedMesh>& own, std::span<const SkinVertex> bent)
{
    if (!own)
        own = std::make_shared<UploadedMesh>();
    // The id is compared too, as another mesh may have the same version. A different mesh gets
    // levels again, while a new version of the same one doesn't.
    if (own->version != mesh.Version() || own->meshId != mesh.Id() ||
        own->generation != Context::Generation())
        own->Begin(mesh, own->meshId != mesh.Id() || own->version == mesh.Version());
    // Done on every call, even if the indices could stay, since the pose may have changed.
    own->WriteVertices(mesh, bent, GL_STREAM_DRAW);
    return *own;
}

// The errors rise, so the number of those within the limit is the level. With errors of 0.005,
// 0.01 and 0.02, a limit of 0.015 gives level 2, whose error is 0.01. Without simpler levels it is
// always 0.
int UploadedMesh::LevelWithin(float error) const
{
    return static_cast<int>(std::ranges::upper_bound(errors, error) - errors.begin());
}

// With two parts and `starts` of 0, 300, 900, 1140, 1440, part 1 of level 1 begins at 1140 and has
// 300 indices; part -1 of that level begins at 900 and has 540.
Triangles UploadedMesh::Part(int part, int level) const
{
    const uint32_t* at = &starts[static_cast<size_t>(level * parts)];
    const uint32_t first = at[std::max(part, 0)], end = at[part < 0 ? parts : part + 1];
    return {arrays, indexType, first, end - first};
}

// Indices count from the caller's own first vertex and are moved behind what is there already:
// after 100 vertices, 0, 1, 2 become 100, 101, 102. `first` counts indices from `Start`, and
// `arrays` stays 0, as the arrays may not exist before `Upload`.
Triangles Stream::Add(std::span<const UiVertex> vertices, std::span<const uint32_t> indices)
{
    const auto base = static_cast<uint32_t>(streamed.size());
    const auto first = static_cast<uint32_t>(streamedIndices.size());
    streamed.insert(streamed.end(), vertices.begin(), vertices.end());
    for (uint32_t index : indices)
        streamedIndices.push_back(base + index);
    return {0, GL_UNSIGNED_INT, first, static_cast<uint32_t>(indices.size())};
}

void Stream::Upload()
{
    if (streamedIndices.empty())
        return;
    if (!streamArrays) {
        gl::GenVertexArrays(1, &streamArrays);
        // The normal for all streamed vertices, pointing up. It belongs to the context and not to
        // the vertex arrays, so it is set once and nothing else may change it.
        gl::VertexAttrib4f(1, 0, 1, 0, 0);
    }
    State::Arrays(streamArrays);
    const size_t start = streamVertices.Write(streamed.data(), streamed.size() * sizeof(UiVertex), 4);
    // Repeated at each upload, because the vertices land elsewhere in the ring buffer. With the
    // start inside the offsets, indices can go on counting from 0.
    Describe(sizeof(UiVertex), start + offsetof(UiVertex, position), -1, start + offsetof(UiVertex, uv),
        start + offsetof(UiVertex, color));
    streamStart = streamIndices.Write(streamedIndices.data(), streamedIndices.size() * 4, 4);
}

size_t Stream::Start() { return streamStart; }
GLuint Stream::Arrays() { return streamArrays; }

// Keeps the memory for the next triangles. What `Add` gave before counts from the old `Start`, so
// it no longer fits after another `Upload`.
void Stream::Clear()
{
    streamed.clear();
    streamedIndices.clear();
}

void Stream::Release()
{
    // With 0 here, the next `Upload` makes new arrays and sets the constant normal again.
    streamArrays = 0;
    streamVertices.Release();
    streamIndices.Release();
}

}
