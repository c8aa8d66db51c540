using System.Diagnostics;

namespace Nexo.Tests;

/// <summary>A disk of one megabyte that a test can fill up. Skips the test if the disk cannot be mounted.</summary>
internal sealed class SmallDisk : IDisposable
{
    private readonly string _filler;

    /// <param name="folder">The mount point, or null for a new temporary folder.</param>
    public SmallDisk(string? folder = null)
    {
        Folder = folder == null ? Directory.CreateTempSubdirectory("disk-").FullName : Directory.CreateDirectory(folder).FullName;
        _filler = Path.Combine(Folder, "filler");
        if (!OperatingSystem.IsLinux() || !TryRun("mount", "-t", "tmpfs", "-o", "size=1m", "none", Folder))
        {
            Directory.Delete(Folder);
            Xunit.Assert.Skip("Only an administrator can mount a disk, and only on Linux.");
        }
    }

    public string Folder { get; }

    /// <summary>Fills all free space. Returns whether the disk was already full.</summary>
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

    /// <summary>Frees the space that <see cref="Fill"/> has taken.</summary>
    public void FreeSpace() => File.Delete(_filler);

    public void Dispose()
    {
        TryRun("umount", Folder);
        Directory.Delete(Folder);
    }

    /// <summary>Runs a program and returns whether it succeeded.</summary>
    private static bool TryRun(string program, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardError = true });
        process!.WaitForExit();
        return process.ExitCode == 0;
    }
}
