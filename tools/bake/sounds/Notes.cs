using System.Globalization;

namespace Bake;

/// <summary>Parses notes such as "C4", "F#5" or "Bb3", frequencies such as "320", and chords such as "Am".</summary>
internal static class Notes
{
    private const string Steps = "C D EF G A B";

    public static double Frequency(string text) =>
        double.TryParse(text, CultureInfo.InvariantCulture, out var frequency) ? frequency : Frequency(Number(text));

    /// <summary>Returns the frequency of a MIDI note number in hertz. Number 69 is A4 at 440 Hz.</summary>
    public static double Frequency(double number) => 440 * Math.Pow(2, (number - 69) / 12);

    public static int Number(string note)
    {
        var step = note.Length == 0 ? -1 : Steps.IndexOf(char.ToUpperInvariant(note[0]), StringComparison.Ordinal);
        var sign = note.Length > 1 && note[1] is '#' or 'b' ? 1 : 0;
        if (step < 0 || !int.TryParse(note.AsSpan(1 + sign), CultureInfo.InvariantCulture, out var octave))
        {
            throw new FormatException($"'{note}' is no note; write C4, F#5 or Bb3");
        }

        return (12 * (octave + 1)) + step + (sign == 0 ? 0 : note[1] == '#' ? 1 : -1);
    }

    /// <summary>
    /// Returns the root, third, fifth and octave of a chord such as "C" or "Am" as MIDI note numbers. The root is between C3 and B3.
    /// </summary>
    public static int[] Chord(string name)
    {
        var isMinor = name.EndsWith('m');
        var root = Number((isMinor ? name[..^1] : name) + "3");
        return [root, root + (isMinor ? 3 : 4), root + 7, root + 12];
    }
}
