/*
 * Bakes music and effect recipes into WAV files, skipping those newer than both their recipe and
 * this assembly. Bake collects the paths and queues an action for each outdated song or effect,
 * then runs the actions in parallel and returns the paths, including those it skipped.
 */
namespace Bake;

/// <summary>Synthesises the sound recipes into the files "effects/NAME-1.wav" (one for each variant) and "music/NAME.wav".</summary>
internal sealed class Sounds : IAssetKind
{
    public IEnumerable<string> Bake(string source, string target)
    {
        // Read even if no sound is outdated, because the names and variant counts determine the
        // returned paths.
        var effects = Effects.Read(Path.Combine(source, "effects.txt"));
        var files = new List<string>();
        var work = new List<Action>();
        foreach (var recipe in Directory.GetFiles(Path.Combine(source, "music"), "*.txt"))
        {
            var music = Path.Combine(target, "music", Path.GetFileNameWithoutExtension(recipe) + ".wav");
            files.Add(music);
            // A file that does not exist yet has a write time in 1601, so it counts as old.
            if (IsOld(music, recipe))
            {
                // The song is read and played only when the action runs, on a thread of
                // Parallel.ForEach.
                work.Add(() => Bakery.Write(music, file => Mastering.WriteSoft(file, 2, Song.Read(recipe).Play())));
            }
        }

        foreach (var name in effects.Names)
        {
            var variants = effects.VariantsOf(name);
            var paths = Enumerable.Range(1, variants).Select(i => Path.Combine(target, "effects", $"{name}-{i}.wav")).ToArray();
            files.AddRange(paths);
            if (paths.Any(path => IsOld(path, Path.Combine(source, "effects.txt"))))
            {
                work.Add(() => Write(effects, name, paths));
            }
        }

        Parallel.ForEach(work, static action => action());
        return files;
    }

    private static void Write(Effects effects, string name, string[] paths)
    {
        // Samples and paths are matched by position, so their order must agree.
        foreach (var (samples, path) in effects.Play(name).Zip(paths))
        {
            Bakery.Write(path, file => Mastering.Write(file, 1, samples));
        }
    }

    /// <summary>Whether the recipe or the synthesiser has changed since the sound file was written.</summary>
    private static bool IsOld(string made, string recipe) =>
        File.GetLastWriteTimeUtc(made) < File.GetLastWriteTimeUtc(recipe)
        || File.GetLastWriteTimeUtc(made) < File.GetLastWriteTimeUtc(typeof(Sounds).Assembly.Location);
}
