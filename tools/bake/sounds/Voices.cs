namespace Bake;

/// <summary>Synthesises a note with a peak amplitude of about 1.</summary>
/// <param name="frequency">The frequency in hertz.</param>
/// <param name="glideTo">The frequency at the end of the note. Only some voices glide.</param>
internal delegate float[] Voice(double frequency, double glideTo, double seconds, Random random);

/// <summary>The synthesised instruments and natural sounds from which all sounds of the game are made.</summary>
internal static class Voices
{
    public const int SampleRate = 48000;

    public static readonly IReadOnlyDictionary<string, Voice> All = new Dictionary<string, Voice>(StringComparer.Ordinal)
    {
        ["wood"] = Wood,
        ["kalimba"] = Kalimba,
        ["string"] = String,
        ["bell"] = Bell,
        ["drop"] = Drop,
        ["thump"] = Thump,
        ["leaf"] = Leaf,
        ["breath"] = Breath,
        ["brook"] = Brook,
        ["bird"] = Bird,
        ["moo"] = Moo,
        ["cluck"] = Cluck,
    };

    /// <summary>A wooden bar struck with a soft mallet.</summary>
    private static float[] Wood(double frequency, double glideTo, double seconds, Random random) =>
        Partials(frequency, seconds, random, 0.006, (1, 1, 0.16), (3.93, 0.22, 0.045), (9.6, 0.07, 0.012));

    /// <summary>A metal tine plucked with the thumb.</summary>
    private static float[] Kalimba(double frequency, double glideTo, double seconds, Random random) =>
        Partials(frequency, seconds, random, 0.004, (1, 1, 0.42), (2, 0.12, 0.2), (5.42, 0.1, 0.04));

    private static float[] Bell(double frequency, double glideTo, double seconds, Random random) =>
        Partials(frequency, seconds, random, 0, (1, 1, 0.5), (2.01, 0.45, 0.35), (3.02, 0.25, 0.22), (4.9, 0.12, 0.12));

    /// <summary>A gut string (Karplus-Strong synthesis): a burst of noise that circulates in a delay line with a low-pass filter.</summary>
    private static float[] String(double frequency, double glideTo, double seconds, Random random)
    {
        var samples = Silence(seconds);
        // The low-pass filter below delays the wave by a fraction of a sample.
        var period = (SampleRate / frequency) - 0.38;
        var loop = new double[(int)period + 1];
        var soft = 0.0;
        for (var i = 0; i < loop.Length; i++)
        {
            soft += 0.45 * ((random.NextDouble() * 2) - 1 - soft);
            loop[i] = soft * 1.6;
        }

        // Remove the offset, because a string swings around its rest position.
        var rest = loop.Average();
        for (var i = 0; i < loop.Length; i++)
        {
            loop[i] -= rest;
        }

        var loss = Math.Pow(0.001, 1 / (frequency * 1.6));
        var before = 0.0;
        var tuning = period - (int)period;
        for (int i = 0, at = 0; i < samples.Length; i++)
        {
            var next = loop[(at + 1) % loop.Length];
            var value = ((1 - tuning) * next) + (tuning * loop[at]);
            samples[i] = (float)value;
            loop[at] = loss * ((0.62 * value) + (0.38 * before));
            before = value;
            at = (at + 1) % loop.Length;
        }

        return Fade(samples, 0.001, 0.05);
    }

    /// <summary>A round tone that glides to another pitch and fades out, like a bubble or a pop.</summary>
    private static float[] Drop(double frequency, double glideTo, double seconds, Random random)
    {
        var samples = Silence(seconds);
        var phase = 0.0;
        for (var i = 0; i < samples.Length; i++)
        {
            var part = (double)i / samples.Length;
            phase += frequency * Math.Pow(glideTo / frequency, Math.Sqrt(part)) / SampleRate;
            samples[i] = (float)((Math.Sin(Math.Tau * phase) + (0.12 * Math.Sin(2 * Math.Tau * phase))) * Math.Exp(-4.5 * part));
        }

        return Fade(samples, 0.004, 0.01);
    }

    /// <summary>A soft, heavy object that falls on soil.</summary>
    private static float[] Thump(double frequency, double glideTo, double seconds, Random random)
    {
        var samples = Drop(frequency, frequency * 0.5, seconds, random);
        var noise = Leaf(frequency * 5, frequency * 2, Math.Min(seconds, 0.07), random);
        for (var i = 0; i < noise.Length; i++)
        {
            samples[i] += 0.35f * noise[i];
        }

        return samples;
    }

    /// <summary>Rustling leaves, straw or paper: noise filtered around a pitch.</summary>
    private static float[] Leaf(double frequency, double glideTo, double seconds, Random random)
    {
        var samples = Silence(seconds);
        double low = 0, band = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var part = (double)i / samples.Length;
            var center = 2 * Math.Sin(Math.PI * Math.Min(0.24, frequency * Math.Pow(glideTo / frequency, part) / SampleRate));
            low += center * band;
            band += center * ((random.NextDouble() * 2) - 1 - low - (0.55 * band));
            samples[i] = (float)(band * Math.Sin(Math.PI * Math.Pow(part, 0.35)) * Math.Exp(-2 * part));
        }

        return Fade(samples, 0.003, 0.02);
    }

    /// <summary>A long, soft background tone with a slight vibrato.</summary>
    private static float[] Breath(double frequency, double glideTo, double seconds, Random random)
    {
        var samples = Silence(seconds);
        for (var i = 0; i < samples.Length; i++)
        {
            var time = (double)i / SampleRate;
            var sway = 1 + (0.0025 * Math.Sin(Math.Tau * 4.3 * time));
            samples[i] = (float)(Math.Sin(Math.Tau * frequency * sway * time) + (0.18 * Math.Sin(2 * Math.Tau * frequency * time)) + (0.06 * Math.Sin(3 * Math.Tau * frequency * time)));
        }

        return Fade(samples, seconds * 0.3, seconds * 0.45);
    }

    /// <summary>A brook: murmuring water of varying pitch with small bubbles.</summary>
    private static float[] Brook(double frequency, double glideTo, double seconds, Random random)
    {
        var samples = Silence(seconds);
        double low = 0, band = 0, swell = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            swell += 0.0002 * ((random.NextDouble() * 2) - 1 - (0.02 * swell));
            var center = 2 * Math.Sin(Math.PI * frequency * (0.8 + Math.Clamp(swell * 12, -0.3, 0.3)) / SampleRate);
            low += center * band;
            band += center * ((random.NextDouble() * 2) - 1 - low - (0.9 * band));
            samples[i] = (float)(0.4 * band);
        }

        for (var at = 0.3; at < seconds - 0.3; at += 0.05 + (0.3 * random.NextDouble()))
        {
            var pitch = frequency * (0.5 + random.NextDouble());
            var bubble = Drop(pitch, pitch * 1.5, 0.03 + (0.04 * random.NextDouble()), random);
            for (var i = 0; i < bubble.Length; i++)
            {
                samples[(int)(at * SampleRate) + i] += 0.16f * bubble[i];
            }
        }

        return Fade(samples, seconds * 0.4, seconds * 0.4);
    }

    /// <summary>A bird: short whistles that glide between random pitches.</summary>
    private static float[] Bird(double frequency, double glideTo, double seconds, Random random)
    {
        var samples = Silence(seconds);
        var at = 0.0;
        while (at < seconds - 0.2)
        {
            var length = 0.06 + (0.11 * random.NextDouble());
            var (from, to) = (frequency * (0.85 + (0.35 * random.NextDouble())), frequency * (0.85 + (0.35 * random.NextDouble())));
            var phase = 0.0;
            for (var i = 0; i < length * SampleRate; i++)
            {
                var part = i / (length * SampleRate);
                phase += (from + ((to - from) * part) + (frequency * 0.05 * Math.Sin(Math.PI * part))) / SampleRate;
                samples[(int)(at * SampleRate) + i] += (float)(Math.Sin(Math.Tau * phase) * Math.Pow(Math.Sin(Math.PI * part), 2));
            }

            at += length + 0.02 + (0.06 * random.NextDouble());
        }

        return samples;
    }

    /// <summary>A cow: the sound of a throat, shaped by a mouth that opens and closes.</summary>
    private static float[] Moo(double frequency, double glideTo, double seconds, Random random) =>
        Throat(frequency, glideTo, seconds, random, 0.02, part =>
        {
            var open = Math.Sin(Math.PI * Math.Clamp((part - 0.12) / 0.8, 0, 1));
            return (280 + (330 * open), 700 + (350 * open), 2300);
        });

    /// <summary>A hen: a single short syllable with rising pitch.</summary>
    private static float[] Cluck(double frequency, double glideTo, double seconds, Random random) =>
        Throat(frequency, glideTo, seconds, random, 0.12, part => (750 + (500 * part), 1700 + (400 * part), 3300));

    private static float[] Throat(
        double frequency, double glideTo, double seconds, Random random, double roughness, Func<double, (double First, double Second, double Third)> mouth)
    {
        var samples = Silence(seconds);
        var formants = new Resonance[3];
        double phase = 0, pulse = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var part = (double)i / samples.Length;
            var pitch = frequency * Math.Pow(glideTo / frequency, part) * (1 + (0.06 * Math.Sin(Math.PI * part))) * (1 + (0.008 * Math.Sin(Math.Tau * 5 * i / SampleRate)));
            phase = (phase + (pitch / SampleRate)) % 1;
            pulse += 0.35 * ((phase < 0.4 ? Math.Sin(Math.PI * phase / 0.4) : 0) - 0.25 + (roughness * ((random.NextDouble() * 2) - 1)) - pulse);
            var (first, second, third) = mouth(part);
            samples[i] = (float)(formants[0].Next(pulse, first, 90) + (0.5 * formants[1].Next(pulse, second, 130)) + (0.18 * formants[2].Next(pulse, third, 220)));
        }

        return Fade(samples, seconds * 0.12, seconds * 0.3);
    }

    private static float[] Partials(double frequency, double seconds, Random random, double knock, params ReadOnlySpan<(double Ratio, double Gain, double Decay)> partials)
    {
        var samples = Silence(seconds);
        var stretch = Math.Pow(440 / frequency, 0.35);
        foreach (var (ratio, gain, decay) in partials)
        {
            var pitch = frequency * ratio;
            for (var i = 0; pitch < SampleRate * 0.45 && i < samples.Length; i++)
            {
                var time = (double)i / SampleRate;
                samples[i] += (float)(gain * Math.Sin(Math.Tau * pitch * time) * Math.Exp(-time / (decay * stretch)));
            }
        }

        var soft = 0.0;
        for (var i = 0; i < knock * 4 * SampleRate && i < samples.Length; i++)
        {
            soft += 0.3 * ((random.NextDouble() * 2) - 1 - soft);
            samples[i] += (float)(0.5 * soft * Math.Exp(-i / (knock * SampleRate)));
        }

        return Fade(samples, 0.002, Math.Min(0.06, seconds / 3));
    }

    private static float[] Silence(double seconds) => new float[(int)(seconds * SampleRate)];

    private static float[] Fade(float[] samples, double rise, double fall)
    {
        var (up, down) = (Math.Max(1, (int)(rise * SampleRate)), Math.Max(1, (int)(fall * SampleRate)));
        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] *= Math.Min(1, Math.Min((float)i / up, (float)(samples.Length - 1 - i) / down));
        }

        return samples;
    }

    /// <summary>A band-pass filter that resonates at a given frequency.</summary>
    private struct Resonance
    {
        private double _last;
        private double _beforeLast;

        public double Next(double input, double frequency, double width)
        {
            var radius = Math.Exp(-Math.PI * width / SampleRate);
            var value = ((1 - radius) * 6 * input) + (2 * radius * Math.Cos(Math.Tau * frequency / SampleRate) * _last) - (radius * radius * _beforeLast);
            (_beforeLast, _last) = (_last, value);
            return value;
        }
    }
}
