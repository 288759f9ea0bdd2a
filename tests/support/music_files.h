// music_files.h: makes small music files, MIDI and Ogg Vorbis, for tests to play.
#pragma once
#include <vorbis/vorbisenc.h>

#include <cmath>
#include <cstdio>
#include <string>

// Returns the contents of a MIDI file with this number of piano notes, each half a second long. The file
// consists of a header and one track with events. Each event begins with the delay after the event before it.
inline std::string midi_bytes(int notes) {
    std::string events("\x00\xc0\x00", 3);  // choose the piano
    for (int i = 0; i < notes; ++i) {
        const char key = char(60 + i % 12);       // the twelve notes from middle C upwards, in turn
        events += {'\x00', '\x90', key, '\x64'};  // key down
        events += {'\x60', '\x80', key, '\x00'};  // key up after 96 MIDI ticks
    }
    events += {'\x00', '\xff', '\x2f', '\x00'};  // end of the track
    // The header ends with the number of tracks (1) and of MIDI ticks in half a second (96). Then comes the
    // track, with its length in four bytes, the highest first.
    const std::string header("MThd\0\0\0\6\0\0\0\1\0\x60", 14), track("MTrk\0\0", 6);
    return header + track + char(events.size() >> 8) + char(events.size()) + events;
}

// Writes an Ogg Vorbis file with a tone that lasts one second.
inline void write_ogg(const std::string& path) {
    FILE* file = fopen(path.c_str(), "wb");
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state encoder;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, 2, 44100, 0.1f);
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&encoder, &info);
    vorbis_block_init(&encoder, &block);
    ogg_stream_init(&stream, 1);

    ogg_page page;
    ogg_packet packets[3];
    const auto write_page = [&] {
        fwrite(page.header, 1, size_t(page.header_len), file);
        fwrite(page.body, 1, size_t(page.body_len), file);
    };
    vorbis_analysis_headerout(&encoder, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& p : packets) ogg_stream_packetin(&stream, &p);
    while (ogg_stream_flush(&stream, &page)) write_page();

    float** samples = vorbis_analysis_buffer(&encoder, 44100);
    for (int i = 0; i < 44100; ++i)
        samples[0][i] = samples[1][i] = 0.4f * std::sin(float(2 * M_PI * 440 / 44100) * float(i));
    vorbis_analysis_wrote(&encoder, 44100);
    vorbis_analysis_wrote(&encoder, 0);  // 0 samples mark the end
    while (vorbis_analysis_blockout(&encoder, &block) == 1) {
        vorbis_analysis(&block, nullptr);
        vorbis_bitrate_addblock(&block);
        while (vorbis_bitrate_flushpacket(&encoder, &packets[0])) ogg_stream_packetin(&stream, &packets[0]);
        while (ogg_stream_pageout(&stream, &page)) write_page();
    }
    while (ogg_stream_flush(&stream, &page)) write_page();

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    fclose(file);
}
