/*
 * Checks the sound recipes that lie beside the test program by synthesizing them and measuring the
 * samples. Effects are checked for length, peak, offset and clicks, voices for their pitch, and
 * music for its loudness relative to the effects. A last test checks that a faulty recipe is
 * reported with its file and line.
 */
using Bake;
using Xunit;

namespace Nexo.Tests;

public class SoundsTests
{
    private static readonly string Recipes = Path.Combine(AppContext.BaseDirectory, "sound");

    [Fact]
    public void EachEffectOfTheGameIsAudibleShortAndClean()
    {
        var effects = SoundEffects.Read(Path.Combine(Recipes, "effects.txt"));
        // Synthesize returns several sample arrays for one name, and each of them has to pass.
        Assert.All(effects.Names, name => Assert.All(effects.Synthesize(name), samples =>
        {
            // The melody of an advertisement goes on beside it.
            var longest = name.StartsWith("ad-", StringComparison.Ordinal) ? 5 : 2.5;
            Assert.InRange(samples.Length / (double)Voices.SampleRate, 0.05, longest);
            // The lower limit catches silence, and the upper one keeps the peak clear of full
            // scale at 1.
            Assert.InRange(samples.Max(Math.Abs), 0.05f, 0.86f);
            // An average away from zero means a constant offset, which clicks when the sound
            // starts or stops, as does a first or last sample far from zero.
            Assert.InRange(Math.Abs(samples.Average()), 0, 0.004f);
            Assert.InRange(Math.Abs(samples[0]), 0, 0.01f);
            Assert.InRange(Math.Abs(samples[^1]), 0, 0.01f);
        }));
    }

    [Theory]
    [InlineData("kalimba", 523.25)]
    [InlineData("wood", 220)]
    [InlineData("string", 196)]
    [InlineData("string", 523.25)]
    public void VoicesAreInTune(string voice, double frequency)
    {
        // The fixed seed makes the samples the same in each run.
        var samples = Voices.ByName[voice](frequency, frequency, 1, new Random(1));
        double best = 0, found = 0;
        for (var cents = -40; cents <= 40; cents += 2)
        {
            // An octave has 1200 cents, so -40 cents is a factor of about 0.977.
            var tried = frequency * Math.Pow(2, cents / 1200.0);
            var (sine, cosine) = (0.0, 0.0);
            for (var i = 0; i < samples.Length; i++)
            {
                // Correlating with both sine and cosine makes the sum of their squares independent
                // of the phase of the tone.
                sine += samples[i] * Math.Sin(Math.Tau * tried * i / Voices.SampleRate);
                cosine += samples[i] * Math.Cos(Math.Tau * tried * i / Voices.SampleRate);
            }

            if ((sine * sine) + (cosine * cosine) > best)
            {
                (best, found) = ((sine * sine) + (cosine * cosine), cents);
            }
        }

        Assert.InRange(found, -6, 6);
    }

    [Fact]
    public void MusicStaysBehindTheEffectsWithoutGettingLostAndGoesOverIntoTheNextPieceWithoutASeam()
    {
        var effects = SoundEffects.Read(Path.Combine(Recipes, "effects.txt"));
        // An effect counts with its quietest version. The median of the sorted values keeps a few
        // extreme effects from shifting the scale for the music.
        var loudness = effects.Names.Select(name => effects.Synthesize(name).Min(Mastering.GetLoudness)).Order().ToArray();
        var usual = loudness[loudness.Length / 2];
        Assert.All(Directory.GetFiles(Path.Combine(Recipes, "music")), recipe =>
        {
            var music = Song.Read(recipe).Synthesize();
            // The samples of both channels alternate, and those at even positions belong to the
            // left one.
            var left = music.Where(static (_, i) => i % 2 == 0).ToArray();

            // 12 to 15 decibels.
            Assert.InRange(Mastering.GetRms(music), usual / 5.6f, usual / 4);
            Assert.InRange(Mastering.GetLoudness(left), 0, usual * 0.7f);
            Assert.InRange(Math.Abs(left[0]) + Math.Abs(left[^1]), 0, 0.02f);
            // The integer division drops the fraction, so 75.9 seconds still pass.
            Assert.InRange(left.Length / Voices.SampleRate, 35, 75);
        });
    }

    /// <summary>
    /// The first recipe contains an unknown note, and the second a sound before any effect has been
    /// named.
    /// </summary>
    [Theory]
    [InlineData("effect a\nwood X4 0.1", "recipe.txt(2): error ASSET: 'wood X4 0.1' cannot be read")]
    [InlineData("wood C4 0.1", "recipe.txt(1): error ASSET: 'wood C4 0.1' cannot be read")]
    public void AFaultInARecipeIsNamedWithItsPlace(string recipe, string fault)
    {
        using var host = new HeadlessHost();
        var path = Path.Combine(host.DataFolder, "recipe.txt");
        File.WriteAllText(path, recipe);
        Assert.Contains(fault, Assert.Throws<AssetException>(() => SoundEffects.Read(path)).Message);
    }
}
