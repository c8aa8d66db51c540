namespace Bake;

/// <summary>An instrument or natural sound: a function that synthesises a note with a peak amplitude of about 1.</summary>
/// <param name="frequency">The frequency in hertz.</param>
/// <param name="endFrequency">The frequency at the end of the note. Only some voices glide.</param>
internal delegate float[] Voice(double frequency, double endFrequency, double seconds, Random random);

/// <summary>Synthesises the instruments and natural sounds from which all of the game's sounds are made.</summary>
internal static class Voices
{
    public const int SampleRate = 48000;

    private static readonly Dictionary<string, Voice> ByName = new Dictionary<string, Voice>(StringComparer.Ordinal)
    {
        ["wood"] = Wood,
        ["kalimba"] = Kalimba,
        ["string"] = PluckedString,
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

    /// <exception cref="FormatException">There is no voice with this name.</exception>
    public static Voice Get(string name) =>
        ByName.GetValueOrDefault(name) ?? throw new FormatException($"'{name}' is unknown; write {string.Join(", ", ByName.Keys)}");

    /// <summary>Synthesises the sound of a wooden bar that is struck with a soft mallet.</summary>
    private static float[] Wood(double frequency, double endFrequency, double seconds, Random random) =>
        Partials(frequency, seconds, random, 0.006, (1, 1, 0.16), (3.93, 0.22, 0.045), (9.6, 0.07, 0.012));

    /// <summary>Synthesises the sound of a kalimba: a metal tine that is plucked with the thumb.</summary>
    private static float[] Kalimba(double frequency, double endFrequency, double seconds, Random random) =>
        Partials(frequency, seconds, random, 0.004, (1, 1, 0.42), (2, 0.12, 0.2), (5.42, 0.1, 0.04));

    private static float[] Bell(double frequency, double endFrequency, double seconds, Random random) =>
        Partials(frequency, seconds, random, 0, (1, 1, 0.5), (2.01, 0.45, 0.35), (3.02, 0.25, 0.22), (4.9, 0.12, 0.12));

    /// <summary>
    /// Synthesises a plucked gut string with the Karplus-Strong algorithm: a burst of noise circulates in a delay line with a low-pass
    /// filter.
    /// </summary>
    private static float[] PluckedString(double frequency, double endFrequency, double seconds, Random random)
    {
        // The low-pass filter averages each sample with the previous one. This delays the wave by a fraction of a sample.
        const double CurrentSampleWeight = 0.62;
        const double PreviousSampleWeight = 0.38;
        const double FilterDelay = PreviousSampleWeight;
        var samples = CreateSamples(seconds);
        var period = (SampleRate / frequency) - FilterDelay;
        var wholeSamples = (int)period;
        var delayLine = CreateNoiseBurst(wholeSamples + 1, random);

        // The string fades to a thousandth of its amplitude within 1.6 seconds.
        var damping = Math.Pow(0.001, 1 / (frequency * 1.6));
        var previous = 0.0;
        var fraction = period - wholeSamples;
        var position = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var nextPosition = (position + 1) % delayLine.Length;
            var value = ((1 - fraction) * delayLine[nextPosition]) + (fraction * delayLine[position]);
            samples[i] = (float)value;
            delayLine[position] = damping * ((CurrentSampleWeight * value) + (PreviousSampleWeight * previous));
            previous = value;
            position = nextPosition;
        }

        return Fade(samples, fadeInSeconds: 0.001, fadeOutSeconds: 0.05);
    }

    /// <summary>Returns soft noise that starts the vibration of a plucked string.</summary>
    private static double[] CreateNoiseBurst(int length, Random random)
    {
        const double LowPassFactor = 0.45;

        // Makes up for the loudness that the filter removes.
        const double Gain = 1.6;
        var noise = new double[length];
        var lowPass = 0.0;
        for (var i = 0; i < length; i++)
        {
            lowPass += LowPassFactor * (GetNoise(random) - lowPass);
            noise[i] = lowPass * Gain;
        }

        // Remove the offset, because a string swings around its rest position.
        var offset = noise.Average();
        return Array.ConvertAll(noise, value => value - offset);
    }

    /// <summary>Synthesises a round tone that glides to another pitch and fades out, like a bubble or a pop.</summary>
    private static float[] Drop(double frequency, double endFrequency, double seconds, Random random)
    {
        const double OvertoneGain = 0.12;
        const double DecayRate = 4.5;
        var samples = CreateSamples(seconds);
        var phase = 0.0;
        for (var i = 0; i < samples.Length; i++)
        {
            var progress = (double)i / samples.Length;

            // The square root makes the pitch change faster at the start.
            phase += frequency * Math.Pow(endFrequency / frequency, Math.Sqrt(progress)) / SampleRate;
            var tone = Math.Sin(Math.Tau * phase) + (OvertoneGain * Math.Sin(2 * Math.Tau * phase));
            samples[i] = (float)(tone * Math.Exp(-DecayRate * progress));
        }

        return Fade(samples, fadeInSeconds: 0.004, fadeOutSeconds: 0.01);
    }

    /// <summary>Synthesises the thud of a soft, heavy object that falls on soil.</summary>
    private static float[] Thump(double frequency, double endFrequency, double seconds, Random random)
    {
        var samples = Drop(frequency, frequency * 0.5, seconds, random);
        var noise = Leaf(frequency * 5, frequency * 2, Math.Min(seconds, 0.07), random);
        for (var i = 0; i < noise.Length; i++)
        {
            samples[i] += 0.35f * noise[i];
        }

        return samples;
    }

    /// <summary>Synthesises rustling leaves, straw or paper, by filtering noise around a pitch.</summary>
    private static float[] Leaf(double frequency, double endFrequency, double seconds, Random random)
    {
        // The filter becomes unstable at higher frequencies.
        const double MaxCenter = 0.24;
        var samples = CreateSamples(seconds);
        var filter = new BandPassFilter(damping: 0.55);
        for (var i = 0; i < samples.Length; i++)
        {
            var progress = (double)i / samples.Length;
            var center = Math.Min(MaxCenter, frequency * Math.Pow(endFrequency / frequency, progress) / SampleRate);
            var noise = filter.Filter(GetNoise(random), center);

            // The exponent moves the loudest moment towards the start.
            var envelope = Math.Sin(Math.PI * Math.Pow(progress, 0.35));
            samples[i] = (float)(noise * envelope * Math.Exp(-2 * progress));
        }

        return Fade(samples, fadeInSeconds: 0.003, fadeOutSeconds: 0.02);
    }

    /// <summary>Synthesises a long, soft background tone with a slight vibrato.</summary>
    private static float[] Breath(double frequency, double endFrequency, double seconds, Random random)
    {
        var samples = CreateSamples(seconds);
        for (var i = 0; i < samples.Length; i++)
        {
            var time = (double)i / SampleRate;
            var vibrato = 1 + (0.0025 * Math.Sin(Math.Tau * 4.3 * time));
            var fundamental = Math.Sin(Math.Tau * frequency * vibrato * time);
            var secondHarmonic = Math.Sin(2 * Math.Tau * frequency * time);
            var thirdHarmonic = Math.Sin(3 * Math.Tau * frequency * time);
            samples[i] = (float)(fundamental + (0.18 * secondHarmonic) + (0.06 * thirdHarmonic));
        }

        return Fade(samples, fadeInSeconds: seconds * 0.3, fadeOutSeconds: seconds * 0.45);
    }

    /// <summary>Synthesises the sound of a brook: murmuring water of varying pitch, with small bubbles.</summary>
    private static float[] Brook(double frequency, double endFrequency, double seconds, Random random)
    {
        var samples = CreateSamples(seconds);
        var filter = new BandPassFilter(damping: 0.9);
        var drift = 0.0;
        for (var i = 0; i < samples.Length; i++)
        {
            // The pitch of the murmur wanders randomly, but never far.
            drift += 0.0002 * (GetNoise(random) - (0.02 * drift));
            var center = frequency * (0.8 + Math.Clamp(drift * 12, -0.3, 0.3)) / SampleRate;
            samples[i] = (float)(0.4 * filter.Filter(GetNoise(random), center));
        }

        // The bubbles follow each other at random intervals.
        for (var start = 0.3; start < seconds - 0.3; start += 0.05 + (0.3 * random.NextDouble()))
        {
            var pitch = frequency * (0.5 + random.NextDouble());
            var bubble = Drop(pitch, pitch * 1.5, 0.03 + (0.04 * random.NextDouble()), random);
            for (var i = 0; i < bubble.Length; i++)
            {
                samples[(int)(start * SampleRate) + i] += 0.16f * bubble[i];
            }
        }

        return Fade(samples, fadeInSeconds: seconds * 0.4, fadeOutSeconds: seconds * 0.4);
    }

    /// <summary>Synthesises birdsong: short whistles that glide between random pitches.</summary>
    private static float[] Bird(double frequency, double endFrequency, double seconds, Random random)
    {
        var samples = CreateSamples(seconds);
        var start = 0.0;
        while (start < seconds - 0.2)
        {
            var whistleSeconds = 0.06 + (0.11 * random.NextDouble());
            var firstPitch = frequency * (0.85 + (0.35 * random.NextDouble()));
            var lastPitch = frequency * (0.85 + (0.35 * random.NextDouble()));
            var whistleLength = whistleSeconds * SampleRate;
            var firstSample = (int)(start * SampleRate);
            var phase = 0.0;
            for (var i = 0; i < whistleLength; i++)
            {
                var progress = i / whistleLength;
                var bend = frequency * 0.05 * Math.Sin(Math.PI * progress);
                phase += (firstPitch + ((lastPitch - firstPitch) * progress) + bend) / SampleRate;
                var loudness = Math.Pow(Math.Sin(Math.PI * progress), 2);
                samples[firstSample + i] += (float)(Math.Sin(Math.Tau * phase) * loudness);
            }

            start += whistleSeconds + 0.02 + (0.06 * random.NextDouble());
        }

        return samples;
    }

    /// <summary>Synthesises the moo of a cow. Its tone changes as the mouth opens and closes.</summary>
    private static float[] Moo(double frequency, double endFrequency, double seconds, Random random) =>
        Throat(frequency, endFrequency, seconds, random, 0.02, static progress =>
        {
            var openness = Math.Sin(Math.PI * Math.Clamp((progress - 0.12) / 0.8, 0, 1));
            return (280 + (330 * openness), 700 + (350 * openness), 2300);
        });

    /// <summary>Synthesises the cluck of a hen: a single short syllable with rising formants.</summary>
    private static float[] Cluck(double frequency, double endFrequency, double seconds, Random random) =>
        Throat(frequency, endFrequency, seconds, random, 0.12, static progress => (750 + (500 * progress), 1700 + (400 * progress), 3300));

    /// <summary>Synthesises an animal's voice: pulses of the vocal cords, shaped by three resonances (formants) of the mouth.</summary>
    /// <param name="roughness">The amount of noise in the voice.</param>
    /// <param name="getFormants">Returns the frequencies of the formants for the progress of the note, from 0 to 1.</param>
    private static float[] Throat(
        double frequency,
        double endFrequency,
        double seconds,
        Random random,
        double roughness,
        Func<double, (double First, double Second, double Third)> getFormants)
    {
        var samples = CreateSamples(seconds);
        var formants = new Resonance[3];
        var phase = 0.0;
        var pulse = 0.0;
        for (var i = 0; i < samples.Length; i++)
        {
            var progress = (double)i / samples.Length;
            var rise = 1 + (0.06 * Math.Sin(Math.PI * progress));
            var vibrato = 1 + (0.008 * Math.Sin(Math.Tau * 5 * i / SampleRate));
            var pitch = frequency * Math.Pow(endFrequency / frequency, progress) * rise * vibrato;
            phase = (phase + (pitch / SampleRate)) % 1;
            var opening = phase < 0.4 ? Math.Sin(Math.PI * phase / 0.4) : 0;
            pulse += 0.35 * (opening - 0.25 + (roughness * GetNoise(random)) - pulse);

            var (first, second, third) = getFormants(progress);
            samples[i] = (float)(formants[0].Filter(pulse, first, bandwidth: 90)
                + (0.5 * formants[1].Filter(pulse, second, bandwidth: 130))
                + (0.18 * formants[2].Filter(pulse, third, bandwidth: 220)));
        }

        return Fade(samples, fadeInSeconds: seconds * 0.12, fadeOutSeconds: seconds * 0.3);
    }

    /// <summary>Synthesises a sound of several fading overtones that starts with a short knock.</summary>
    /// <param name="knockSeconds">The duration of the knock, or 0 for none.</param>
    /// <param name="partials">
    /// The frequency of each overtone relative to the note, its loudness, and the time in seconds in which it fades.
    /// </param>
    private static float[] Partials(
        double frequency,
        double seconds,
        Random random,
        double knockSeconds,
        params ReadOnlySpan<(double Ratio, double Gain, double Decay)> partials)
    {
        var samples = CreateSamples(seconds);

        // Low notes last longer than high ones.
        var decayFactor = Math.Pow(440 / frequency, 0.35);
        foreach (var (ratio, gain, decay) in partials)
        {
            var pitch = frequency * ratio;
            var isAudible = pitch < SampleRate * 0.45;
            for (var i = 0; isAudible && i < samples.Length; i++)
            {
                var time = (double)i / SampleRate;
                samples[i] += (float)(gain * Math.Sin(Math.Tau * pitch * time) * Math.Exp(-time / (decay * decayFactor)));
            }
        }

        var lowPass = 0.0;
        for (var i = 0; i < knockSeconds * 4 * SampleRate && i < samples.Length; i++)
        {
            lowPass += 0.3 * (GetNoise(random) - lowPass);
            samples[i] += (float)(0.5 * lowPass * Math.Exp(-i / (knockSeconds * SampleRate)));
        }

        return Fade(samples, fadeInSeconds: 0.002, fadeOutSeconds: Math.Min(0.06, seconds / 3));
    }

    /// <summary>Returns a random sample of white noise, from -1 to 1.</summary>
    private static double GetNoise(Random random) => (random.NextDouble() * 2) - 1;

    private static float[] CreateSamples(double seconds) => new float[(int)(seconds * SampleRate)];

    /// <summary>Fades the beginning and the end of a sound, and returns the same array.</summary>
    private static float[] Fade(float[] samples, double fadeInSeconds, double fadeOutSeconds)
    {
        var fadeInLength = Math.Max(1, (int)(fadeInSeconds * SampleRate));
        var fadeOutLength = Math.Max(1, (int)(fadeOutSeconds * SampleRate));
        for (var i = 0; i < samples.Length; i++)
        {
            var fadeIn = (float)i / fadeInLength;
            var fadeOut = (float)(samples.Length - 1 - i) / fadeOutLength;
            samples[i] *= Math.Min(1, Math.Min(fadeIn, fadeOut));
        }

        return samples;
    }

    /// <summary>A band-pass filter whose centre frequency can change with every sample (a state-variable filter).</summary>
    private struct BandPassFilter(double damping)
    {
        private double _low;
        private double _band;

        /// <param name="center">The centre frequency as a fraction of the sample rate.</param>
        public double Filter(double input, double center)
        {
            var coefficient = 2 * Math.Sin(Math.PI * center);
            _low += coefficient * _band;
            _band += coefficient * (input - _low - (damping * _band));
            return _band;
        }
    }

    /// <summary>A band-pass filter that resonates at a given frequency.</summary>
    private struct Resonance
    {
        private double _previous;
        private double _beforePrevious;

        public double Filter(double input, double frequency, double bandwidth)
        {
            var radius = Math.Exp(-Math.PI * bandwidth / SampleRate);
            var feedback = 2 * radius * Math.Cos(Math.Tau * frequency / SampleRate) * _previous;
            var value = ((1 - radius) * 6 * input) + feedback - (radius * radius * _beforePrevious);
            _beforePrevious = _previous;
            _previous = value;
            return value;
        }
    }
}
