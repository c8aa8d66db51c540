using System.Text;
using Microsoft.Win32.SafeHandles;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class FullDiskTests
{
    [Fact]
    public void SavesARecordThatGrowsAndSaysWhenItCannotAnyMore()
    {
        using var disk = new SmallDisk();
        using (new HeadlessHost(dataFolder: disk.Folder))
        {
            Assert.True(Save(20_000));
            Assert.True(SpinWait.SpinUntil(disk.Fill, 10_000));
            for (var length = 20_000; length < 100_000; length += 1000)
            {
                Assert.True(Save(length), $"The record of {length} characters was not saved.");
            }

            Assert.Equal((false, false), (Save(2_000_000), Preferences.AreSaved));
            Assert.Equal((true, true), (Save(100_000), Preferences.AreSaved));
        }

        using var next = new HeadlessHost(dataFolder: disk.Folder);
        Assert.Equal(100_000, Preferences.GetText("record").Length);
    }

    [Fact]
    public void KeepsNothingOfWhomItHasForgotten()
    {
        using var disk = new SmallDisk();
        using (new HeadlessHost(dataFolder: disk.Folder))
        {
            Preferences.SetText("name", "the farmer before");
            Assert.True(Save(1000));
            Assert.True(SpinWait.SpinUntil(disk.Fill, 10_000));
            Preferences.DeleteAll();
            Preferences.SetText("name", "the farmer of today");
            Assert.True(Preferences.Save());
        }

        // The reserve holds random bytes, in which a short name turns up now and then.
        var kept = string.Concat(Directory.GetFiles(disk.Folder, "preferences*").Select(static file => File.ReadAllText(file, Encoding.Latin1)));
        Assert.Equal((true, false), (kept.Contains("the farmer of today", StringComparison.Ordinal), kept.Contains("the farmer before", StringComparison.Ordinal)));
    }

    [Fact]
    public void ARefusedFlushIsNoSuccess()
    {
        using var closed = new SafeFileHandle(9999, ownsHandle: false);
        Assert.ThrowsAny<IOException>(() => DiskFlush.Flush(closed));
    }

    private static bool Save(int length)
    {
        Preferences.SetText("record", new string('x', length));
        return Preferences.Save();
    }
}
