#pragma once
// The soft sound of the navigation panel.
#include <QByteArray>
#include <functional>
#include <optional>

struct sound {
    int channels, bits, rate;
    QByteArray samples;
};

/// The sound in a WAV file: PCM of 8 or 16 bits, mono or stereo. Null for anything else.
std::optional<sound> read_wave(const QByteArray &file);

/// Plays the sound file of the settings, or the program's own where that can't be read. It returns at once, and is
/// silent without a sound device.
void play_hover_sound();

/// Gets each sound in place of the device where it is set.
extern std::function<void(const sound &)> speaker_stand_in;
