using System.Globalization;

namespace Bake;

/// <summary>Reads the recipe of a piece of music and synthesises it as a seamless loop.</summary>
/// <remarks>
/// "tempo" is in quarter notes per minute. "chords" lists the chord of each bar, or two chords separated by a slash ("F/G").
/// "track VOICE gain 0.3 pan -0.2 length 0.9 shift 12" starts an instrument. The lines below it contain its bars, separated by "|", with
/// eight eighth notes each: a note, "." for a rest, or a digit for a tone of the current chord (0 root, 1 third, 2 fifth, 3 octave). If
/// there are fewer bars than chords, the bars repeat. "rest" adds bars at the end in which the music fades out.
/// </remarks>
internal sealed class Song
{
    private const int Eighths = 8;

    /// <summary>
    /// The RMS amplitude of every piece: about 14 dB below the effects, whose loudness is measured at their loudest moment.
    /// </summary>
    private const float Level = 0.024f;
    private readonly List<string[]> _chords = [];
    private readonly List<Track> _tracks = [];
    private double _eighth = 0.3;
    private double _swing;
    private int _rest;

    private int Length => (int)((_chords.Count + _rest) * Eighths * _eighth * Voices.SampleRate);

    public static Song Read(string path)
    {
        var song = new Song();
        var number = 0;
        foreach (var line in File.ReadLines(path))
        {
            number++;
            try
            {
                song.Read(line.Split(' ', StringSplitOptions.RemoveEmptyEntries));
            }
            catch (Exception e) when (e is FormatException or ArgumentException or KeyNotFoundException or IndexOutOfRangeException)
            {
                throw new AssetException(path, $"'{line.Trim()}' cannot be read: {e.Message}", number);
            }
        }

        return song;
    }

    /// <summary>Synthesises the music as interleaved stereo samples.</summary>
    public float[] Play()
    {
        var (left, right) = (new float[Length], new float[Length]);
        foreach (var track in _tracks)
        {
            Play(track, left, right);
        }

        Room.Fill(left, 0.16f, 1);
        Room.Fill(right, 0.16f, 1.07);
        var both = new float[2 * Length];
        for (var i = 0; i < Length; i++)
        {
            both[2 * i] = left[i];
            both[(2 * i) + 1] = right[i];
        }

        var gain = Level / Mastering.Power(both);
        return Array.ConvertAll(both, sample => sample * gain);
    }

    private void Read(string[] words)
    {
        switch (words)
        {
            case [] or ["#", ..]:
                break;
            case ["tempo", var tempo]:
                _eighth = 30 / double.Parse(tempo, CultureInfo.InvariantCulture);
                break;
            case ["swing", var swing]:
                _swing = double.Parse(swing, CultureInfo.InvariantCulture);
                break;
            case ["rest", var bars]:
                _rest = int.Parse(bars, CultureInfo.InvariantCulture);
                break;
            case ["chords", .. var chords]:
                _chords.AddRange(chords.Select(c => c.Split('/')));
                break;
            case ["track", var voice, .. var settings]:
                _tracks.Add(Track.Read(voice, settings));
                break;
            default:
                foreach (var bar in string.Join(' ', words).Split('|', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
                {
                    var notes = bar.Split(' ');
                    if (notes.Length != Eighths)
                    {
                        throw new FormatException($"the bar '{bar}' has {notes.Length} eighths instead of {Eighths}");
                    }

                    _tracks[^1].Bars.Add(notes);
                }

                break;
        }
    }

    private void Play(Track track, float[] left, float[] right)
    {
        var random = new Random(track.Bars.Count + (int)(track.Gain * 1000));
        for (var bar = 0; bar < _chords.Count && track.Bars.Count > 0; bar++)
        {
            var notes = track.Bars[bar % track.Bars.Count];
            for (var i = 0; i < Eighths; i++)
            {
                if (notes[i] == ".")
                {
                    continue;
                }

                var chords = _chords[bar];
                var number = char.IsAsciiDigit(notes[i][0])
                    ? Notes.Chord(chords[i * chords.Length / Eighths])[notes[i][0] - '0'] + track.Shift
                    : Notes.Number(notes[i]) + track.Shift;
                var late = (i % 2 == 1 ? _swing * _eighth : 0) + (random.NextDouble() * 0.006);
                var start = (int)(((((bar * Eighths) + i) * _eighth) + late) * Voices.SampleRate);
                var touch = track.Gain * (float)((i % 4 == 0 ? 1 : 0.8) * (0.9 + (0.2 * random.NextDouble())));
                Add(track.Voice(Notes.Frequency(number), Notes.Frequency(number), track.Seconds, random), start, touch, track.Pan, left, right);
            }
        }
    }

    // Notes that last beyond the end continue at the beginning, because the music loops.
    private void Add(float[] samples, int start, float gain, float pan, float[] left, float[] right)
    {
        for (var i = 0; i < samples.Length; i++)
        {
            var at = (start + i) % Length;
            left[at] += samples[i] * gain * Math.Min(1, 1 - pan);
            right[at] += samples[i] * gain * Math.Min(1, 1 + pan);
        }
    }

    private sealed class Track(Voice voice)
    {
        public Voice Voice => voice;

        public List<string[]> Bars { get; } = [];

        public float Gain { get; private set; } = 0.3f;

        public float Pan { get; private set; }

        public double Seconds { get; private set; } = 1;

        /// <summary>The transposition in semitones.</summary>
        public int Shift { get; private set; }

        public static Track Read(string voice, string[] settings)
        {
            var track = new Track(Voices.All[voice]);
            for (var i = 0; i < settings.Length; i += 2)
            {
                var value = float.Parse(settings[i + 1], CultureInfo.InvariantCulture);
                switch (settings[i])
                {
                    case "gain":
                        track.Gain = value;
                        break;
                    case "pan":
                        track.Pan = value;
                        break;
                    case "length":
                        track.Seconds = value;
                        break;
                    case "shift":
                        track.Shift = (int)value;
                        break;
                    default:
                        throw new FormatException($"'{settings[i]}' is none of gain, pan, length, shift");
                }
            }

            return track;
        }
    }
}

/// <summary>Adds the reverb of a small wooden room.</summary>
internal static class Room
{
    private static readonly double[] Ways = [0.0297, 0.0371, 0.0411, 0.0437];

    /// <summary>Adds reverb to samples that are played in a loop.</summary>
    public static void Fill(float[] samples, float amount, double size)
    {
        var echoes = new float[samples.Length];
        foreach (var way in Ways)
        {
            var loop = new float[(int)(way * size * Voices.SampleRate)];
            var soft = 0f;

            // The first pass only fills the delay line, so that the reverb of the end is heard at the beginning.
            for (var i = 0; i < 2 * samples.Length; i++)
            {
                ref var echo = ref loop[i % loop.Length];
                soft += 0.4f * (echo - soft);
                var heard = echo;
                echo = samples[i % samples.Length] + (0.74f * soft);
                if (i >= samples.Length)
                {
                    echoes[i - samples.Length] += heard;
                }
            }
        }

        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] += amount * echoes[i];
        }
    }
}
