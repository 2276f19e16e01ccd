/*
 * Reads PNGs straight into one wide RGBA buffer, each at its own offset, clears the corners and
 * packs the whole as WebP. The first picture sets the size of the buffer, and the others have to
 * match it. Scaling down happens only after joining, so gaps and corners are measured in the
 * pixels of the pictures.
 */
#include "tools/gallery/Row.h"

#include "engine/base/Errors.h"

#include <cmath>
#include <cstdint>
#include <fstream>
#include <png.h>
#include <vector>
#include <webp/encode.h>

namespace {
constexpr int PageWidth = 1800;                          // twice that of a usual page: sharp also on a fine display
// One in a hundred more is 247,450, still below the limit of 250 kB that the header gives.
constexpr int Bytes = 245'000;                           // the encoder comes within one in a hundred
constexpr int Gap = 48, Corner = 72;                     // of a phone 1080 wide

// What lies outside of its round corners can't be seen.
void RoundCorners(uint8_t* pixels, int width, int height, int stride) {
    for (int y = 0; y < Corner; y++) {
        // Circle of radius 72: row 0 loses all 72 pixels, row 36 loses 72 - 62.4, cut to 9, and
        // row 71 none. The loops below mirror each pixel into all four corners and clear only its
        // alpha.
        const int cut = int(Corner - std::sqrt(float(Corner * Corner - (Corner - y) * (Corner - y))));
        for (int x = 0; x < cut; x++)
            for (const int row : {y, height - 1 - y})
                for (const int column : {x, width - 1 - x}) pixels[row * stride + column * 4 + 3] = 0;
    }
}
}

void SaveRow(std::span<char* const> pictures, const std::string& file) {
    if (pictures.empty()) throw ArgumentError("which pictures?");
    std::vector<uint8_t> pixels;
    int width = 0, height = 0, stride = 0;
    for (size_t i = 0; i < pictures.size(); i++) {
        const std::string name = pictures[i];
        png_image image{.version = PNG_IMAGE_VERSION};
        if (!png_image_begin_read_from_file(&image, name.c_str())) throw InvalidOperation(name + ": " + image.message);
        if (i == 0) {
            width = int(image.width);
            height = int(image.height);
            // Bytes in a row of the joined picture, with no gap after the last: three pictures
            // 1080 wide give (3 * 1128 - 48) * 4 = 13,344. The new buffer is all zero, which
            // leaves the gaps transparent.
            stride = (int(pictures.size()) * (width + Gap) - Gap) * 4;
            pixels.resize(size_t(stride) * height);
        }
        if (int(image.width) != width || int(image.height) != height) throw InvalidOperation(name + " has another size than the first");
        // Must stand between the two calls: beginning to read fills in the file's own format, and
        // finishing converts to the one set here.
        image.format = PNG_FORMAT_RGBA;
        uint8_t* const place = &pixels[i * (width + Gap) * 4];
        // With the stride of the whole row libpng skips the neighbours' pixels after each line.
        if (!png_image_finish_read(&image, nullptr, place, stride, nullptr)) throw InvalidOperation(name + ": " + image.message);
        RoundCorners(place, width, height, stride);
    }

    WebPConfig config;
    WebPPicture picture;
    WebPMemoryWriter packed;
    WebPMemoryWriterInit(&packed);
    // The Init calls fill in defaults, so the settings below have to come after them.
    bool isDone = WebPConfigInit(&config) && WebPPictureInit(&picture);
    config.method = 6, config.use_sharp_yuv = 1, config.target_size = Bytes, config.pass = 10;
    picture.use_argb = 1, picture.width = stride / 4, picture.height = height;
    picture.writer = WebPMemoryWrite, picture.custom_ptr = &packed;
    // The chain stops at the first step that fails. A height of 0 lets the library keep the
    // proportions.
    isDone = isDone && WebPPictureImportRGBA(&picture, pixels.data(), stride) && WebPPictureRescale(&picture, PageWidth, 0)
          && WebPEncode(&config, &picture);
    // The bytes are copied before the writer's memory is given back, and both are released before
    // an error can be thrown.
    const std::string bytes(reinterpret_cast<const char*>(packed.mem), packed.size);
    WebPPictureFree(&picture);
    WebPMemoryWriterClear(&packed);
    if (!isDone) throw InvalidOperation("the pictures can't be packed");
    // Flushing brings a failed write to light here; when the stream closes by itself, the error
    // would go unnoticed.
    if (!(std::ofstream(file, std::ios::binary) << bytes).flush()) throw InvalidOperation(file + " can't be written");
}
