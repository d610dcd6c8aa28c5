#pragma once

#include <span>
#include <vector>

#include "engine/core/math.h"
#include "engine/draw/pixels.h"

namespace engine {

class Texture;

// All that makes a frame, back to front, in screen pixels with y down. Two equal lists give the same picture.
class DrawList {
public:
    enum class Blend { Over, Add, Replace };

    struct Corner {
        Vec2 position;
        Pixel color;
        Vec2 uv;
    };
    struct Brush {
        Texture* texture;       // none for plain colour; good only within the frame
        std::uint64_t edition;  // of the texture's pixels
        Blend blend;
        Rect clip;
        bool operator==(const Brush&) const = default;
    };
    struct Batch {
        Brush brush;
        std::span<const Corner> corners;
        std::span<const int> indices;  // three for each triangle
    };

    // Keeps its room.
    void Clear();
    // What is added goes to the batch begun last. A corner's index counts within its batch.
    void Begin(const Brush& brush) { _starts.push_back({brush, _corners.size(), _indices.size()}); }
    int Add(const Corner& corner);
    void AddTriangles(std::span<const int> indices) { _indices.insert(_indices.end(), indices.begin(), indices.end()); }
    void AddCorners(std::span<const Corner> corners);
    void Append(const DrawList& other, std::size_t begin, std::size_t end);

    std::size_t Count() const { return _starts.size(); }
    Batch operator[](std::size_t index) const;

    // With how many equal batches the two begin.
    std::size_t SharedStart(const DrawList& other) const;
    // How many pixels these batches fill, each as often as it is drawn over.
    double Filled(std::size_t begin, std::size_t end) const;

private:
    struct Start {
        Brush brush;
        std::size_t corner, index;
    };

    std::vector<Start> _starts;
    std::vector<Corner> _corners;
    std::vector<int> _indices;
};

}  // namespace engine
