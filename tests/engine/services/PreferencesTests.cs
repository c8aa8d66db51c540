using System.Globalization;
using System.Text;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class PreferencesTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("preferences-").FullName;

    private string StoredFile => Path.Combine(_folder, "preferences");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void ValuesOfAllTypesAreStored()
    {
        const string unusualText = "naïve 🌻 \ud800 \0 end";
        using (StartHost())
        {
            Preferences.SetInt("int", int.MinValue);
            Preferences.SetFloat("float", 0.1f);
            Preferences.SetText("text", unusualText);
            Preferences.SetText("plain", "Müller");
            Preferences.SetSecret("token", unusualText);
            Preferences.SetInt("deleted", 1);
            Preferences.Save();
            Preferences.Delete("deleted");
        }

        using (StartHost())
        {
            Assert.Equal(int.MinValue, Preferences.GetInt("int"));
            Assert.Equal(0.1f, Preferences.GetFloat("float"));
            Assert.Equal(unusualText, Preferences.GetText("text"));
            Assert.Equal("Müller", Preferences.GetText("plain"));
            Assert.Equal(unusualText, Preferences.GetText("token"));
            Assert.False(Preferences.Has("deleted"));
        }
    }

    /// <summary>The farms of all players are stored in such files, so they must remain readable.</summary>
    [Fact]
    public void FilesOfEarlierVersionsCanBeRead()
    {
        File.WriteAllBytes(StoredFile, Convert.FromBase64String(
            "Tk5QMZQAAAC0zA1zAQMGAAAAaQBuAHQABwAAAAQKAAAAZgBsAG8AYQB0AAAAAD8GCgAAAHAAbABhAGkAbgAGAAAATfxsbGVyBQgAAAB0AGUAeAB0AAQAAAA82DvfBwoAAAB0AG8AawBl"
            + "AG4AJAAAAHJAIKaa0ssJmioe35L+7pI1Jp4SIRwLDKK8+a4zuBiE305xGQ=="));
        // The secret in the file was encrypted with a key of zeros.
        File.WriteAllBytes(StoredFile + ".key", new byte[32]);
        using var host = StartHost();
        Assert.Equal(7, Preferences.GetInt("int"));
        Assert.Equal(0.5f, Preferences.GetFloat("float"));
        Assert.Equal("Müller", Preferences.GetText("plain"));
        Assert.Equal("🌻", Preferences.GetText("text"));
        Assert.Equal("seed", Preferences.GetText("token"));
    }

    /// <summary>Released versions recognise newer data by exactly this header.</summary>
    [Theory]
    [InlineData("preferences", null)]
    [InlineData("preferences.previous", null)]
    [InlineData("preferences.previous", "damaged")]
    public void FilesOfNewerVersionsAreNotChanged(string file, string? preferences)
    {
        ReplaceStoredFile(preferences == null ? null : Encoding.UTF8.GetBytes(preferences));
        byte[] newerData = [.. "NNP"u8, 0x80, 12, 0, 0, 0, 0, 0, 0, 0xB1, .. "what nobody knows yet"u8];
        File.WriteAllBytes(Path.Combine(_folder, file), newerData);
        var stored = ReadAll();
        Assert.Throws<NewerDataException>(StartHost);
        Assert.Equal(stored, ReadAll());

        Dictionary<string, string> ReadAll() =>
            Directory.GetFiles(_folder).ToDictionary(static path => path, static path => Convert.ToHexString(File.ReadAllBytes(path)));
    }

    [Fact]
    public void ADamagedByteIsNotMistakenForANewerVersion()
    {
        var stored = new PreferencesWriter().WriteChanges(isCleared: false, ["gold"], new() { ["gold"] = 2 }, new SecretBox("")).ToArray();
        for (var position = 0; position < stored.Length; position++)
        {
            for (var change = 1; change <= 255; change++)
            {
                var damaged = stored.ToArray();
                damaged[position] ^= (byte)change;
                Assert.False(PreferencesBatch.ApplyAll(damaged, [], new SecretBox("")));
            }
        }
    }

    [Fact]
    public void AValueOfAnotherTypeReturnsTheDefaultAndCanBeReplaced()
    {
        Preferences.SetText("key", "7");
        Assert.Equal(3, Preferences.GetInt("key", 3));

        Preferences.SetInt("key", 7);
        Assert.Null(Preferences.GetText("key", null));
        Assert.Equal(7, Preferences.GetInt("key"));
    }

    public static TheoryData<string, Func<byte[], byte[]?>> DamagedFiles => new()
    {
        { "cut off", static file => file[..^5] },
        { "a byte changed", static file => FlipBit(file, 20) },
        { "a length changed", static file => FlipBit(file, 6) },
        { "emptied", static _ => [] },
        { "filled with zeros", static file => new byte[file.Length] },
        { "missing", static _ => null },
    };

    [Theory]
    [MemberData(nameof(DamagedFiles))]
    public void ADamagedFileLosesNoData(string damage, Func<byte[], byte[]?> apply)
    {
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
        }

        var stored = apply(AtomicFile.ReadBytes(StoredFile));
        ReplaceStoredFile(stored);
        for (var start = 1; start <= 2; start++)
        {
            using var host = StartHost();
            Assert.True(Preferences.GetText("farm") == "thirty tomatoes", $"{damage}, start {start}");
        }

        var backup = Assert.Single(Directory.GetFiles(_folder, "preferences.damaged-*"));
        Assert.Equal(stored ?? [], File.ReadAllBytes(backup));
    }

    [Fact]
    public void TheNameOfADamagedFileHasAGregorianDateInEveryCulture()
    {
        File.WriteAllText(StoredFile, "damaged");
        var originalCulture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("th-TH");
        using var host = StartHost();
        CultureInfo.CurrentCulture = originalCulture;

        Assert.Single(Directory.GetFiles(_folder, $"preferences.damaged-{Clock.UtcNow.Year}*"));
    }

    [Fact]
    public void AnUnreadableFileIsKeptUnchanged()
    {
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
        }

        // Reading this file fails like reading from a broken disk.
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only Linux has a file that nobody can read.");
        File.Delete(StoredFile);
        File.CreateSymbolicLink(StoredFile, "/proc/self/mem");
        using (StartHost())
        {
            Assert.Equal("thirty tomatoes", Preferences.GetText("farm"));
        }

        Assert.Contains(Directory.GetFiles(_folder, "preferences.damaged-*"), file => new FileInfo(file).LinkTarget != null);
    }

    [Theory]
    [InlineData("preferences", FileShare.None)]
    [InlineData("preferences", FileShare.Read)]
    [InlineData("preferences.key", FileShare.None)]
    public void OpeningWaitsForALockedFileAndFailsIfItStaysLocked(string file, FileShare sharing)
    {
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
            Preferences.SetSecret("token", "s3cr3t");
        }

        // Only on Windows does a program that merely reads the file prevent the game from opening it.
        var scanner = OpenFile(file, sharing);
        if (sharing == FileShare.None || OperatingSystem.IsWindows())
        {
            LockedFile.Wait = static _ => { };
            Assert.Throws<FileInUseException>(() => Preferences.Open(_folder));
        }

        var waits = 0;
        LockedFile.Wait = _ =>
        {
            if (++waits == 5)
            {
                scanner.Dispose();
            }
        };
        Preferences.Open(_folder);
        scanner.Dispose();
        Assert.Equal("thirty tomatoes", Preferences.GetText("farm"));
        Assert.Equal("s3cr3t", Preferences.GetText("token"));
        Preferences.Close();
    }

    [Fact]
    public void SavesSurviveAKillAfterTheFileCouldNotBeReplaced()
    {
        const int maxAttempts = 50;
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
        }

        // Only Windows prevents open files from being replaced.
        var waits = OperatingSystem.IsWindows() ? 0 : maxAttempts;
        FileStream? scanner = null;
        using (var backup = OpenFile("preferences.previous", FileShare.Read))
        {
            LockedFile.Wait = _ =>
            {
                scanner ??= OpenFile("preferences.new", FileShare.ReadWrite);
                backup.Dispose();
                waits++;
            };
            Preferences.Open(_folder);
            Assert.True(SpinWait.SpinUntil(() => waits >= maxAttempts, 10_000));
        }

        Preferences.SetText("farm", "forty tomatoes");
        Assert.True(Preferences.Save());
        ProcessState.Reset();
        scanner?.Dispose();

        using var host = StartHost();
        Assert.Equal("forty tomatoes", Preferences.GetText("farm"));
    }

    [Fact]
    public void ATruncatedFileLosesOnlyTheLastSave()
    {
        using var host = StartHost();
        Preferences.SetInt("first", 1);
        Preferences.Save();
        Preferences.SetInt("second", 2);
        Preferences.Save();
        var stored = AtomicFile.ReadBytes(StoredFile);
        host.Dispose();
        Array.ForEach(Directory.GetFiles(_folder), File.Delete);

        ReplaceStoredFile(stored[..^1]);
        using var next = StartHost();
        Assert.Equal(1, Preferences.GetInt("first"));
        Assert.Equal(0, Preferences.GetInt("second"));
    }

    [Fact]
    public void DeletedValuesStayDeletedAfterAKill()
    {
        using var host = StartHost();
        Preferences.SetInt("kept", 1);
        Preferences.SetInt("gone", 1);
        Preferences.Save();
        Preferences.Delete("gone");
        Preferences.Save();
        var stored = AtomicFile.ReadBytes(StoredFile);
        host.Dispose();

        ReplaceStoredFile(stored);
        using var next = StartHost();
        Assert.True(Preferences.Has("kept"));
        Assert.False(Preferences.Has("gone"));
    }

    [Fact]
    public void AHugeFileIsReadAtItsStartAndEnd()
    {
        using (StartHost())
        {
            Preferences.SetInt("first", 1);
        }

        using (var file = File.OpenWrite(StoredFile))
        {
            file.SetLength(1 << 30);
            file.Seek(0, SeekOrigin.End);
            file.Write(new PreferencesWriter().WriteChanges(isCleared: false, ["last"], new() { ["last"] = 2 }, new SecretBox("")));
        }

        using var next = StartHost();
        Assert.Equal(1, Preferences.GetInt("first"));
        Assert.Equal(2, Preferences.GetInt("last"));
    }

    [Fact]
    public void SecretsAreEncryptedInTheFiles()
    {
        using (StartHost())
        {
            Preferences.SetSecret("token", "s3cr3t");
        }

        Assert.False(FilesContain("s3cr3t"));
        Assert.All(Directory.GetFiles(_folder), file => Assert.False(OthersCanRead(file)));

        File.Delete(StoredFile + ".key");
        using var host = StartHost();
        Assert.Equal("none", Preferences.GetText("token", "none"));
    }

    [Fact]
    public void AnUnavailableKeyHidesOnlyTheSecrets()
    {
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
            Preferences.SetSecret("token", "s3cr3t");
        }

        var key = StoredFile + ".key";
        var movedKey = key + ".away";
        File.Move(key, movedKey);
        Directory.CreateDirectory(key);
        using (StartHost())
        {
            Assert.Equal("thirty tomatoes", Preferences.GetText("farm"));
            Assert.Equal("none", Preferences.GetText("token", "none"));
            Preferences.SetText("farm", "forty tomatoes");
            Preferences.SetSecret("other", "n3w");
            Assert.True(Preferences.Save());
            Directory.Delete(key);
            File.Move(movedKey, key);
        }

        using var next = StartHost();
        Assert.Equal("forty tomatoes", Preferences.GetText("farm"));
        Assert.Equal("s3cr3t", Preferences.GetText("token"));
        Assert.Equal("n3w", Preferences.GetText("other"));
    }

    [Fact]
    public void DeleteAllLeavesNoTraceInTheFiles()
    {
        using (StartHost())
        {
            Preferences.SetText("name", "Paula");
        }

        using (StartHost())
        {
            Preferences.SetText("street", "Paula's lane");
            Preferences.Save();
            Preferences.DeleteAll();
        }

        Assert.False(FilesContain("Paula"));
    }

    /// <summary>
    /// If the program is killed during the deletion, the next start must finish it. Otherwise, some of the player's data would remain
    /// permanently.
    /// </summary>
    [Fact]
    public void DeletingTheDataStartsOnlyIfTheNextStartCanFinishIt()
    {
        using var host = StartHost();
        Preferences.SetText("name", "Paula");
        Directory.CreateDirectory(Path.Combine(_folder, "erase pending"));
        Assert.ThrowsAny<Exception>(DataDeletion.Start);
        Assert.Equal("Paula", Preferences.GetText("name"));
    }

    [Fact]
    public void TheFileStaysSmallWhenARecordIsSavedOften()
    {
        using var host = StartHost();
        var largestSize = 0L;
        for (var i = 0; i < 100; i++)
        {
            Preferences.SetText("record", new string((char)('a' + (i % 26)), 100_000));
            Assert.True(Preferences.Save());
            largestSize = Math.Max(largestSize, new FileInfo(StoredFile).Length);
        }

        // Each save is appended to the file, which is rewritten only when many saves have accumulated.
        Assert.InRange(largestSize, 1_000_000, 10_000_000);
        host.Dispose();
        using var next = StartHost();
        Assert.Equal(new string('v', 100_000), Preferences.GetText("record"));
    }

    [Fact]
    public void PreferencesCanBeWrittenAndSavedFromManyThreads()
    {
        using (StartHost())
        {
            Parallel.For(0, 8, thread =>
            {
                for (var i = 0; i < 50; i++)
                {
                    Preferences.SetText($"{thread}-{i}", new string('x', 20_000));
                    Assert.True(i % 10 == 0 ? Preferences.Save() : Preferences.SaveSoon());
                }
            });
        }

        using var host = StartHost();
        Assert.All(Enumerable.Range(0, 400), i => Assert.Equal(20_000, Preferences.GetText($"{i / 50}-{i % 50}").Length));
    }

    [Fact]
    public void PreferencesWorkInMemoryIfNothingCanBeStored()
    {
        Directory.CreateDirectory(Path.Combine(StoredFile, "in the way"));
        using var host = StartHost();
        Preferences.SetInt("gold", 5);

        Assert.False(Preferences.Save());
        Assert.Equal(5, Preferences.GetInt("gold"));
    }

    [Fact]
    public void ReadingAllocatesNoMemory()
    {
        Preferences.SetInt("int", 1);
        Preferences.SetText("text", "one");
        Preferences.GetInt("int");
        Preferences.GetText("text");

        var allocated = AllocatedMemory.Measure(() =>
        {
            for (var i = 0; i < 1000; i++)
            {
                Preferences.GetInt("int");
                Preferences.GetText("text");
            }
        });
        Assert.Equal(0, allocated);
    }

    private FileStream OpenFile(string file, FileShare sharing) =>
        new(Path.Combine(_folder, file), FileMode.Open, FileAccess.Read, sharing);

    /// <summary>Replaces the stored file, or deletes it if the new content is null.</summary>
    private void ReplaceStoredFile(byte[]? stored)
    {
        File.Delete(StoredFile);
        if (stored != null)
        {
            File.WriteAllBytes(StoredFile, stored);
        }
    }

    private static byte[] FlipBit(byte[] file, int position)
    {
        file[position] ^= 0x40;
        return file;
    }

    private static bool OthersCanRead(string file) =>
        !OperatingSystem.IsWindows() && (File.GetUnixFileMode(file) & (UnixFileMode.GroupRead | UnixFileMode.OtherRead)) != 0;

    private HeadlessHost StartHost() => new(dataFolder: _folder);

    private bool FilesContain(string text)
    {
        var utf16 = Encoding.Unicode.GetBytes(text);
        var utf8 = Encoding.UTF8.GetBytes(text);
        return Directory.GetFiles(_folder)
            .Select(AtomicFile.ReadBytes)
            .Any(file => file.AsSpan().IndexOf(utf16) >= 0 || file.AsSpan().IndexOf(utf8) >= 0);
    }
}
