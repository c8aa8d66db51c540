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
        if (!OperatingSystem.IsLinux() || !ExternalProgram.TryRun("mount", "-t", "tmpfs", "-o", "size=1m", "none", Folder))
        {
            Directory.Delete(Folder);
            Xunit.Assert.Skip("Only an administrator can mount a disk, and only on Linux.");
        }
    }

    public string Folder { get; }

    /// <summary>Fills all free space with a file. Returns whether the disk was already full.</summary>
    public bool Fill()
    {
        using var filler = new FileStream(_filler, FileMode.Append, FileAccess.Write, FileShare.None, bufferSize: 0);
        var initialLength = filler.Length;
        var block = new byte[4096];
        try
        {
            while (true)
            {
                filler.Write(block);
            }
        }
        catch (IOException)
        {
            // The disk is full now.
            return filler.Length == initialLength;
        }
    }

    /// <summary>Frees the space that <see cref="Fill"/> has taken.</summary>
    public void FreeSpace() => File.Delete(_filler);

    public void Dispose()
    {
        ExternalProgram.TryRun("umount", Folder);
        Directory.Delete(Folder);
    }
}
