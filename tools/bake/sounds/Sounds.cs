namespace Bake;

/// <summary>Plays the recipes into sound files: "effects/NAME-1.wav" and so on, and "music.wav".</summary>
internal sealed class Sounds : IAssetKind
{
    public IEnumerable<string> Bake(string source, string target)
    {
        var effects = Effects.Read(Path.Combine(source, "effects.txt"));
        var files = new List<string>();
        var music = Path.Combine(target, "music.wav");
        var work = new List<Action>();
        if (IsOld(music, Path.Combine(source, "music.txt")))
        {
            work.Add(() => Bakery.Write(music, file => Mastering.Write(file, 2, Song.Read(Path.Combine(source, "music.txt")).Play())));
        }

        files.Add(music);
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
        foreach (var (samples, path) in effects.Play(name).Zip(paths))
        {
            Bakery.Write(path, file => Mastering.Write(file, 1, samples));
        }
    }

    /// <summary>Whether the recipe or the synthesiser has changed since.</summary>
    private static bool IsOld(string made, string recipe) =>
        File.GetLastWriteTimeUtc(made) < File.GetLastWriteTimeUtc(recipe)
        || File.GetLastWriteTimeUtc(made) < File.GetLastWriteTimeUtc(typeof(Sounds).Assembly.Location);
}
