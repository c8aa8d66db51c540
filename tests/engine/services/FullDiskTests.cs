using System.Diagnostics;
using Microsoft.Win32.SafeHandles;
using Xunit;

namespace Nexo.Tests.Services;

/// <summary>Saves on a small disk of its own that something else has filled.</summary>
public sealed class FullDiskTests : IDisposable
{
    private readonly string _disk = Directory.CreateTempSubdirectory("disk-").FullName;
    private readonly bool _isMounted;

    public FullDiskTests() => _isMounted = OperatingSystem.IsLinux() && Run("mount", "-t", "tmpfs", "-o", "size=1m", "none", _disk);

    private string Filler => Path.Combine(_disk, "filler");

    public void Dispose()
    {
        if (_isMounted)
        {
            Run("umount", _disk);
        }

        Directory.Delete(_disk, true);
    }

    [Fact]
    public void SavesARecordThatGrowsAndSaysWhenItCannotAnyMore()
    {
        Assert.SkipUnless(_isMounted, "Only an administrator may mount a disk.");
        using var host = new HeadlessHost(dataFolder: _disk);
        Assert.True(Save(20_000));
        Assert.True(SpinWait.SpinUntil(FillDisk, 10_000));
        for (var length = 20_000; length < 100_000; length += 1000)
        {
            Assert.True(Save(length), $"The record of {length} characters was not saved.");
        }

        Assert.Equal((false, false), (Save(2_000_000), Preferences.AreSafe));
        Assert.Equal((true, true), (Save(100_000), Preferences.AreSafe));
        host.Dispose();
        using var later = new HeadlessHost(dataFolder: _disk);
        Assert.Equal(100_000, Preferences.GetText("record").Length);
    }

    [Fact]
    public void ARefusedFlushIsNoSuccess()
    {
        using var closed = new SafeFileHandle(9999, ownsHandle: false);
        Assert.ThrowsAny<IOException>(() => DiskFlush.Demand(closed));
    }

    private static bool Save(int length)
    {
        Preferences.SetText("record", new string('x', length));
        return Preferences.Save();
    }

    /// <summary>Takes what is free; false when there was something.</summary>
    private bool FillDisk()
    {
        using var file = new FileStream(Filler, FileMode.Append, FileAccess.Write, FileShare.None, bufferSize: 0);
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

    private static bool Run(string program, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardError = true });
        process!.WaitForExit();
        return process.ExitCode == 0;
    }
}
