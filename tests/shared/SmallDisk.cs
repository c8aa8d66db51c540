using System.Diagnostics;

namespace Nexo.Tests;

/// <summary>A disk of one megabyte that can be filled up. Skips the test where nobody may mount one.</summary>
internal sealed class SmallDisk : IDisposable
{
    private readonly string _filler;

    /// <param name="folder">Where it is mounted; in a folder of its own if none is given.</param>
    public SmallDisk(string? folder = null)
    {
        Folder = folder == null ? Directory.CreateTempSubdirectory("disk-").FullName : Directory.CreateDirectory(folder).FullName;
        _filler = Path.Combine(Folder, "filler");
        if (!OperatingSystem.IsLinux() || !Run("mount", "-t", "tmpfs", "-o", "size=1m", "none", Folder))
        {
            Directory.Delete(Folder);
            Xunit.Assert.Skip("Only an administrator may mount a disk, and only on Linux.");
        }
    }

    public string Folder { get; }

    /// <summary>Takes all that is free; false when there was something.</summary>
    public bool Fill()
    {
        using var file = new FileStream(_filler, FileMode.Append, FileAccess.Write, FileShare.None, bufferSize: 0);
        var before = file.Length;
        try
        {
            while (true)
            {
                file.Write(new byte[4096]);
            }
        }
        catch (IOException)
        {
            return file.Length == before;
        }
    }

    public void Clear() => File.Delete(_filler);

    public void Dispose()
    {
        Run("umount", Folder);
        Directory.Delete(Folder);
    }

    private static bool Run(string program, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardError = true });
        process!.WaitForExit();
        return process.ExitCode == 0;
    }
}
