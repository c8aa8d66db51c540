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
        const string UnusualText = "naïve 🌻 \ud800 \0 end";
        using (StartHost())
        {
            Preferences.SetInt("int", int.MinValue);
            Preferences.SetFloat("float", 0.1f);
            Preferences.SetText("text", UnusualText);
            Preferences.SetText("plain", "Müller");
            Preferences.SetSecret("token", UnusualText);
            Preferences.SetInt("deleted", 1);
            Preferences.Save();
            Preferences.Delete("deleted");
        }

        using (StartHost())
        {
            Assert.Equal(int.MinValue, Preferences.GetInt("int"));
            Assert.Equal(0.1f, Preferences.GetFloat("float"));
            Assert.Equal(UnusualText, Preferences.GetText("text"));
            Assert.Equal("Müller", Preferences.GetText("plain"));
            Assert.Equal(UnusualText, Preferences.GetText("token"));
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

    /// <summary>Released versions recognise the files of newer versions by the header in this test, so it must never change.</summary>
    /// <param name="newerFile">The name of the file that a newer version has written.</param>
    /// <param name="mainFileContent">The content of the main file unless the newer file replaces it, or null if it does not exist.</param>
    [Theory]
    [InlineData("preferences", null)]
    [InlineData("preferences.previous", null)]
    [InlineData("preferences.previous", "damaged")]
    public void FilesOfNewerVersionsAreNotChanged(string newerFile, string? mainFileContent)
    {
        ReplaceStoredFile(mainFileContent == null ? null : Encoding.UTF8.GetBytes(mainFileContent));
        byte[] headerOfNewerVersions = [.. "NNP"u8, 0x80, 12, 0, 0, 0, 0, 0, 0, 0xB1];
        byte[] newerData = [.. headerOfNewerVersions, .. "what nobody knows yet"u8];
        File.WriteAllBytes(Path.Combine(_folder, newerFile), newerData);

        var filesBefore = ReadAllFiles();
        Assert.Throws<NewerDataException>(StartHost);
        Assert.Equal(filesBefore, ReadAllFiles());

        Dictionary<string, string> ReadAllFiles() =>
            Directory.GetFiles(_folder).ToDictionary(static path => path, static path => Convert.ToHexString(File.ReadAllBytes(path)));
    }

    [Fact]
    public void ADamagedByteIsNotMistakenForANewerVersion()
    {
        var writer = new PreferencesWriter();
        var validFile = writer.WriteChanges(isCleared: false, ["gold"], new() { ["gold"] = 2 }, new SecretBox("")).ToArray();
        for (var position = 0; position < validFile.Length; position++)
        {
            for (var changedBits = 1; changedBits <= 255; changedBits++)
            {
                var damagedFile = validFile.ToArray();
                damagedFile[position] ^= (byte)changedBits;

                // Data of a newer version would throw an exception.
                var isValid = PreferencesBatch.ApplyAll(damagedFile, [], new SecretBox(""));
                Assert.False(isValid);
            }
        }
    }

    [Fact]
    public void AValueOfAnotherTypeReturnsTheDefaultAndCanBeReplaced()
    {
        Preferences.SetText("key", "7");
        Assert.Equal(3, Preferences.GetInt("key", fallback: 3));

        Preferences.SetInt("key", 7);
        Assert.Null(Preferences.GetText("key", fallback: null));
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
    public void ADamagedFileLosesNoData(string description, Func<byte[], byte[]?> damage)
    {
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
        }

        var damagedFile = damage(AtomicFile.ReadBytes(StoredFile));
        ReplaceStoredFile(damagedFile);
        for (var start = 1; start <= 2; start++)
        {
            using var host = StartHost();
            Assert.True(Preferences.GetText("farm") == "thirty tomatoes", $"{description}, start {start}");
        }

        var backup = Assert.Single(Directory.GetFiles(_folder, "preferences.damaged-*"));
        Assert.Equal(damagedFile ?? [], File.ReadAllBytes(backup));
    }

    [Fact]
    public void TheNameOfADamagedFileHasAGregorianDateInEveryCulture()
    {
        File.WriteAllText(StoredFile, "damaged");
        var originalCulture = CultureInfo.CurrentCulture;

        // In Thailand, years are counted from the death of the Buddha.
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

    /// <summary>If the game was once started by another user, such as root, the file may belong to that user.</summary>
    [Theory]
    [InlineData("/proc/sys/net/ipv4/route/flush")]
    [InlineData("/proc/sys/kernel/ostype")]
    public void OpeningFailsIfTheUserMayNotReadAndWriteTheFile(string inaccessibleFile)
    {
        Assert.SkipUnless(File.Exists(inaccessibleFile), "Only Linux has files that not even root can read or write.");
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
        }

        File.Delete(StoredFile);
        File.CreateSymbolicLink(StoredFile, inaccessibleFile);
        Assert.Throws<FileInUseException>(() => Preferences.Open(_folder));
        Assert.Equal(inaccessibleFile, new FileInfo(StoredFile).LinkTarget);
    }

    [Theory]
    [InlineData("preferences", FileShare.None)]
    [InlineData("preferences", FileShare.Read)]
    [InlineData("preferences.key", FileShare.None)]
    public void OpeningWaitsForALockedFileAndFailsIfItStaysLocked(string lockedFile, FileShare sharing)
    {
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
            Preferences.SetSecret("token", "s3cr3t");
        }

        // Only on Windows does a program that merely reads the file prevent the game from opening it.
        using var otherProgram = OpenFile(lockedFile, sharing);
        if (sharing == FileShare.None || OperatingSystem.IsWindows())
        {
            LockedFile.Wait = static _ => { };
            Assert.Throws<FileInUseException>(() => Preferences.Open(_folder));
        }

        var retryCount = 0;
        LockedFile.Wait = _ =>
        {
            retryCount++;
            if (retryCount == 5)
            {
                otherProgram.Dispose();
            }
        };
        Preferences.Open(_folder);
        otherProgram.Dispose();
        Assert.Equal("thirty tomatoes", Preferences.GetText("farm"));
        Assert.Equal("s3cr3t", Preferences.GetText("token"));
        Preferences.Close();
    }

    /// <summary>On Windows, a virus scanner can prevent the game from replacing a file for a while.</summary>
    [Fact]
    public void SavesSurviveAKillAfterTheFileCouldNotBeReplaced()
    {
        const int MaxAttempts = 50;
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
        }

        // Only Windows prevents open files from being replaced.
        var attemptCount = OperatingSystem.IsWindows() ? 0 : MaxAttempts;

        // The virus scanner first opens the backup. It then keeps the new file open until the game gives up moving it.
        FileStream? virusScanner = null;
        using (var backup = OpenFile("preferences.previous", FileShare.Read))
        {
            LockedFile.Wait = _ =>
            {
                virusScanner ??= OpenFile("preferences.new", FileShare.ReadWrite);
                backup.Dispose();
                attemptCount++;
            };
            Preferences.Open(_folder);
            Assert.True(SpinWait.SpinUntil(() => attemptCount >= MaxAttempts, 10_000));
        }

        Preferences.SetText("farm", "forty tomatoes");
        Assert.True(Preferences.Save());

        // A reset without closing the preferences has the same effect as a kill.
        StaticState.Reset();
        virusScanner?.Dispose();

        using var host = StartHost();
        Assert.Equal("forty tomatoes", Preferences.GetText("farm"));
    }

    [Fact]
    public void ATruncatedFileLosesOnlyTheLastSave()
    {
        using var firstRun = StartHost();
        Preferences.SetInt("first", 1);
        Preferences.Save();
        Preferences.SetInt("second", 2);
        Preferences.Save();
        var completeFile = AtomicFile.ReadBytes(StoredFile);
        firstRun.Dispose();

        // Without the other files, there is no backup to read.
        Array.ForEach(Directory.GetFiles(_folder), File.Delete);

        ReplaceStoredFile(completeFile[..^1]);
        using var nextRun = StartHost();
        Assert.Equal(1, Preferences.GetInt("first"));
        Assert.Equal(0, Preferences.GetInt("second"));
    }

    [Fact]
    public void DeletedValuesStayDeletedAfterAKill()
    {
        using var killedRun = StartHost();
        Preferences.SetInt("kept", 1);
        Preferences.SetInt("deleted", 1);
        Preferences.Save();
        Preferences.Delete("deleted");
        Preferences.Save();

        // A killed process could not change the file after its last save.
        var fileAfterLastSave = AtomicFile.ReadBytes(StoredFile);
        killedRun.Dispose();
        ReplaceStoredFile(fileAfterLastSave);

        using var nextRun = StartHost();
        Assert.True(Preferences.Has("kept"));
        Assert.False(Preferences.Has("deleted"));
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
            const int OneGigabyte = 1 << 30;
            file.SetLength(OneGigabyte);
            file.Seek(0, SeekOrigin.End);
            file.Write(new PreferencesWriter().WriteChanges(isCleared: false, ["last"], new() { ["last"] = 2 }, new SecretBox("")));
        }

        using var nextRun = StartHost();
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

        // Other users of the computer cannot read the files at all.
        Assert.All(Directory.GetFiles(_folder), static file => Assert.False(OthersCanRead(file)));
    }

    [Fact]
    public void SecretsAreLostWithTheirKey()
    {
        using (StartHost())
        {
            Preferences.SetSecret("token", "s3cr3t");
        }

        File.Delete(StoredFile + ".key");
        using var nextRun = StartHost();
        Assert.Equal("none", Preferences.GetText("token", fallback: "none"));
    }

    [Fact]
    public void AnUnavailableKeyHidesOnlyTheSecrets()
    {
        using (StartHost())
        {
            Preferences.SetText("farm", "thirty tomatoes");
            Preferences.SetSecret("token", "s3cr3t");
        }

        // A folder with the name of the key file can be neither read nor replaced.
        var keyFile = StoredFile + ".key";
        var movedKeyFile = keyFile + ".away";
        File.Move(keyFile, movedKeyFile);
        Directory.CreateDirectory(keyFile);
        using (StartHost())
        {
            Assert.Equal("thirty tomatoes", Preferences.GetText("farm"));
            Assert.Equal("none", Preferences.GetText("token", fallback: "none"));
            Preferences.SetText("farm", "forty tomatoes");
            Preferences.SetSecret("new token", "n3w");
            Assert.True(Preferences.Save());

            // The key is available again before the game quits.
            Directory.Delete(keyFile);
            File.Move(movedKeyFile, keyFile);
        }

        using var nextRun = StartHost();
        Assert.Equal("forty tomatoes", Preferences.GetText("farm"));
        Assert.Equal("s3cr3t", Preferences.GetText("token"));
        Assert.Equal("n3w", Preferences.GetText("new token"));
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
    /// If a save fails just after all values were deleted, the file is rewritten before another thread has deleted the older data.
    /// </summary>
    [Fact]
    public void ARewriteAfterDeleteAllLeavesNoTraceInTheFiles()
    {
        var writer = new PreferencesWriter();

        // The second rewrite usually overtakes the first one, which runs on another thread, but not in every attempt.
        for (var attempt = 1; attempt <= 5; attempt++)
        {
            var file = PreferencesFile.Open(_folder, [])!;
            file.Append(writer.WriteChanges(isCleared: false, ["name"], new() { ["name"] = "Paula" }, file.Secrets));
            file.Append(writer.WriteChanges(isCleared: true, [], [], file.Secrets));
            file.RewriteSoon([], deletesOldData: true);
            file.RewriteNow([], deletesOldFiles: false);
            file.Close([]);
            Assert.False(FilesContain("Paula"));
        }
    }

    /// <summary>On Windows, a virus scanner can prevent the game from deleting a file for a while.</summary>
    [Fact]
    public void ClosingRepeatsADeletionThatHasFailed()
    {
        var previousFile = StoredFile + ".previous";
        using (StartHost())
        {
            var loggedText = "";
            EngineConsole.MessageLogged += (text, _, _) => Volatile.Write(ref loggedText, text);
            Preferences.SetText("name", "Paula");
            Preferences.Save();

            // A folder with the name of the previous file cannot be deleted like a file.
            Directory.CreateDirectory(previousFile);
            Preferences.DeleteAll();
            Preferences.Save();
            var hasFailed = SpinWait.SpinUntil(
                () => Volatile.Read(ref loggedText).Contains("Cannot rewrite", StringComparison.Ordinal), 10_000);
            Assert.True(hasFailed);
            Directory.Delete(previousFile);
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

        // The file that requests the deletion cannot be created while a folder has its name.
        Directory.CreateDirectory(Path.Combine(_folder, "erase pending"));
        Assert.ThrowsAny<Exception>(DataDeletion.Start);
        Assert.Equal("Paula", Preferences.GetText("name"));
    }

    [Fact]
    public void TheFileStaysSmallWhenARecordIsSavedOften()
    {
        const int SaveCount = 100;
        const int RecordLength = 100_000;
        using var firstRun = StartHost();
        var largestSize = 0L;
        for (var i = 1; i <= SaveCount; i++)
        {
            Preferences.SetText("record", CreateRecord(i));
            Assert.True(Preferences.Save());
            largestSize = Math.Max(largestSize, new FileInfo(StoredFile).Length);
        }

        // Each save is appended to the file, which is rewritten only when many saves have accumulated.
        Assert.InRange(largestSize, 10 * RecordLength, SaveCount * RecordLength);
        firstRun.Dispose();

        using var nextRun = StartHost();
        Assert.Equal(CreateRecord(SaveCount), Preferences.GetText("record"));

        static string CreateRecord(int number) => new((char)('a' + (number % 26)), RecordLength);
    }

    [Fact]
    public void PreferencesCanBeWrittenAndSavedFromManyThreads()
    {
        const int ThreadCount = 8;
        const int ValuesPerThread = 50;
        const int ValueLength = 20_000;
        using (StartHost())
        {
            Parallel.For(0, ThreadCount, thread =>
            {
                for (var i = 0; i < ValuesPerThread; i++)
                {
                    Preferences.SetText($"{thread}-{i}", new string('x', ValueLength));
                    Assert.True(i % 10 == 0 ? Preferences.Save() : Preferences.SaveSoon());
                }
            });
        }

        using var nextRun = StartHost();
        for (var thread = 0; thread < ThreadCount; thread++)
        {
            for (var i = 0; i < ValuesPerThread; i++)
            {
                Assert.Equal(ValueLength, Preferences.GetText($"{thread}-{i}").Length);
            }
        }
    }

    [Fact]
    public void PreferencesWorkInMemoryIfNothingCanBeStored()
    {
        // The file cannot be created, because a folder has its name.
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

        // The first calls may allocate memory.
        Preferences.GetInt("int");
        Preferences.GetText("text");

        var allocatedBytes = AllocatedMemory.Measure(() =>
        {
            for (var i = 0; i < 1000; i++)
            {
                Preferences.GetInt("int");
                Preferences.GetText("text");
            }
        });
        Assert.Equal(0, allocatedBytes);
    }

    private FileStream OpenFile(string file, FileShare sharing) =>
        new(Path.Combine(_folder, file), FileMode.Open, FileAccess.Read, sharing);

    /// <summary>Replaces the stored file, or deletes it if the new content is null.</summary>
    private void ReplaceStoredFile(byte[]? newContent)
    {
        File.Delete(StoredFile);
        if (newContent != null)
        {
            File.WriteAllBytes(StoredFile, newContent);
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
