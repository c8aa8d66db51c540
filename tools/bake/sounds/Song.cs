using System.Globalization;

namespace Bake;

/// <summary>Synthesises a piece of music as a seamless loop, from a recipe in a text file.</summary>
/// <remarks>
/// "tempo" is in quarter notes per minute. "chords" lists the chord of each bar, or two chords separated by a slash ("F/G").
/// "track VOICE gain 0.3 pan -0.2 length 0.9 shift 12" starts an instrument. The lines below it contain its bars, separated by "|", with
/// eight eighth notes each: a note, "." for a rest, or a digit for a tone of the current chord (0 root, 1 third, 2 fifth, 3 octave). If
/// there are fewer bars than chords, the bars repeat. "rest" adds bars at the end in which the music fades out.
/// </remarks>
internal sealed class Song
{
    private const int EighthsPerBar = 8;
    private const int MinTempo = 20;
    private const int MaxTempo = 400;

    /// <summary>
    /// The RMS amplitude of every piece of music, measured over its whole length. Effects are measured at their loudest moment, and are
    /// about 13 dB louder.
    /// </summary>
    private const float TargetLoudness = 0.024f;
    private const float ReverbAmount = 0.16f;

    /// <summary>The chords of each bar. A chord consists of the MIDI note numbers of its tones.</summary>
    private readonly List<int[][]> _chords = [];
    private readonly List<Track> _tracks = [];
    private double _secondsPerEighth = 0.3;

    /// <summary>The delay of every second eighth note (swing), as a fraction of the duration of an eighth note.</summary>
    private double _swing;
    private int _restBarCount;

    /// <summary>The number of samples of each channel.</summary>
    private int ChannelLength => (int)((_chords.Count + _restBarCount) * EighthsPerBar * _secondsPerEighth * Voices.SampleRate);

    public static Song Read(string path)
    {
        var song = new Song();
        var lineNumber = 0;
        foreach (var line in File.ReadLines(path))
        {
            lineNumber++;
            try
            {
                song.ReadLine(line.Split(' ', StringSplitOptions.RemoveEmptyEntries));
            }
            catch (Exception e) when (e is FormatException or ArgumentException or KeyNotFoundException)
            {
                throw new AssetException(path, $"'{line.Trim()}' cannot be read: {e.Message}", lineNumber);
            }
        }

        return song;
    }

    /// <summary>Synthesises the music as interleaved stereo samples.</summary>
    public float[] Synthesize()
    {
        var left = new float[ChannelLength];
        var right = new float[ChannelLength];
        foreach (var track in _tracks)
        {
            AddTrack(track, left, right);
        }

        // Slightly different rooms for both channels make the reverb sound wide.
        Reverb.Apply(left, ReverbAmount, roomSize: 1);
        Reverb.Apply(right, ReverbAmount, roomSize: 1.07);
        var stereo = new float[2 * ChannelLength];
        for (var i = 0; i < ChannelLength; i++)
        {
            stereo[2 * i] = left[i];
            stereo[(2 * i) + 1] = right[i];
        }

        var gain = TargetLoudness / Mastering.GetRms(stereo);
        return Array.ConvertAll(stereo, sample => sample * gain);
    }

    private void ReadLine(string[] words)
    {
        switch (words)
        {
            case [] or ["#", ..]:
                break;
            case ["tempo", var quartersPerMinute]:
                var secondsPerQuarter = 60 / ParseTempo(quartersPerMinute);
                _secondsPerEighth = secondsPerQuarter / 2;
                break;
            case ["swing", var swing]:
                _swing = double.Parse(swing, CultureInfo.InvariantCulture);
                break;
            case ["rest", var barCount]:
                _restBarCount = int.Parse(barCount, CultureInfo.InvariantCulture);
                break;
            case ["chords", .. var chords]:
                _chords.AddRange(chords.Select(static bar => Array.ConvertAll(bar.Split('/'), Notes.ParseChord)));
                break;
            case ["track", var voice, .. var options]:
                _tracks.Add(Track.Read(voice, options));
                break;
            default:
                ReadBars(string.Join(' ', words));
                break;
        }
    }

    /// <summary>Parses a tempo in quarter notes per minute.</summary>
    private static double ParseTempo(string text)
    {
        var tempo = double.Parse(text, CultureInfo.InvariantCulture);
        if (tempo is >= MinTempo and <= MaxTempo)
        {
            return tempo;
        }

        throw new FormatException($"the tempo must be between {MinTempo} and {MaxTempo}");
    }

    private void ReadBars(string line)
    {
        foreach (var bar in line.Split('|', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            var notes = bar.Split(' ');
            if (notes.Length != EighthsPerBar)
            {
                throw new FormatException($"the bar '{bar}' has {notes.Length} eighths instead of {EighthsPerBar}");
            }

            Array.ForEach(notes, CheckNote);
            _tracks[^1].Bars.Add(notes);
        }
    }

    /// <summary>Throws an exception unless the text is a rest, a tone of the current chord or a note.</summary>
    private static void CheckNote(string text)
    {
        if (text is not ("." or "0" or "1" or "2" or "3"))
        {
            Notes.ParseNote(text);
        }
    }

    private void AddTrack(Track track, float[] left, float[] right)
    {
        if (track.Bars.Count == 0)
        {
            return;
        }

        // The seed depends only on the track, so that every build produces the same music.
        var random = new Random(track.Bars.Count + (int)(track.Gain * 1000));
        for (var bar = 0; bar < _chords.Count; bar++)
        {
            var notes = track.Bars[bar % track.Bars.Count];
            for (var eighth = 0; eighth < EighthsPerBar; eighth++)
            {
                if (notes[eighth] != ".")
                {
                    AddNote(track, bar, eighth, GetNoteNumber(notes[eighth], bar, eighth) + track.Transposition, random, left, right);
                }
            }
        }
    }

    /// <summary>
    /// Returns the MIDI note number for a note such as "C4". A digit stands for a tone of the current chord, where 0 is the root.
    /// </summary>
    private int GetNoteNumber(string text, int bar, int eighth)
    {
        if (!char.IsAsciiDigit(text[0]))
        {
            return Notes.ParseNote(text);
        }

        var chords = _chords[bar];
        var chord = chords[eighth * chords.Length / EighthsPerBar];
        return chord[text[0] - '0'];
    }

    /// <summary>
    /// Synthesises a note and adds it to both channels. Its time and loudness vary slightly at random, as if a musician had played it.
    /// </summary>
    private void AddNote(Track track, int bar, int eighth, int noteNumber, Random random, float[] left, float[] right)
    {
        var swingDelay = eighth % 2 == 1 ? _swing * _secondsPerEighth : 0;
        var randomDelay = random.NextDouble() * 0.006;
        var seconds = (((bar * EighthsPerBar) + eighth) * _secondsPerEighth) + (swingDelay + randomDelay);
        var start = (int)(seconds * Voices.SampleRate);
        var accent = eighth % 4 == 0 ? 1 : 0.8;
        var gain = track.Gain * (float)(accent * (0.9 + (0.2 * random.NextDouble())));
        var frequency = Notes.GetFrequency(noteNumber);
        var samples = track.Voice(frequency, frequency, track.NoteSeconds, random);
        AddToChannels(samples, start, gain, track.Pan, left, right);
    }

    /// <summary>Adds a note to both channels. If it lasts beyond the end, it continues at the beginning, because the music loops.</summary>
    private void AddToChannels(float[] samples, int start, float gain, float pan, float[] left, float[] right)
    {
        var leftFactor = Math.Min(1, 1 - pan);
        var rightFactor = Math.Min(1, 1 + pan);
        for (var i = 0; i < samples.Length; i++)
        {
            var position = (start + i) % ChannelLength;
            left[position] += samples[i] * gain * leftFactor;
            right[position] += samples[i] * gain * rightFactor;
        }
    }

    private sealed class Track(Voice voice)
    {
        public Voice Voice => voice;

        public List<string[]> Bars { get; } = [];

        public float Gain { get; private set; } = 0.3f;

        /// <summary>The stereo position from -1 (left) to 1 (right).</summary>
        public float Pan { get; private set; }

        /// <summary>The duration of each note of this track, in seconds.</summary>
        public double NoteSeconds { get; private set; } = 1;

        /// <summary>The transposition in semitones.</summary>
        public int Transposition { get; private set; }

        public static Track Read(string voice, string[] options)
        {
            var track = new Track(Voices.Get(voice));
            if (options.Length % 2 != 0)
            {
                throw new FormatException($"the option '{options[^1]}' has no value");
            }

            for (var i = 0; i < options.Length; i += 2)
            {
                var value = float.Parse(options[i + 1], CultureInfo.InvariantCulture);
                switch (options[i])
                {
                    case "gain":
                        track.Gain = value;
                        break;
                    case "pan":
                        track.Pan = value;
                        break;
                    case "length":
                        track.NoteSeconds = value;
                        break;
                    case "shift":
                        track.Transposition = (int)value;
                        break;
                    default:
                        throw new FormatException($"'{options[i]}' is unknown; write gain, pan, length or shift");
                }
            }

            return track;
        }
    }
}

/// <summary>Adds the reverb of a small wooden room.</summary>
internal static class Reverb
{
    /// <summary>The delays of the echoes from the walls, in seconds.</summary>
    private static readonly double[] EchoSeconds = [0.0297, 0.0371, 0.0411, 0.0437];

    /// <summary>Adds reverb to the samples of a sound loop. The reverb at the end of the loop continues at its beginning.</summary>
    /// <param name="roomSize">The size of the room, relative to its normal size of 1.</param>
    public static void Apply(float[] samples, float amount, double roomSize)
    {
        var reverb = new float[samples.Length];
        foreach (var seconds in EchoSeconds)
        {
            AddEcho(samples, reverb, delay: (int)(seconds * roomSize * Voices.SampleRate));
        }

        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] += amount * reverb[i];
        }
    }

    /// <summary>Adds a repeating echo that becomes quieter and duller each time (a comb filter with a low-pass filter).</summary>
    private static void AddEcho(float[] samples, float[] reverb, int delay)
    {
        const float LowPassFactor = 0.4f;
        const float Feedback = 0.74f;
        var delayLine = new float[delay];
        var lowPass = 0f;

        // The first pass only fills the delay line, so that the reverb of the end is heard at the beginning.
        for (var i = 0; i < 2 * samples.Length; i++)
        {
            var echo = delayLine[i % delay];
            lowPass += LowPassFactor * (echo - lowPass);
            delayLine[i % delay] = samples[i % samples.Length] + (Feedback * lowPass);
            if (i >= samples.Length)
            {
                reverb[i - samples.Length] += echo;
            }
        }
    }
}
