/*
 * Parses a recipe file into named effects and renders each effect as a series of transposed
 * variants. Read passes the lines to ReadLine, which adds settings and layers to the effect
 * started last, so the order of the lines matters. Synthesize then has Effect.Mix add up the
 * layers, whose samples come from the functions in Voices, and passes the mix to
 * Mastering.Normalize with the effect's level. The effects do not change once Read has returned.
 */
using System.Globalization;

namespace Bake;

/// <summary>Synthesises the sound effects from their recipes.</summary>
/// <remarks>
/// A recipe starts with "effect NAME". Each following line is a layer: voice, note and duration in seconds, then optionally "at 0.1" (start
/// in seconds), "gain 0.5" and "to C5" (the note to glide to). "turns 0 2 -2" creates variants transposed by semitones, and "level 0.5"
/// sets the loudness.
/// </remarks>
internal sealed class SoundEffects
{
    private readonly Dictionary<string, Effect> _effects = new(StringComparer.Ordinal);
    /// <summary>
    /// Needed only while reading: the effect to which the next line belongs, or null before the
    /// first "effect" line.
    /// </summary>
    private Effect? _lastEffect;

    private SoundEffects()
    {
    }

    public IEnumerable<string> Names => _effects.Keys;

    public static SoundEffects Read(string path)
    {
        var effects = new SoundEffects();
        var lineNumber = 0;
        foreach (var line in File.ReadLines(path))
        {
            lineNumber++;
            // Parsing errors gain the path and line number here. A repeated effect name is among
            // them, because Dictionary.Add throws an ArgumentException.
            try
            {
                effects.ReadLine(line.Split(' ', StringSplitOptions.RemoveEmptyEntries));
            }
            catch (Exception e) when (e is FormatException or ArgumentException or KeyNotFoundException)
            {
                throw new AssetException(path, $"'{line.Trim()}' cannot be read: {e.Message}", lineNumber);
            }
        }

        // If no effect is silent, FirstOrDefault returns a default pair, whose key is null. An
        // effect without layers must not get through, because Max in Mix throws on an empty list.
        var silentEffect = effects._effects.FirstOrDefault(static effect => effect.Value.Layers.Count == 0).Key;
        return silentEffect == null ? effects : throw new AssetException(path, $"the effect '{silentEffect}' contains no sound");
    }

    /// <summary>
    /// Must equal the number of arrays that Synthesize yields, because the baker derives the file
    /// names from it.
    /// </summary>
    public int GetVariantCount(string name) => _effects[name].Transpositions.Length;

    /// <summary>Synthesises all variants of an effect at their final loudness.</summary>
    public IEnumerable<float[]> Synthesize(string name)
    {
        const int MaxVariants = 8;
        // This is an iterator, so the lookup and the synthesis run only as the caller enumerates.
        var effect = _effects[name];
        // string.GetHashCode differs between processes, so the hash is computed by hand. For "a"
        // it is 7 * 31 + 97 = 314, which gives the variants the seeds 2512, 2513 and 2514.
        var nameHash = name.Aggregate(7, static (hash, letter) => (hash * 31) + letter);
        for (var variant = 0; variant < effect.Transpositions.Length; variant++)
        {
            // A fixed seed makes every build produce the same sounds.
            var random = new Random((nameHash * MaxVariants) + variant);
            yield return Mastering.Normalize(effect.Mix(effect.Transpositions[variant], random), effect.Level);
        }
    }

    private void ReadLine(string[] words)
    {
        // The "#" must be a word of its own: "#note" would be read as a layer. An "effect" line
        // with more or fewer than two words also ends up in the default case and fails there.
        switch (words)
        {
            case [] or ["#", ..]:
                break;
            case ["effect", var name]:
                _lastEffect = new Effect();
                _effects.Add(name, _lastEffect);
                break;
            case ["turns", .. var semitones]:
                GetLastEffect().Transpositions = [.. semitones.Select(static text => double.Parse(text, CultureInfo.InvariantCulture))];
                break;
            case ["level", var level]:
                GetLastEffect().Level = float.Parse(level, CultureInfo.InvariantCulture);
                break;
            default:
                GetLastEffect().Layers.Add(Layer.Read(words));
                break;
        }
    }

    private Effect GetLastEffect() => _lastEffect ?? throw new FormatException("a line 'effect NAME' must come first");

    private sealed class Effect
    {
        public List<Layer> Layers { get; } = [];

        /// <summary>The transposition of each variant in semitones.</summary>
        public double[] Transpositions { get; set; } = [0, 1, -1];

        /// <summary>How loud the effect is, relative to the standard loudness of all effects. The default is 0.5.</summary>
        public float Level { get; set; } = 0.5f;

        public float[] Mix(double semitones, Random random)
        {
            // Twelve semitones double the frequency; one semitone multiplies it by about 1.0595,
            // so 440 Hz becomes about 466 Hz.
            var frequencyFactor = Math.Pow(2, semitones / 12);
            // The layers draw from the same random generator in turn, so reordering them in a
            // recipe can change their noise.
            var layers = Layers.ConvertAll(layer =>
                (Start: (int)(layer.StartSeconds * Voices.SampleRate), Samples: layer.Synthesize(frequencyFactor, random), layer.Gain));
            // The mix ends with the layer that ends last. A layer of 0.2 seconds at 0.1 needs 4800
            // + 9600 = 14400 samples.
            var mix = new float[layers.Max(static layer => layer.Start + layer.Samples.Length)];
            foreach (var (start, samples, gain) in layers)
            {
                for (var i = 0; i < samples.Length; i++)
                {
                    mix[start + i] += gain * samples[i];
                }
            }

            return mix;
        }
    }

    private sealed record Layer(Voice Voice, double Frequency, double EndFrequency, double Seconds, double StartSeconds, float Gain)
    {
        public static Layer Read(string[] words)
        {
            // Three fixed words plus pairs of option and value always make an odd count. "bell C5
            // 0.4 gain" has four words and is rejected, which keeps words[i + 1] below within the
            // array.
            var hasAllValues = words.Length >= 3 && words.Length % 2 == 1;
            if (!hasAllValues)
            {
                throw new FormatException("write a voice, a note and a duration, and then a value after each option");
            }

            var voice = Voices.Get(words[0]);
            var frequency = Notes.GetFrequency(words[1]);
            var seconds = double.Parse(words[2], CultureInfo.InvariantCulture);
            // The end frequency equals the start frequency unless "to" changes it, so the note
            // does not glide by default.
            var layer = new Layer(voice, frequency, EndFrequency: frequency, seconds, StartSeconds: 0, Gain: 1);
            for (var i = 3; i < words.Length; i += 2)
            {
                var option = words[i];
                var value = words[i + 1];
                // If an option is repeated, its last value wins.
                layer = option switch
                {
                    "at" => layer with { StartSeconds = double.Parse(value, CultureInfo.InvariantCulture) },
                    "gain" => layer with { Gain = float.Parse(value, CultureInfo.InvariantCulture) },
                    "to" => layer with { EndFrequency = Notes.GetFrequency(value) },
                    _ => throw new FormatException($"'{option}' is unknown; write at, gain or to"),
                };
            }

            return layer;
        }

        /// <summary>
        /// Both frequencies get the same factor, so a glide spans the same interval in each
        /// variant. Mix applies the gain and the start time.
        /// </summary>
        public float[] Synthesize(double frequencyFactor, Random random) =>
            Voice(Frequency * frequencyFactor, EndFrequency * frequencyFactor, Seconds, random);
    }
}
