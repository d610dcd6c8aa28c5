#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Pixel {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;  // alpha is not multiplied in
    bool operator==(const Pixel&) const = default;
};

// A picture in memory, row by row from the top. Any thread may work on its own.
class Pixels {
public:
    Pixels() = default;
    Pixels(int width, int height, Pixel fill = {})
        : _width(width), _height(height), _pixels(static_cast<std::size_t>(width) * height, fill) {}

    // Nothing if the bytes are no such picture.
    static std::optional<Pixels> Decode(std::string_view pngOrJpeg);
    static std::optional<Pixels> Rasterise(std::string_view svg, int width, int height);
    std::string EncodePng() const;
    // Makes the folder if need be; throws if it can't write.
    void SavePng(const std::filesystem::path& file) const;

    int Width() const { return _width; }
    int Height() const { return _height; }
    Pixel& At(int x, int y) { return _pixels[static_cast<std::size_t>(y) * _width + x]; }
    const Pixel& At(int x, int y) const { return _pixels[static_cast<std::size_t>(y) * _width + x]; }
    Pixel* Data() { return _pixels.data(); }
    const Pixel* Data() const { return _pixels.data(); }
    std::size_t ByteCount() const { return _pixels.size() * sizeof(Pixel); }

    // Copies a picture that lies wholly inside this one.
    void Paste(const Pixels& other, int left, int top);
    // With a transparent border in the colours of the edge, so that filtering brings no dark seam.
    Pixels Padded(int border) const;

private:
    int _width = 0, _height = 0;
    std::vector<Pixel> _pixels;
};

}  // namespace engine
