using Nexo;

namespace Game.Tests.Services;

/// <summary>The program's assets in a folder of their own, where some of them can be missing for a while.</summary>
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

    /// <param name="path">A file or a folder.</param>
    public void TakeAway(string path) => Directory.Move(Path.Combine(_folder, path), Away(path));

    public void BringBack(string path) => Directory.Move(Away(path), Path.Combine(_folder, path));

    /// <summary>Lets the running program read from here.</summary>
    public void Use() => Resources.Folder = _folder;

    public void Dispose()
    {
        // Sounds are read on another thread until then.
        ProcessState.Reset();
        Directory.Delete(_folder, true);
    }

    private string Away(string path) => Path.Combine(_folder, "away-" + Path.GetFileName(path));
}
