#include "media/film_sound.h"

#include <mmsystem.h>

constexpr int buffer_count = 16;

bool FilmSound::open(HWND window)
{
    Bytes bytes = track_->stream->format;
    bytes.resize(std::max(bytes.size(), sizeof(WAVEFORMATEX)));
    auto& format = *reinterpret_cast<WAVEFORMATEX*>(bytes.data());
    format.cbSize = static_cast<WORD>(std::min(size_t{format.cbSize}, bytes.size() - sizeof format));
    if (!format.nSamplesPerSec || !format.nAvgBytesPerSec || !format.nChannels || !format.nBlockAlign)
        return false;
    const auto try_device = [&] {
        return waveOutOpen(&device_, WAVE_MAPPER, &format, reinterpret_cast<DWORD_PTR>(window), 0, CALLBACK_WINDOW) ==
               MMSYSERR_NOERROR;
    };
    if (!try_device()) {
        sndPlaySoundA(nullptr, SND_SYNC);  // a sound of the system may hold it
        if (!try_device())
            return device_ = nullptr, false;
    }
    window_ = window;
    samples_per_second_ = format.nSamplesPerSec;
    bytes_per_second_ = format.nAvgBytesPerSec;
    return true;
}

// False: the device or the film does not go on
bool FilmSound::fill()
{
    while (const auto portion = ring_->next()) {
        Buffer& buffer = buffers_[portion->buffer];
        const Bytes sound = track_->samples(portion->first, portion->count);
        const int samples = static_cast<int>(sound.size()) / track_->sample_bytes;
        if (!samples)
            return false;
        std::ranges::copy(sound, buffer.data.begin());
        buffer.header.dwBufferLength = static_cast<DWORD>(sound.size());
        if (waveOutWrite(device_, &buffer.header, sizeof buffer.header) != MMSYSERR_NOERROR)
            return false;
        ring_->sent(samples);
    }
    return !ring_->is_over();
}

void FilmSound::play(HWND window, const SoundTrack& track, int64_t from_ms)
{
    stop();
    track_ = &track;
    const int64_t first = std::max(track.sample_at(from_ms), track.start);
    const int samples_each = static_cast<int>(sizeof Buffer::data) / track.sample_bytes;
    if (first >= track.end() || samples_each < 1 || !open(window))
        return;
    start_ms_ = track.ms_of(first);
    buffers_.assign(buffer_count, {});
    for (Buffer& buffer : buffers_) {
        buffer.header.lpData = buffer.data.data();
        buffer.header.dwBufferLength = static_cast<DWORD>(buffer.data.size());
        if (waveOutPrepareHeader(device_, &buffer.header, sizeof buffer.header) != MMSYSERR_NOERROR)
            return stop();
    }
    ring_.emplace(buffer_count, samples_each, first, track.end());
    waveOutPause(device_);  // until there is enough
    const bool goes_on = fill();
    waveOutRestart(device_);
    if (!goes_on)
        stop();
}

void FilmSound::stop()
{
    if (!device_)
        return;
    waveOutReset(device_);
    for (Buffer& buffer : buffers_)
        waveOutUnprepareHeader(device_, &buffer.header, sizeof buffer.header);
    waveOutClose(device_);
    device_ = nullptr;
    for (MSG message; PeekMessageA(&message, window_, MM_WOM_DONE, MM_WOM_DONE, PM_REMOVE);) {
    }  // of these buffers; the next sound must not take them for its own
}

void FilmSound::buffer_done()
{
    if (!device_)
        return;
    ring_->came_back();
    if (!fill())
        stop();
}

std::optional<int64_t> FilmSound::time_ms() const
{
    MMTIME position = {};
    position.wType = TIME_SAMPLES;
    if (!device_ || waveOutGetPosition(device_, &position, sizeof position) != MMSYSERR_NOERROR)
        return std::nullopt;
    const auto ms = [](int64_t count, int64_t rate) { return (count * 1000 + rate / 2) / rate; };
    if (position.wType == TIME_SAMPLES)
        return start_ms_ + ms(position.u.sample, samples_per_second_);
    if (position.wType == TIME_BYTES)
        return start_ms_ + ms(position.u.cb, bytes_per_second_);
    return std::nullopt;
}
