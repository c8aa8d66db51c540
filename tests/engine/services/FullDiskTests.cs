/*
 * Checks that preferences survive a disk without free space. Each of the two disk tests saves
 * once, fills a small disk and then saves again, which can only succeed with space reserved
 * earlier. The results are checked in a second host or in the raw files. A last test checks that a
 * failed flush is not ignored.
 */
using System.Text;
using Microsoft.Win32.SafeHandles;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class FullDiskTests
{
    [Fact]
    public void PreferencesSaveGrowingRecordsOnAFullDiskAndReportFailures()
    {
        using var disk = new SmallDisk();
        using (new HeadlessHost(dataFolder: disk.Folder))
        {
            Assert.True(SaveRecord(20_000));
            // Filling is retried for up to ten seconds until it succeeds.
            Assert.True(SpinWait.SpinUntil(disk.Fill, 10_000));

            // The preferences have reserved disk space for growing records.
            for (var length = 20_000; length < 100_000; length += 1000)
            {
                Assert.True(SaveRecord(length), $"The record of {length} characters was not saved.");
            }

            // The whole disk has only one megabyte.
            Assert.False(SaveRecord(2_000_000));
            Assert.False(Preferences.LastSaveSucceeded);

            // A failed save must not block later ones that fit.
            Assert.True(SaveRecord(100_000));
            Assert.True(Preferences.LastSaveSucceeded);
        }

        // The first host is disposed by now, so the record has to come from the disk.
        using var nextRun = new HeadlessHost(dataFolder: disk.Folder);
        Assert.Equal(100_000, Preferences.GetText("record").Length);
    }

    [Fact]
    public void DeletingAllPreferencesOnAFullDiskLeavesNoOldData()
    {
        using var disk = new SmallDisk();
        using (new HeadlessHost(dataFolder: disk.Folder))
        {
            Preferences.SetText("name", "the previous farmer");
            // Puts the old name on the disk before it is full. Otherwise there would be no old
            // data to remove.
            Assert.True(SaveRecord(1000));
            Assert.True(SpinWait.SpinUntil(disk.Fill, 10_000));
            Preferences.DeleteAll();
            Preferences.SetText("name", "the new farmer");
            Assert.True(Preferences.Save());
        }

        // The names are long, because the random bytes of the reserve could contain a short name by chance.
        var files = Directory.GetFiles(disk.Folder, "preferences*").Select(static file => File.ReadAllText(file, Encoding.Latin1));
        // Latin-1 turns each byte into one character, so text can be found even between binary
        // data.
        var storedText = string.Concat(files);
        Assert.Contains("the new farmer", storedText, StringComparison.Ordinal);
        Assert.DoesNotContain("the previous farmer", storedText, StringComparison.Ordinal);
    }

    [Fact]
    public void AFailedFlushThrows()
    {
        // No open file has this number.
        using var closed = new SafeFileHandle(9999, ownsHandle: false);
        // The handle does not own its number, so disposing of it closes nothing.
        Assert.ThrowsAny<IOException>(() => DiskFlush.Flush(closed));
    }

    private static bool SaveRecord(int length)
    {
        Preferences.SetText("record", new string('x', length));
        return Preferences.Save();
    }
}
