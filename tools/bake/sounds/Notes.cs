using System.Globalization;

namespace Bake;

/// <summary>Parses notes such as "C4", "F#5" or "Bb3", frequencies such as "320", and chords such as "Am".</summary>
internal static class Notes
{
    /// <summary>The letters of the notes, indexed by their distance from C in semitones.</summary>
    private const string NoteNames = "C D EF G A B";
    private const int SemitonesPerOctave = 12;

    public static double GetFrequency(string text) =>
        double.TryParse(text, CultureInfo.InvariantCulture, out var frequency) ? frequency : GetFrequency(ParseNote(text));

    /// <summary>Returns the frequency of a MIDI note number in hertz. Number 69 is A4 at 440 Hz.</summary>
    public static double GetFrequency(double noteNumber) => 440 * Math.Pow(2, (noteNumber - 69) / SemitonesPerOctave);

    /// <summary>Parses a note such as "F#5" and returns its MIDI note number.</summary>
    public static int ParseNote(string note)
    {
        var semitone = note.Length == 0 ? -1 : NoteNames.IndexOf(char.ToUpperInvariant(note[0]), StringComparison.Ordinal);
        var accidental = note.Length > 1 ? note[1] : ' ';
        var alteration = accidental switch
        {
            '#' => 1,
            'b' => -1,
            _ => 0,
        };
        var octaveStart = alteration == 0 ? 1 : 2;
        if (semitone < 0 || !int.TryParse(note.AsSpan(octaveStart), CultureInfo.InvariantCulture, out var octave))
        {
            throw new FormatException($"'{note}' is not a note; write C4, F#5 or Bb3");
        }

        return (SemitonesPerOctave * (octave + 1)) + semitone + alteration;
    }

    /// <summary>
    /// Returns the root, third, fifth and octave of a chord such as "C" or "Am" as MIDI note numbers. The root is between C3 and B3.
    /// </summary>
    public static int[] ParseChord(string name)
    {
        var isMinor = name.EndsWith('m');
        var rootName = isMinor ? name[..^1] : name;
        var root = ParseNote(rootName + "3");
        var third = isMinor ? 3 : 4;
        const int Fifth = 7;
        return [root, root + third, root + Fifth, root + SemitonesPerOctave];
    }
}
