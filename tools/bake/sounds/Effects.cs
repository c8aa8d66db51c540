/*
 * Turns a text file of recipes into sample arrays, in two stages. Read goes through the file once
 * and fills one Effect per "effect" line, to which the lines below it add layers or settings. Play
 * then renders an effect once for each entry of its Turns: Mix asks each layer for its samples and
 * sums them, and Mastering finishes the sum at the effect's Level.
 */
using System.Globalization;

namespace Bake;

/// <summary>Reads the recipes of the sound effects and synthesises them.</summary>
/// <remarks>
/// A recipe starts with "effect NAME". Each following line is a layer: voice, note and duration in seconds, then optionally "at 0.1" (start
/// in seconds), "gain 0.5" and "to C5" (the note to glide to). "turns 0 2 -2" creates variants transposed by semitones, and "level 0.5"
/// sets the loudness.
/// </remarks>
internal sealed class Effects
{
    private readonly Dictionary<string, Effect> _effects = new(StringComparer.Ordinal);

    private Effects()
    {
    }

    public IEnumerable<string> Names => _effects.Keys;

    public static Effects Read(string path)
    {
        var effects = new Effects();
        // Stays null until the first "effect" line. A layer or setting above that line therefore
        // causes a NullReferenceException, which the catch below reports with its line number.
        Effect? current = null;
        var number = 0;
        foreach (var line in File.ReadLines(path))
        {
            number++;
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            try
            {
                switch (words)
                {
                    case [] or ["#", ..]:
                        break;
                    case ["effect", var name]:
                        // Add throws on a duplicate name, so a second recipe cannot silently
                        // replace the first.
                        effects._effects.Add(name, current = new Effect());
                        break;
                    case ["turns", .. var turns]:
                        current!.Turns = [.. turns.Select(t => double.Parse(t, CultureInfo.InvariantCulture))];
                        break;
                    case ["level", var level]:
                        current!.Level = float.Parse(level, CultureInfo.InvariantCulture);
                        break;
                    default:
                        // Also receives malformed settings, such as "level" without a value, which
                        // Layer.Read then tries to parse as a layer.
                        current!.Layers.Add(Layer.Read(words));
                        break;
                }
            }
            catch (Exception e) when (e is FormatException or ArgumentException or NullReferenceException or IndexOutOfRangeException or KeyNotFoundException)
            {
                throw new AssetException(path, $"'{line.Trim()}' cannot be read: {e.Message}", number);
            }
        }

        return effects;
    }

    public int VariantsOf(string name) => _effects[name].Turns.Length;

    /// <summary>Synthesises all variants of an effect at their final loudness.</summary>
    public IEnumerable<float[]> Play(string name)
    {
        var effect = _effects[name];
        for (var variant = 0; variant < effect.Turns.Length; variant++)
        {
            // The seed depends only on the name and variant, so repeated builds draw the same
            // random numbers; string.GetHashCode would differ between processes. For "a", the sum
            // is 7 * 31 + 97 = 314, so the variants use 2512, 2513 and so on.
            var random = new Random((name.Aggregate(7, (sum, letter) => (sum * 31) + letter) * 8) + variant);
            yield return Mastering.Finish(effect.Mix(effect.Turns[variant], random), effect.Level);
        }
    }

    private sealed class Effect
    {
        public List<Layer> Layers { get; } = [];

        public double[] Turns { get; set; } = [0, 1, -1];

        public float Level { get; set; } = 0.5f;

        /// <summary>
        /// Needs at least one layer, because Max throws on an empty list. The layers share one
        /// random generator in recipe order, so reordering them can change the sound.
        /// </summary>
        public float[] Mix(double turn, Random random)
        {
            // Twelve semitones double the frequency: turn 12 gives 2, and turn -12 gives 0.5.
            var factor = Math.Pow(2, turn / 12);
            var played = Layers.ConvertAll(layer => (Start: (int)(layer.At * Voices.SampleRate), Samples: layer.Play(factor, random), layer.Gain));
            // Lasts until the latest end of a layer: 100 samples from 0 and 80 from 50 need 130.
            var mixed = new float[played.Max(p => p.Start + p.Samples.Length)];
            foreach (var (start, samples, gain) in played)
            {
                for (var i = 0; i < samples.Length; i++)
                {
                    mixed[start + i] += gain * samples[i];
                }
            }

            return mixed;
        }
    }

    private sealed record Layer(Voice Voice, double Frequency, double GlideTo, double Seconds, double At, float Gain)
    {
        public static Layer Read(string[] words)
        {
            var frequency = Notes.Frequency(words[1]);
            // Without "to", the glide ends at the frequency where it starts.
            var layer = new Layer(Voices.All[words[0]], frequency, frequency, double.Parse(words[2], CultureInfo.InvariantCulture), 0, 1);
            for (var i = 3; i < words.Length; i += 2)
            {
                layer = words[i] switch
                {
                    "at" => layer with { At = double.Parse(words[i + 1], CultureInfo.InvariantCulture) },
                    "gain" => layer with { Gain = float.Parse(words[i + 1], CultureInfo.InvariantCulture) },
                    "to" => layer with { GlideTo = Notes.Frequency(words[i + 1]) },
                    _ => throw new FormatException($"'{words[i]}' is none of at, gain, to"),
                };
            }

            return layer;
        }

        /// <summary>
        /// Scaling both frequencies keeps the interval of the glide, while the duration stays the
        /// same.
        /// </summary>
        public float[] Play(double factor, Random random) => Voice(Frequency * factor, GlideTo * factor, Seconds, random);
    }
}
