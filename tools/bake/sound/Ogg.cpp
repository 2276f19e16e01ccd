/*
 * Encodes samples as Ogg Vorbis into a file that gets its final name only when complete. Encoder
 * owns the libvorbis and libogg states for one file. WriteOgg sends the three header packets, then
 * blocks of samples, and gathers the packets that come out into pages until a page carries the end
 * mark.
 */
#include "tools/bake/sound/Synth.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <fstream>
#include <stdexcept>
#include <string>

namespace sound {
namespace {

struct Encoder {
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;

    Encoder(const Samples& samples, std::string_view mark) {
        vorbis_info_init(&info);
        // Two channels are taken for music and get a lower quality and a lowpass. The lowpass has
        // to be set between setup_vbr and setup_init, which fixes the settings.
        const bool isMusic = samples.channels == 2;
        double highest = 14;                             // kHz: what music has above it costs much and isn't missed
        if (vorbis_encode_setup_vbr(&info, samples.channels, samples.rate, isMusic ? 0.15f : 0.3f) != 0 ||
            (isMusic && vorbis_encode_ctl(&info, OV_ECTL_LOWPASS_SET, &highest) != 0) || vorbis_encode_setup_init(&info) != 0) {
            // The destructor doesn't run when the constructor throws, so info is cleared here.
            vorbis_info_clear(&info);
            throw std::runtime_error("these samples can't be encoded");
        }
        vorbis_comment_init(&comment);
        if (!mark.empty()) vorbis_comment_add_tag(&comment, "RECIPE", std::string(mark).c_str());
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        ogg_stream_init(&stream, 1);
    }
    ~Encoder() {
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    }
    Encoder(const Encoder&) = delete;
};

void Write(std::ofstream& out, const ogg_page& page) {
    out.write(reinterpret_cast<const char*>(page.header), page.header_len);
    out.write(reinterpret_cast<const char*>(page.body), page.body_len);
}

}

void WriteOgg(const Samples& samples, const std::filesystem::path& file, std::string_view mark) {
    Encoder encoder(samples, mark);
    // A run that breaks off leaves a .part behind, not half an Ogg whose mark says it is up to
    // date.
    const std::filesystem::path unfinished = file.string() + ".part";
    std::ofstream out(unfinished, std::ios::binary);

    ogg_packet packets[3];
    vorbis_analysis_headerout(&encoder.state, &encoder.comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&encoder.stream, &packet);
    // Flushing the headers ends their page, so that sound begins on a new one, as Ogg Vorbis
    // demands. Afterwards page holds the last header page, which the loop below tests first.
    ogg_page page;
    while (ogg_stream_flush(&encoder.stream, &page)) Write(out, page);

    const size_t channels = size_t(samples.channels), frames = samples.data.size() / channels;
    for (size_t done = 0; !ogg_page_eos(&page);) {
        // 10000 frames go in as 4096, 4096, 1808 and then 0. vorbis_analysis_wrote takes the 0 as
        // the end of the sound, which leads to the page with the end mark.
        const size_t count = std::min<size_t>(4096, frames - done);
        if (count > 0) {
            float** const buffer = vorbis_analysis_buffer(&encoder.state, int(count));
            for (size_t i = 0; i < count; ++i)
                for (size_t c = 0; c < channels; ++c) buffer[c][i] = samples.data[(done + i) * channels + c];
        }
        vorbis_analysis_wrote(&encoder.state, int(count));
        done += count;
        while (vorbis_analysis_blockout(&encoder.state, &encoder.block) == 1) {
            vorbis_analysis(&encoder.block, nullptr);
            vorbis_bitrate_addblock(&encoder.block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder.state, &packet);) {
                ogg_stream_packetin(&encoder.stream, &packet);
                while (!ogg_page_eos(&page) && ogg_stream_pageout(&encoder.stream, &page)) Write(out, page);
            }
        }
    }
    // Closing writes out what is still buffered, so the check after it also sees late failures
    // such as a full disk.
    out.close();
    if (!out) throw std::runtime_error(file.string() + ": can't be written");
    std::filesystem::rename(unfinished, file);
}

}
