using Bake;
using Xunit;

namespace Nexo.Tests;

public class SoundBakingTests
{
    private static readonly string RecipeFolder = Path.Combine(AppContext.BaseDirectory, "sound");

    [Fact]
    public void EverySoundEffectIsAudibleShortAndClean()
    {
        var effects = SoundEffects.Read(Path.Combine(RecipeFolder, "effects.txt"));
        Assert.NotEmpty(effects.Names);
        Assert.All(effects.Names, name => Assert.All(effects.Synthesize(name), samples =>
        {
            // The melody of an advertisement may be longer, because it plays during the advertisement.
            var maxSeconds = name.StartsWith("ad-", StringComparison.Ordinal) ? 5 : 2.5;
            var seconds = samples.Length / (double)Voices.SampleRate;
            Assert.InRange(seconds, 0.05, maxSeconds);

            var peak = samples.Max(Math.Abs);
            Assert.InRange(peak, 0.05f, 0.86f);

            // A constant offset, or a sudden start or end, would be audible as a click.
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
    public void InstrumentsAreInTune(string instrument, double frequency)
    {
        var samples = Voices.Get(instrument)(frequency, endFrequency: frequency, seconds: 1, new Random(1));

        // Finds the loudest frequency near the expected one. A cent is a hundredth of a semitone.
        var highestPower = 0.0;
        var deviationInCents = 0;
        for (var cents = -40; cents <= 40; cents += 2)
        {
            var power = GetPowerAt(frequency * Math.Pow(2, cents / 1200.0));
            if (power > highestPower)
            {
                highestPower = power;
                deviationInCents = cents;
            }
        }

        Assert.InRange(deviationInCents, -6, 6);

        double GetPowerAt(double testedFrequency)
        {
            var sine = 0.0;
            var cosine = 0.0;
            for (var i = 0; i < samples.Length; i++)
            {
                var angle = Math.Tau * testedFrequency * i / Voices.SampleRate;
                sine += samples[i] * Math.Sin(angle);
                cosine += samples[i] * Math.Cos(angle);
            }

            return (sine * sine) + (cosine * cosine);
        }
    }

    [Fact]
    public void MusicIsQuieterThanEffectsStartsAndEndsSilentlyAndLastsAboutAMinute()
    {
        var effects = SoundEffects.Read(Path.Combine(RecipeFolder, "effects.txt"));
        var effectLoudness = effects.Names.Select(name => effects.Synthesize(name).Min(Mastering.GetLoudness)).Order().ToArray();
        var medianLoudness = effectLoudness[effectLoudness.Length / 2];
        var musicRecipes = Directory.GetFiles(Path.Combine(RecipeFolder, "music"));
        Assert.NotEmpty(musicRecipes);
        Assert.All(musicRecipes, recipe =>
        {
            var music = Song.Read(recipe).Synthesize();
            var leftChannel = music.Where(static (_, i) => i % 2 == 0).ToArray();

            // On average, music is 12 to 15 decibels quieter than a typical effect. Its loudest moment is quieter as well.
            Assert.InRange(Mastering.GetRms(music), medianLoudness / 5.6f, medianLoudness / 4);
            Assert.InRange(Mastering.GetLoudness(leftChannel), 0, medianLoudness * 0.7f);

            Assert.InRange(Math.Abs(leftChannel[0]) + Math.Abs(leftChannel[^1]), 0, 0.02f);

            var seconds = leftChannel.Length / Voices.SampleRate;
            Assert.InRange(seconds, 35, 75);
        });
    }

    /// <summary>
    /// The recipes contain an unknown note, a sound that belongs to no effect, an effect without sounds, an unknown voice, a tempo
    /// of 0, an unknown chord, and a tone number that no chord has.
    /// </summary>
    [Theory]
    [InlineData("effects.txt", "effect a\nwood X4 0.1", "effects.txt(2): error ASSET: 'wood X4 0.1' cannot be read")]
    [InlineData("effects.txt", "wood C4 0.1", "effects.txt(1): error ASSET: 'wood C4 0.1' cannot be read")]
    [InlineData("effects.txt", "effect a\n# wood C4 0.1", "effects.txt(1): error ASSET: the effect 'a' contains no sound")]
    [InlineData("effects.txt", "effect a\nwod C4 0.1", "effects.txt(2): error ASSET: 'wod C4 0.1' cannot be read: 'wod' is unknown")]
    [InlineData("music/tune.txt", "tempo 0", "tune.txt(1): error ASSET: 'tempo 0' cannot be read: the tempo must be")]
    [InlineData("music/tune.txt", "chords C X", "tune.txt(1): error ASSET: 'chords C X' cannot be read")]
    [InlineData("music/tune.txt", "track wood\n0 1 2 3 4 . . .", "tune.txt(2): error ASSET: '0 1 2 3 4 . . .' cannot be read")]
    public void AnErrorNamesTheLineOfTheSoundRecipe(string file, string recipe, string fault)
    {
        using var assets = new AssetFolder();
        assets.AddFile("sound/effects.txt", "").AddFile("sound/music/tune.txt", "").AddFile($"sound/{file}", recipe);
        Assert.Contains(fault, Assert.Throws<AssetException>(() => assets.Bake()).Message);
    }
}
