using System.Diagnostics;

namespace Nexo.Tests;

/// <summary>
/// Has another program read a file, which nobody else can write meanwhile. Only Windows does so by itself; on Linux an administrator can have the
/// file mounted over itself. Skips the test elsewhere.
/// </summary>
internal sealed class ReadFile : IDisposable
{
    private readonly string _path;
    private readonly FileStream? _reader;

    public ReadFile(string path)
    {
        _path = path;
        if (OperatingSystem.IsWindows())
        {
            _reader = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read);
        }
        else if (!OperatingSystem.IsLinux() || !Run("mount", "--bind", path, path) || !Run("mount", "-o", "remount,ro,bind", path))
        {
            Xunit.Assert.Skip("Only an administrator may mount a file, and only on Linux.");
        }
    }

    public void Dispose()
    {
        _reader?.Dispose();
        if (OperatingSystem.IsLinux())
        {
            // Whoever has it open at this moment keeps what he has.
            Run("umount", "--lazy", _path);
        }
    }

    private static bool Run(string program, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardError = true });
        process!.WaitForExit();
        return process.ExitCode == 0;
    }
}
