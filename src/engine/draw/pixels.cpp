/*
 * Moves pictures between encoded bytes and rows of RGBA pixels by way of SDL_image. Everything
 * read, whether PNG, JPEG or SVG, goes through FromSurface, and a failure comes back as an empty
 * optional; writing throws instead. Pasting and padding work on the pixels directly.
 */
#include "engine/draw/pixels.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <memory>
#include <stdexcept>

namespace engine {
namespace {

template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, decltype([](T* pointer) { Free(pointer); })>;

// SDL_RWclose returns an int, and Owned wants a function that returns nothing.
void Close(SDL_RWops* stream) { SDL_RWclose(stream); }

using Surface = Owned<SDL_Surface, SDL_FreeSurface>;
using Stream = Owned<SDL_RWops, Close>;

// The bytes aren't copied and must outlive the stream.
Stream Reading(std::string_view bytes) {
    return Stream(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())));
}

std::optional<Pixels> FromSurface(Surface rgba) {
    // reset frees the old surface only after the new one has been made from it.
    if (rgba && (rgba->format->format != SDL_PIXELFORMAT_RGBA32 || SDL_HasColorKey(rgba.get())))
        rgba.reset(SDL_ConvertSurfaceFormat(rgba.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!rgba) return std::nullopt;
    Pixels pixels(rgba->w, rgba->h);
    // Row by row, because a surface may pad its rows: pitch can exceed the width in bytes.
    for (int y = 0; y < rgba->h; ++y)
        std::memcpy(&pixels.At(0, y), static_cast<const char*>(rgba->pixels) + y * rgba->pitch,
                    rgba->w * sizeof(Pixel));
    return pixels;
}

}  // namespace

std::optional<Pixels> Pixels::Decode(std::string_view pngOrJpeg) {
    const Stream stream = Reading(pngOrJpeg);
    if (!stream) return std::nullopt;
    // Both tests put the stream back where it was, so loading starts from the beginning.
    if (IMG_isPNG(stream.get())) return FromSurface(Surface(IMG_LoadPNG_RW(stream.get())));
    if (IMG_isJPG(stream.get())) return FromSurface(Surface(IMG_LoadJPG_RW(stream.get())));
    return std::nullopt;
}

std::optional<Pixels> Pixels::Rasterise(std::string_view svg, int width, int height) {
    const Stream stream = Reading(svg);
    return stream ? FromSurface(Surface(IMG_LoadSizedSVG_RW(stream.get(), width, height))) : std::nullopt;
}

std::string Pixels::EncodePng() const {
    std::string bytes(ByteCount() + ByteCount() / 8 + _height + 4096, '\0');  // more than the worst case
    const Stream stream(SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size())));
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Pixel*>(Data()), _width, _height, 32,
                                                             _width * sizeof(Pixel), SDL_PIXELFORMAT_RGBA32));
    // The 0 leaves the stream open: its position is read below as the number of bytes written.
    if (!surface || IMG_SavePNG_RW(surface.get(), stream.get(), 0) != 0)
        throw std::runtime_error(std::string("can't encode a picture: ") + SDL_GetError());
    bytes.resize(SDL_RWtell(stream.get()));
    return bytes;
}

void Pixels::SavePng(const std::filesystem::path& file) const {
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    // Flushed so that a full disk shows up here and doesn't pass unnoticed in the destructor.
    if (!(std::ofstream(file, std::ios::binary) << EncodePng()).flush())
        throw std::runtime_error("can't write " + file.string());
}

void Pixels::Paste(const Pixels& other, int left, int top) {
    if (left < 0 || top < 0 || left + other._width > _width || top + other._height > _height)
        throw std::out_of_range("a pasted picture must lie inside the other");
    for (int y = 0; y < other._height && other._width > 0; ++y)
        std::copy_n(&other.At(0, y), other._width, &At(left, top + y));
}

Pixels Pixels::Padded(int border) const {
    Pixels padded(_width + 2 * border, _height + 2 * border);
    if (_pixels.empty()) return padded;
    padded.Paste(*this, border, border);
    for (int y = 0; y < padded._height; ++y) {
        const bool inside = y >= border && y < border + _height;
        // On the picture's rows x leaps over the picture: with a border of 1 and a width of 4,
        // from 0 to 5.
        for (int x = 0; x < padded._width; x += inside && x == border - 1 ? _width + 1 : 1) {
            const Pixel edge = At(std::clamp(x - border, 0, _width - 1), std::clamp(y - border, 0, _height - 1));
            // The nearest edge colour without alpha, so that filtering at the rim fades out and
            // mixes in no foreign colour.
            padded.At(x, y) = {edge.r, edge.g, edge.b, 0};
        }
    }
    return padded;
}

}  // namespace engine
