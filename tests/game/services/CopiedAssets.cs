using Nexo;

namespace Game.Tests.Services;

/// <summary>A copy of the program's assets in a temporary folder, from which files can be removed for a while.</summary>
internal sealed class CopiedAssets : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("assets-").FullName;

    public CopiedAssets()
    {
        foreach (var file in Directory.EnumerateFiles(Resources.Folder, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(_folder, Path.GetRelativePath(Resources.Folder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }

    /// <param name="path">The path of a file or folder, relative to the assets.</param>
    public void Hide(string path) => Directory.Move(Path.Combine(_folder, path), GetHiddenPath(path));

    public void Restore(string path) => Directory.Move(GetHiddenPath(path), Path.Combine(_folder, path));

    /// <summary>Replaces the first occurrence of a text in a file.</summary>
    public void Edit(string path, string text, string replacement)
    {
        var file = Path.Combine(_folder, path);
        var content = File.ReadAllText(file);
        var position = content.IndexOf(text, StringComparison.Ordinal);
        File.WriteAllText(file, content.Remove(position, text.Length).Insert(position, replacement));
    }

    /// <summary>Makes the running program read its assets from this copy.</summary>
    public void Use() => Resources.Folder = _folder;

    public void Dispose()
    {
        // Sounds are read on another thread until the reset.
        StaticState.Reset();
        Directory.Delete(_folder, recursive: true);
    }

    private string GetHiddenPath(string path) => Path.Combine(_folder, "away-" + Path.GetFileName(path));
}
