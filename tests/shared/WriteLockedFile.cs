namespace Nexo.Tests;

/// <summary>Prevents writing to a file, as a program that reads the file does on Windows.</summary>
/// <remarks>
/// On Linux, only an administrator can do this, by mounting the file over itself as read-only. For other users, and on macOS, the test is
/// skipped.
/// </remarks>
internal sealed class WriteLockedFile : IDisposable
{
    private readonly string _path;
    private readonly FileStream? _reader;

    public WriteLockedFile(string path)
    {
        _path = path;
        if (OperatingSystem.IsWindows())
        {
            _reader = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read);
        }
        else if (!OperatingSystem.IsLinux() || !TryMountReadOnly(path))
        {
            Xunit.Assert.Skip("Only an administrator can mount a file, and only on Linux.");
        }
    }

    public void Dispose()
    {
        _reader?.Dispose();
        if (OperatingSystem.IsLinux())
        {
            // Programs that have the file open at this moment can continue to use it.
            ExternalProgram.TryRun("umount", "--lazy", _path);
        }
    }

    private static bool TryMountReadOnly(string path) =>
        ExternalProgram.TryRun("mount", "--bind", path, path) && ExternalProgram.TryRun("mount", "-o", "remount,ro,bind", path);
}
