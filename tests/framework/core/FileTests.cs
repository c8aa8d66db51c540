/*
 * Runs the framework's file classes against real files in the data folder of a headless host.
 * EncryptedFile and Cache take names and place their files in that folder, while FileSystem and
 * the line readers and writers take full paths. GetPath builds those paths, and the alias Disk
 * goes past the framework to prepare, damage or inspect what is stored. Many tests also look for
 * leftover temporary or signature files. xUnit creates the class anew for each test case and
 * disposes the host afterwards, even if the test failed.
 */
using Nexo;
using Nexo.Tests;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.File;
using Xunit;
using Disk = System.IO.File;

namespace Framework.Tests;

/// <summary>Tests how files are written, encrypted, cached and deleted.</summary>
public sealed class FileTests : IDisposable
{
    /// <summary>
    /// Serves as the explicit key of the line reader and writer, and as a replacement key that
    /// EncryptedFile takes from the environment.
    /// </summary>
    private const string EncryptionKey = "000102030405060708090a0b0c0d0e0f";

    private readonly HeadlessHost _host = new();
    private readonly FileSystem _files = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AnAtomicWriteReplacesTheFile()
    {
        var path = GetPath("a.txt");
        _files.WriteAllText(path, "old", useAtomic: true);
        _files.WriteAllLines(path, ["new", "lines"], useAtomic: true);
        // Each line ends with \n, including the last one, whatever the platform.
        Assert.Equal("new\nlines\n", _files.ReadAllText(path));

        // No temporary file is left.
        Assert.Equal([path], Directory.GetFileSystemEntries(_host.DataFolder, "*.txt*"));
    }

    [Fact]
    public void AFailedAtomicWriteLeavesNoFiles()
    {
        // The missing parent folder is not created and the write does not throw, so a caller
        // notices the failure only by reading null.
        var pathInMissingFolder = GetPath("missing/a.txt");
        _files.WriteAllText(pathInMissingFolder, "x", useAtomic: true);
        Assert.Null(_files.ReadAllText(pathInMissingFolder));

        // Created after the first failed write, so that Lines[0] belongs to the write that
        // follows.
        var console = new ConsoleLog();

        // A folder with the name of the file prevents the write.
        var folderPath = GetPath("b.txt");
        Directory.CreateDirectory(folderPath);
        _files.WriteAllText(folderPath, "x", useAtomic: true);
        Assert.Contains(
            "There is an exception occurred while copying tmp file to actual path: ", console.Lines[0], StringComparison.Ordinal);
        // The pattern also matches names with something after ".txt", such as b.txt.tmp, so a
        // leftover temporary file would appear beside the folder.
        Assert.Equal([folderPath], Directory.GetFileSystemEntries(_host.DataFolder, "*.txt*"));
    }

    [Fact]
    public void ReadingDuringAnAtomicWriteReturnsACompleteFile()
    {
        var path = GetPath("a.txt");
        // Each text repeats a single letter and is long, so a read that caught a half-written file
        // would return a mixture or a shorter text and match neither.
        string[] contents = [new('a', 300_000), new('b', 300_000)];
        _files.WriteAllText(path, contents[0], useAtomic: true);
        var writeTask = Task.Run(() =>
        {
            // Starting at 1 makes the first write change the content, since the file already holds
            // contents[0]. After that the two texts alternate.
            for (var i = 1; i <= 40; i++)
            {
                _files.WriteAllText(path, contents[i % 2], useAtomic: true);
            }
        });
        // The loop reads at least once, even if the writer has already finished.
        do
        {
            Assert.Contains(_files.ReadAllText(path), contents);
        }
        while (!writeTask.IsCompleted);
    }

    [Fact]
    public void EmptyingAFolderDoesNotFollowLinks()
    {
        Directory.CreateDirectory(GetPath("folder/a/b"));
        Disk.WriteAllText(GetPath("folder/a/b/c.txt"), "c");
        Disk.WriteAllText(GetPath("outside.txt"), "outside");
        // The link leads to the data folder, which holds outside.txt and the emptied folder
        // itself. Following it would delete files outside the folder; only the link may go.
        Directory.CreateSymbolicLink(GetPath("folder/link"), _host.DataFolder);

        Assert.True(_files.EmptyFolder(GetPath("folder")));
        Assert.Empty(Directory.GetFileSystemEntries(GetPath("folder")));
        Assert.True(Disk.Exists(GetPath("outside.txt")));
    }

    [Fact]
    public void AMissingFolderCannotBeEmptied() => Assert.False(_files.EmptyFolder(GetPath("missing")));

    /// <summary>
    /// The test only checks the paths and never deletes them, because a bug would delete the disk of whoever runs the test.
    /// </summary>
    [Fact]
    public void RootFoldersAreRecognized()
    {
        var root = Path.GetPathRoot(_host.DataFolder)!;
        // Twenty parent steps are meant to exceed the depth of the data folder. Further steps at
        // the root stay there, so the path resolves to the root although its text looks different.
        var pathWithParentSteps = Path.Combine([_host.DataFolder, .. Enumerable.Repeat("..", 20)]);
        Assert.True(FileSystem.IsRootFolder(root));
        Assert.True(FileSystem.IsRootFolder($"{root}."));
        Assert.True(FileSystem.IsRootFolder(pathWithParentSteps));
        // Guards against a check that simply returns true for each path.
        Assert.False(FileSystem.IsRootFolder(_host.DataFolder));
    }

    [Fact]
    public void ALinkToTheRootFolderIsRecognized()
    {
        Wine.SkipTestIfRunning("it makes no links.");
        Directory.CreateSymbolicLink(GetPath("link"), Path.GetPathRoot(_host.DataFolder)!);
        // Two links in a row require the whole chain to be resolved. After a single step the
        // result would be the path of the first link, not the root.
        Directory.CreateSymbolicLink(GetPath("link to link"), GetPath("link"));
        Assert.True(FileSystem.IsRootFolder(GetPath("link to link")));
    }

    /// <summary>
    /// The empty text has to come back as "", because null stands for a file that is missing or
    /// cannot be decrypted.
    /// </summary>
    [Theory]
    [InlineData("hello")]
    [InlineData("two\nlines, äöü")]
    [InlineData("")]
    public void AnEncryptedFileReturnsItsText(string text)
    {
        var file = new EncryptedFile("secret");
        file.WriteAllText(text);
        Assert.Equal(text, file.ReadAllText());
        Assert.DoesNotContain("hello", Disk.ReadAllText(GetPath("secret")));

        file.Delete();
        Assert.Null(file.ReadAllText());
        // The pattern includes secret.signature, so Delete has to remove the signature along with
        // the text.
        Assert.Empty(Directory.GetFiles(_host.DataFolder, "secret*"));
    }

    [Fact]
    public void ATamperedEncryptedFileIsReadAsNull()
    {
        // Written by the same class, so its content is well-formed and only the signature can
        // reveal the swap. The signature of "secret" stays in place when the text is copied over.
        new EncryptedFile("other").WriteAllText("other");
        var file = new EncryptedFile("secret");
        file.WriteAllText("hello");

        // The text of the other file does not match the signature of this one.
        Disk.Copy(GetPath("other"), GetPath("secret"), overwrite: true);
        Assert.Null(file.ReadAllText());

        Disk.WriteAllText(GetPath("secret"), "no base64");
        Assert.Null(file.ReadAllText());
    }

    /// <summary>If the game was once started by another user, such as root, the file may belong to that user.</summary>
    [Fact]
    public void AnEncryptedFileThatTheUserMayNotReadIsNotMistakenForADamagedFile()
    {
        const string UnreadableFile = "/proc/sys/net/ipv4/route/flush";
        Assert.SkipUnless(Disk.Exists(UnreadableFile), "Only Linux has files that not even root can read.");
        // The link lets EncryptedFile reach the unreadable file under its own name in the data
        // folder.
        Disk.CreateSymbolicLink(GetPath("secret"), UnreadableFile);
        // Assert.Throws accepts only this exact type. An UnauthorizedAccessException is not an
        // IOException and would fail the test, as would a null result.
        Assert.Throws<IOException>(() => new EncryptedFile("secret").ReadOrThrowIfInaccessible());
    }

    [Fact]
    public void LinesAreEncryptedWithTheGivenKey()
    {
        var initializationVector = new byte[16];
        // The writer is disposed at the end of this block, before the file is opened again for
        // reading.
        using (var writer = new EncryptedLocalWriter(GetPath("lines"), EncryptionKey, initializationVector))
        {
            writer.WriteLine("one");
            writer.WriteLineAsync("two").Wait();
        }

        // This compares whole lines, so it fails if a line of the file is exactly "two".
        Assert.DoesNotContain("two", Disk.ReadAllLines(GetPath("lines")));
        using var reader = new EncryptedLocalReader(GetPath("lines"), EncryptionKey, initializationVector);
        // Lines written synchronously can be read asynchronously and the other way round.
        // ReadToEnd continues after the first line and returns the rest without a final line
        // break.
        Assert.Equal("one", reader.ReadLineAsync().Result);
        Assert.Equal("two", reader.ReadToEnd());
    }

    [Fact]
    public void AnEncryptedFileCannotBeReadWithAnotherKey()
    {
        var file = new EncryptedFile("secret");
        file.WriteAllText("hello");
        // The file object already exists at this point, so the key must be looked up when reading
        // and not only when the object is created.
        Environment.SetEnvironmentVariable("ORCHADO_ENCRYPTED_FILE_KEY", EncryptionKey);
        try
        {
            Assert.Null(file.ReadAllText());
        }
        finally
        {
            // Environment variables belong to the whole process, and passing null removes this
            // one. Left in place, it would change the key for tests that run later.
            Environment.SetEnvironmentVariable("ORCHADO_ENCRYPTED_FILE_KEY", null);
        }
    }

    [Fact]
    public void AClosedReaderReturnsNull()
    {
        Disk.WriteAllText(GetPath("lines"), "one\ntwo\n");
        var reader = new LocalFileReader(GetPath("lines"));
        Assert.True(reader.IsAvailable);
        Assert.Equal("one", reader.ReadLine());

        // Closing a reader twice has no effect.
        reader.Close();
        reader.Close();
        Assert.False(reader.IsAvailable);
        // The second line has not been read yet, but a closed reader returns null instead of
        // throwing.
        Assert.Null(reader.ReadLine());
        Assert.Null(reader.ReadToEnd());
    }

    /// <summary>The program ended after the text was replaced, but before its signature was.</summary>
    [Fact]
    public void AnInterruptedWriteLosesNoData()
    {
        var file = new EncryptedFile("secret");
        file.WriteAllText("new");
        // Recreates the interrupted state: the matching signature is still in the .tmp file, while
        // secret.signature no longer fits the text. Reading has to accept the text by the pending
        // signature.
        Disk.Move(GetPath("secret.signature"), GetPath("secret.signature.tmp"));
        Disk.WriteAllText(GetPath("secret.signature"), "");
        Assert.Equal("new", file.ReadAllText());

        // The next write restores the matching signature first, so it may fail as well. A directory prevents the temporary file.
        Directory.CreateDirectory(GetPath("secret.tmp"));
        file.WriteAllText("lost");
        // The pending signature has been moved into place although the write of "lost" failed.
        // From here on, "new" is readable only because secret.signature matches it again. Had the
        // write replaced the pending signature first, the old text would have lost its only match.
        Assert.False(Disk.Exists(GetPath("secret.signature.tmp")));
        Assert.Equal("new", file.ReadAllText());

        Directory.Delete(GetPath("secret.tmp"));
        file.WriteAllText("newer");
        Assert.Equal("newer", file.ReadAllText());
    }

    /// <summary>Files are deleted after three days, unless they are permanent.</summary>
    [Fact]
    public void TheCacheDeletesOldButNotPermanentFiles()
    {
        var temporaryFile = Cache.File("a/b c");
        var permanentFile = Cache.File("userService_UserId", CacheOptions.Permanent | CacheOptions.AtomicSave);
        temporaryFile.WriteAllText("x");
        permanentFile.WriteAllText("x");

        // Slashes and spaces are replaced.
        Assert.True(Disk.Exists(GetPath("VCache/_vcache_a_b_c")));
        Assert.True(Disk.Exists(GetPath("VCache/_vcache_userService_UserId_prmnt")));

        // The times of the files come from the real clock.
        _host.Now = DateTimeOffset.UtcNow + TimeSpan.FromDays(2);
        Cache.RunGarbageCollector(force: true);
        Assert.True(temporaryFile.Exists());
        _host.Now = DateTimeOffset.UtcNow + TimeSpan.FromDays(4);
        // The second run goes through the coroutine variant. The assertions follow at once, so the
        // coroutine has to finish within Start.
        Coroutines.Start(Cache.RunGarbageCollectorInCoroutine(force: true));
        Assert.False(temporaryFile.Exists());
        Assert.True(permanentFile.Exists());
    }

    [Fact]
    public void AnEmptyFileAtThePathOfTheCacheFolderIsReplaced()
    {
        // Listing must not create the cache folder, otherwise the next line could not write a file
        // at that path.
        Assert.Empty(Cache.GetAllCacheFiles());
        Disk.WriteAllText(GetPath("VCache"), "");
        Cache.File("numbers").WriteJson(new[] { 1, 2 });
        Assert.Equal([1, 2], Cache.File("numbers").ReadJson<int[]>()!);
    }

    /// <summary>
    /// Each kind of content is tested with plain and with atomic saving. All writes go to the same
    /// file, so each one must replace the previous content completely.
    /// </summary>
    [Theory]
    [InlineData(CacheOptions.Default)]
    [InlineData(CacheOptions.AtomicSave)]
    public void TheCacheCanBeUsedAsynchronously(CacheOptions options)
    {
        var file = Cache.File("a", options);
        file.WriteAllTextAsync("text").Wait();
        Assert.Equal("text", file.ReadAllTextAsync().Result);
        file.WriteAllLinesAsync(["two", "lines"]).Wait();
        Assert.Equal(["two", "lines"], file.ReadAllLinesAsync().Result!);
        file.WriteAllBytesAsync([1, 2]).Wait();
        Assert.Equal([1, 2], file.ReadAllBytesAsync().Result!);
        file.WriteJsonAsync(new[] { 3 }).Wait();
        Assert.Equal([3], file.ReadJsonAsync<int[]>().Result!);

        file.Delete();
        Assert.False(file.Exists());
        Assert.Null(file.ReadAllTextAsync().Result);
        Assert.Empty(Cache.GetAllCacheFiles());
    }

    [Fact]
    public void AnAtomicWriteAcceptsLongNames()
    {
        // With the prefix "_vcache_" the name has at least 230 + 8 = 238 characters. Common file
        // systems allow 255, which leaves at most 17 for whatever the temporary file adds.
        var file = Cache.File(new string('x', 230), CacheOptions.AtomicSave);
        file.WriteAllText("corn");
        Assert.Equal("corn", file.ReadAllText());
    }

    [Fact]
    public void HashesHaveAFixedFormat()
    {
        // ToMD5 returns lowercase hexadecimal digits, CalculateMD5Hash uppercase ones and
        // ToHMACSHA1 Base64. Stored values are compared as text, so even the case matters.
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", "abc".ToMD5());
        Assert.Equal("900150983CD24FB0D6963F7D28E17F72", MD5Tool.CalculateMD5Hash("abc"));
        Assert.Equal("3nybhbi3iqa8ino29wqQcBydtNk=", "The quick brown fox jumps over the lazy dog".ToHMACSHA1("key"));
    }

    /// <summary>The signatures of existing files were calculated in this way, so it must not change.</summary>
    [Fact]
    public void OtherCharactersThanAsciiAreHashedAsQuestionMarks()
    {
        // The cow takes two UTF-16 units but counts as one question mark, just like the single
        // unit of é.
        Assert.Equal(MD5Tool.CalculateMD5Hash("a cow? yes"), MD5Tool.CalculateMD5Hash("a cow🐄 yes"));
        Assert.Equal(MD5Tool.CalculateMD5Hash("?"), MD5Tool.CalculateMD5Hash("é"));
    }

    /// <summary>
    /// 1536 / 1024 is 1.5 and becomes 1KB. 2^60 bytes are 2^10 = 1024 petabytes, because PB is the
    /// largest unit used, and a negative count has no size.
    /// </summary>
    [Theory]
    [InlineData(-1, "N/A")]
    [InlineData(1023, "1023B")]
    [InlineData(1536, "1KB")]
    [InlineData(1L << 60, "1024PB")]
    public void FileSizesAreRoundedDown(long byteCount, string expectedText) =>
        Assert.Equal(expectedText, FileUtils.ToFileSizeString(byteCount));

    /// <summary>
    /// Only joins the path and creates nothing, so a test that needs a subfolder has to create it
    /// first.
    /// </summary>
    private string GetPath(string path) => Path.Combine(_host.DataFolder, path);
}
