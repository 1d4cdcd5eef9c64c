#include "finance/sound.h"

#include "core/session/settings.h"
#include <QFile>
#include <QGuiApplication>
#include <QThreadPool>
#include <QtEndian>
#include <al.h>
#include <alc.h>
#include <atomic>

std::function<void(const sound &)> speaker_stand_in;

static QByteArray chunk_of(const QByteArray &file, const char *name)
{
    for (qint64 at = 12; at + 8 <= file.size();) {
        const qint64 size = qFromLittleEndian<quint32>(file.data() + at + 4);
        if (file.mid(at, 4) == name)
            return file.mid(at + 8, size);
        at += 8 + size + size % 2;
    }
    return {};
}

std::optional<sound> read_wave(const QByteArray &file)
{
    const QByteArray format = chunk_of(file, "fmt ");
    if (!file.startsWith("RIFF") || format.size() < 16)
        return {};
    const auto word = [&](int at) { return int(qFromLittleEndian<quint16>(format.data() + at)); };
    const sound read{word(2), word(14), qFromLittleEndian<qint32>(format.data() + 4), chunk_of(file, "data")};
    const bool is_pcm = word(0) == 1;
    if (!is_pcm || read.channels < 1 || read.channels > 2 || (read.bits != 8 && read.bits != 16) || read.rate <= 0
        || read.samples.isEmpty())
        return {};
    return read;
}

static std::optional<sound> read_sound(const QString &path)
{
    constexpr int most_bytes = 1 << 20;
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? read_wave(file.read(most_bytes)) : std::nullopt;
}

static void play_in_current_context(const sound &played)
{
    constexpr ALenum formats[2][2] = {{AL_FORMAT_MONO8, AL_FORMAT_MONO16}, {AL_FORMAT_STEREO8, AL_FORMAT_STEREO16}};
    const int frame = played.channels * played.bits / 8, frames = int(played.samples.size()) / frame;
    ALuint buffer = 0, source = 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, formats[played.channels - 1][played.bits == 16], played.samples.data(), frames * frame,
                 played.rate);
    alGenSources(1, &source);
    alSourcei(source, AL_BUFFER, ALint(buffer));
    alSourcePlay(source);
    QThread::msleep(std::min(frames * 1000LL / played.rate, 3000LL) + 100); // the device lags behind
    alDeleteSources(1, &source);
    alDeleteBuffers(1, &buffer);
}

/// Holds the device only while it plays. False when there is none.
static bool play_to_its_end(const sound &played)
{
    ALCdevice *device = alcOpenDevice(nullptr);
    if (!device)
        return false;
    if (ALCcontext *context = alcCreateContext(device, nullptr)) {
        alcMakeContextCurrent(context);
        play_in_current_context(played);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
    }
    alcCloseDevice(device);
    return true;
}

void play_hover_sound()
{
    static std::atomic<bool> ready = true; // false while a sound plays, and for good without a device
    const QString path = settings::sound_path();
    if (path.isEmpty() || !ready)
        return;
    std::optional<sound> played = read_sound(path);
    if (!played)
        played = read_sound(":/sounds/hover.wav");
    if (speaker_stand_in)
        return speaker_stand_in(played.value());
    if (QGuiApplication::platformName() == "offscreen")
        return;
    ready = false;
    QThreadPool::globalInstance()->start([played = played.value()] { ready = play_to_its_end(played); });
}
