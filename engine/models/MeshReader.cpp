/*
 * Joins the parts of a glTF mesh into one engine mesh. Each call of Add appends a part's vertices
 * to the shared lists and gives it a triangle list of its own; `first` is where its vertices
 * begin. Positions come first, since Read measures the other attributes against them, and FillUp
 * comes last to bring the lists to equal length. Finish moves everything into the new mesh, so it
 * ends the reader's work.
 */
#include "engine/models/MeshReader.h"
#include "engine/models/Mirror.h"
#include <numeric>

namespace engine {

template<class T, class Convert>
void MeshReader::Read(
    const Json& attributes, const char* name, size_t width, std::vector<T>& list, const Convert& convert)
{
    const auto found = attributes.find(name);
    if (found == attributes.end())
        return;
    const GltfFile::Array array = file.Numbers(*found, width);
    // Every attribute needs one row for each vertex of the part, or the lists would drift apart.
    if (first + array.Count() != vertices.size())
        throw std::runtime_error(std::string(name) + " doesn't fit the vertices");
    // If earlier parts lacked this attribute, the list is still empty: after a part of 100
    // vertices it gets 100 default entries, so that this part's begin at 100. Otherwise it has
    // that length already.
    list.resize(first);
    for (size_t i = 0; i < array.Count(); ++i)
        list.push_back(convert(array[i]));
}

void MeshReader::Add(const Json& part)
{
    constexpr int asTriangles = 4;
    // A part without a mode consists of triangles, as glTF lays down.
    if (part.value("mode", asTriangles) != asTriangles)
        throw std::runtime_error("a mesh isn't made of triangles");
    const Json& attributes = part.at("attributes");
    first = vertices.size();
    const GltfFile::Array positions = file.Numbers(attributes.at("POSITION"), 3);
    for (size_t i = 0; i < positions.Count(); ++i)
        vertices.push_back(Mirror(positions[i]));

    // Turns the vertical axis of the texture around: 0.25 becomes 0.75.
    auto flip = [](const float* uv) { return Vec2{uv[0], 1 - uv[1]}; };
    Read(attributes, "NORMAL", 3, normals, Mirror);
    // The cross product of two mirrored vectors comes out reversed, so the sign in w, which gives
    // the side of the third axis, changes along with x.
    Read(attributes, "TANGENT", 4, tangents, [](const float* t) { return Vec4{-t[0], t[1], t[2], -t[3]}; });
    Read(attributes, "COLOR_0", 4, colors, [](const float* c) { return Color32(SeenColor(c, c[3])); });
    Read(attributes, "TEXCOORD_0", 2, uvs, flip);
    Read(attributes, "TEXCOORD_1", 2, secondUvs, flip);
    ReadWeights(attributes);
    if (part.contains("targets"))
        ReadShapes(part["targets"]);
    ReadTriangles(part);
    FillUp();
}

void MeshReader::ReadWeights(const Json& attributes)
{
    Read(attributes, "JOINTS_0", 4, weights, [](const float* joints) {
        BoneWeights read;
        for (int i = 0; i < 4; ++i)
            read.bones[i] = static_cast<int>(joints[i]);
        return read;
    });
    std::vector<std::array<float, 4>> shares;
    // Scales the shares to a sum of 1: four times 0.5 becomes four times 0.25. If all are 0, the
    // first bone takes the whole weight, which avoids a division by zero.
    Read(attributes, "WEIGHTS_0", 4, shares, [](const float* share) {
        const float sum = share[0] + share[1] + share[2] + share[3];
        return sum > 0 ? std::array{share[0] / sum, share[1] / sum, share[2] / sum, share[3] / sum}
                       : std::array{1.0f, 0.0f, 0.0f, 0.0f};
    });
    // The smaller size covers a part that has just one of the two attributes; then nothing is
    // assigned.
    for (size_t i = first; i < std::min(weights.size(), shares.size()); ++i)
        weights[i].weights = shares[i];
}

void MeshReader::ReadShapes(const Json& targets)
{
    // Parts may have different numbers of targets. The list grows to the longest, and target i of
    // each part belongs to shape i.
    shapes.resize(std::max(shapes.size(), targets.size()));
    for (size_t i = 0; i < targets.size(); ++i) {
        Read(targets[i], "POSITION", 3, shapes[i].moves, Mirror);
        Read(targets[i], "NORMAL", 3, shapes[i].normals, Mirror);
    }
}

void MeshReader::ReadTriangles(const Json& part)
{
    const size_t count = vertices.size() - first;
    // Made with `count` entries, so that without indices they can simply be numbered: each three
    // vertices in a row are a triangle.
    std::vector<int>& corners = triangles.emplace_back(count);
    if (part.contains("indices"))
        corners = file.Indices(part["indices"]);
    else
        std::iota(corners.begin(), corners.end(), 0);
    // Drops corners that make no whole triangle, 8 become 6, so that the swap below stays within
    // the list.
    corners.resize(corners.size() / 3 * 3);
    for (int& corner : corners) {
        // Indices count from the part's own first vertex, so they are checked before the shift. In
        // a part of 50 vertices behind 100 others, 49 becomes 149 and 50 is refused.
        if (static_cast<size_t>(corner) >= count)
            throw std::runtime_error("a triangle has a corner that doesn't exist");
        corner += static_cast<int>(first);
    }
    // In a mirror the front would be the back.
    for (size_t i = 0; i < corners.size(); i += 3)
        std::swap(corners[i + 1], corners[i + 2]);
}

// What only some parts have gets a plain value in the others.
void MeshReader::FillUp()
{
    // A list that is empty so far stays empty, which tells Finish that no part had normals or
    // tangents.
    auto fill = [this](auto& list, auto value) {
        if (!list.empty())
            list.resize(vertices.size(), value);
    };
    fill(normals, Vec3::Up);
    fill(tangents, Vec4{1, 0, 0, 1});
    fill(colors, Color32());
    fill(uvs, Vec2());
    fill(secondUvs, Vec2());
    fill(weights, BoneWeights());
    for (BlendShape& shape : shapes) {
        shape.moves.resize(vertices.size());
        shape.normals.resize(vertices.size());
    }
}

Mesh* MeshReader::Finish(std::string name, const Json& shapeNames, bool needsTangents)
{
    // Shapes beyond the given names are called by their number, from 0.
    for (size_t i = 0; i < shapes.size(); ++i)
        shapes[i].name = i < shapeNames.size() ? shapeNames[i].get<std::string>() : std::to_string(i);
    return Create<Mesh>(std::move(name), [&](Mesh& mesh) {
        mesh.Vertices(std::move(vertices));
        mesh.Normals(std::move(normals));
        mesh.Tangents(std::move(tangents));
        mesh.Colors(std::move(colors));
        mesh.Uvs(std::move(uvs));
        mesh.SecondUvs(std::move(secondUvs));
        mesh.Weights(std::move(weights));
        mesh.BlendShapes(std::move(shapes));
        for (size_t i = 0; i < triangles.size(); ++i)
            mesh.Triangles(std::move(triangles[i]), static_cast<int>(i));
        // Stands after the vertices and triangles are set, as normals are worked out from them.
        if (mesh.Normals().empty())
            mesh.RecomputeNormals();
        if (needsTangents && mesh.Tangents().empty())
            mesh.RecomputeTangents();
    });
}

}
