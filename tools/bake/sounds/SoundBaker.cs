/*
 * Turns music and effect recipes into WAV files and rebuilds only those that are out of date. Bake
 * first reads the recipes it needs on the calling thread and queues one action for each song or
 * effect to rebuild. Only then does Parallel.ForEach synthesise and write, so a recipe that cannot
 * be read stops the run before it writes a sound.
 */
namespace Bake;

/// <summary>Synthesises the sound recipes into the files "effects/NAME-1.wav" (one for each variant) and "music/NAME.wav".</summary>
internal sealed class SoundBaker : IAssetBaker
{
    public IEnumerable<string> Bake(string source, string target)
    {
        var files = new List<string>();
        var pendingWork = new List<Action>();
        foreach (var recipe in Directory.GetFiles(Path.Combine(source, "music"), "*.txt"))
        {
            var path = Path.Combine(target, "music", Path.GetFileNameWithoutExtension(recipe) + ".wav");
            // Listed before the check, so the result also names files that are already up to date.
            files.Add(path);
            if (IsOutdated(path, recipe))
            {
                // Parallel.ForEach would wrap an error in the recipe in an AggregateException.
                var song = Song.Read(recipe);
                pendingWork.Add(() => WriteMusic(song, path));
            }
        }

        var effectsRecipe = Path.Combine(source, "effects.txt");
        var effects = SoundEffects.Read(effectsRecipe);
        foreach (var name in effects.Names)
        {
            var paths = Enumerable.Range(1, effects.GetVariantCount(name))
                .Select(variant => Path.Combine(target, "effects", $"{name}-{variant}.wav")).ToArray();
            files.AddRange(paths);
            // One outdated variant rebuilds all variants of the effect, because they are
            // synthesised as one sequence.
            if (paths.Any(path => IsOutdated(path, effectsRecipe)))
            {
                pendingWork.Add(() => WriteEffect(effects, name, paths));
            }
        }

        // Blocks until the queued actions have ended. They share the effects object, but only read
        // from it.
        Parallel.ForEach(pendingWork, static action => action());
        return files;
    }

    private static void WriteMusic(Song song, string path)
    {
        var samples = song.Synthesize();
        ResourceBaker.WriteAtomically(path, file => Mastering.WriteHalfRateWav(file, channelCount: 2, samples));
    }

    private static void WriteEffect(SoundEffects effects, string name, string[] paths)
    {
        // Pairs by position, so "NAME-1.wav" gets the first transposition.
        foreach (var (samples, path) in effects.Synthesize(name).Zip(paths))
        {
            ResourceBaker.WriteAtomically(path, file => Mastering.WriteWav(file, channelCount: 1, samples));
        }
    }

    /// <summary>Whether the recipe or the synthesiser has changed since the sound file was written.</summary>
    private static bool IsOutdated(string soundFile, string recipe)
    {
        // A missing file yields a time in the year 1601 and so counts as outdated. Equal times
        // count as up to date.
        var writeTime = File.GetLastWriteTimeUtc(soundFile);
        return writeTime < File.GetLastWriteTimeUtc(recipe) || writeTime < File.GetLastWriteTimeUtc(typeof(SoundBaker).Assembly.Location);
    }
}
