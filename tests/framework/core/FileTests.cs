using Nexo;
using Nexo.Tests;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.File;
using Xunit;
using Disk = System.IO.File;

namespace Framework.Tests;

public sealed class FileTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly FileSystem _files = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AnAtomicWriteReplacesTheFileOrKeepsIt()
    {
        var path = GetPath("a.txt");
        _files.WriteAllText(path, "old", useAtomic: true);
        _files.WriteAllLines(path, ["new", "lines"], useAtomic: true);
        Assert.Equal("new\nlines\n", _files.ReadAllText(path));

        _files.WriteAllText(GetPath("missing/a.txt"), "x", useAtomic: true);
        Assert.Null(_files.ReadAllText(GetPath("missing/a.txt")));

        var console = new ConsoleLog();
        Directory.CreateDirectory(GetPath("b.txt"));
        _files.WriteAllText(GetPath("b.txt"), "x", useAtomic: true);
        Assert.Contains("There is an exception occurred while copying tmp file to actual path: ", console.Lines[0]);
        Assert.Equal([path, GetPath("b.txt")], Directory.GetFileSystemEntries(_host.DataFolder, "*.txt*").Order());
    }

    [Fact]
    public void ReadingDuringAnAtomicWriteReturnsACompleteFile()
    {
        var path = GetPath("a.txt");
        string[] contents = [new('a', 300_000), new('b', 300_000)];
        _files.WriteAllText(path, contents[0], useAtomic: true);
        var writeTask = Task.Run(() =>
        {
            for (var i = 1; i <= 40; i++)
            {
                _files.WriteAllText(path, contents[i % 2], useAtomic: true);
            }
        });
        while (!writeTask.IsCompleted)
        {
            Assert.Contains(_files.ReadAllText(path), contents);
        }
    }

    [Fact]
    public void EmptyingAFolderDoesNotFollowLinks()
    {
        Directory.CreateDirectory(GetPath("full/a/b"));
        Disk.WriteAllText(GetPath("full/a/b/c.txt"), "c");
        Disk.WriteAllText(GetPath("keep.txt"), "keep");
        Directory.CreateSymbolicLink(GetPath("full/link"), _host.DataFolder);

        Assert.True(_files.EmptyFolder(GetPath("full")));
        Assert.Empty(Directory.GetFileSystemEntries(GetPath("full")));
        Assert.True(Disk.Exists(GetPath("keep.txt")));
        Assert.False(_files.EmptyFolder(GetPath("missing")));
    }

    // The test only checks the paths and never deletes them, because a bug would delete the disk of whoever runs the test.
    [Fact]
    public void RootFoldersAreRecognized()
    {
        var root = Path.GetPathRoot(_host.DataFolder)!;
        var parentPath = Path.Combine([_host.DataFolder, .. Enumerable.Repeat("..", 20)]);
        Assert.All([root, root + ".", parentPath], static path => Assert.True(FileSystem.IsRootFolder(path)));
        Assert.False(FileSystem.IsRootFolder(_host.DataFolder));

        Wine.SkipTest("it makes no links.");
        Directory.CreateSymbolicLink(GetPath("link"), root);
        Directory.CreateSymbolicLink(GetPath("link to link"), GetPath("link"));
        Assert.True(FileSystem.IsRootFolder(GetPath("link to link")));
    }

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
        Assert.Empty(Directory.GetFiles(_host.DataFolder, "secret*"));
    }

    [Fact]
    public void ATamperedEncryptedFileIsReadAsNull()
    {
        new EncryptedFile("other").WriteAllText("other");
        var file = new EncryptedFile("secret");
        file.WriteAllText("hello");
        Disk.Copy(GetPath("other"), GetPath("secret"), overwrite: true);
        Assert.Null(file.ReadAllText());
        Disk.WriteAllText(GetPath("secret"), "no base64");
        Assert.Null(file.ReadAllText());
    }

    [Fact]
    public void EncryptedLinesUseTheConfiguredKey()
    {
        var iv = new byte[16];
        using (var writer = new EncryptedLocalWriter(GetPath("lines"), "000102030405060708090a0b0c0d0e0f", iv))
        {
            writer.WriteLine("one");
            writer.WriteLineAsync("two").Wait();
        }

        Assert.DoesNotContain("two", Disk.ReadAllLines(GetPath("lines")));
        using var reader = new EncryptedLocalReader(GetPath("lines"), "000102030405060708090a0b0c0d0e0f", iv);
        Assert.Equal("one", reader.ReadLineAsync().Result);
        Assert.Equal("two", reader.ReadToEnd());

        var file = new EncryptedFile("secret");
        file.WriteAllText("hello");
        Environment.SetEnvironmentVariable("ORCHADO_ENCRYPTED_FILE_KEY", "000102030405060708090a0b0c0d0e0f");
        try
        {
            Assert.Null(file.ReadAllText());
        }
        finally
        {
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
        reader.Close();
        reader.Close();
        Assert.False(reader.IsAvailable);
        Assert.Null(reader.ReadLine());
        Assert.Null(reader.ReadToEnd());
    }

    [Fact]
    public void AnInterruptedWriteLosesNoData()
    {
        var file = new EncryptedFile("secret");
        file.WriteAllText("new");
        Disk.Move(GetPath("secret.signature"), GetPath("secret.signature.tmp"));
        Disk.WriteAllText(GetPath("secret.signature"), "");
        Assert.Equal("new", file.ReadAllText());

        // The next write restores the matching signature first, so it may be interrupted as well.
        Directory.CreateDirectory(GetPath("secret.tmp"));
        file.WriteAllText("lost");
        Assert.False(Disk.Exists(GetPath("secret.signature.tmp")));
        Assert.Equal("new", file.ReadAllText());
        Directory.Delete(GetPath("secret.tmp"));
        file.WriteAllText("newer");
        Assert.Equal("newer", file.ReadAllText());
    }

    [Fact]
    public void TheCacheDeletesOldButNotPermanentFiles()
    {
        Assert.Empty(Cache.GetAllCacheFiles());
        Disk.WriteAllText(GetPath("VCache"), ""); // An empty file at the path of the cache folder must not prevent caching.
        var old = Cache.File("a/b c");
        var permanent = Cache.File("userService_UserId", CacheOptions.Permanent | CacheOptions.AtomicSave);
        old.WriteJson(new[] { 1, 2 });
        permanent.WriteAllText("x");
        Assert.Equal([1, 2], Cache.File("a/b c").ReadJson<int[]>()!);
        Assert.True(Disk.Exists(GetPath("VCache/_vcache_a_b_c")));
        Assert.True(Disk.Exists(GetPath("VCache/_vcache_userService_UserId_prmnt")));

        _host.Now = DateTimeOffset.UtcNow + TimeSpan.FromDays(2);
        Cache.RunGarbageCollector(force: true);
        Assert.True(old.Exists());
        _host.Now = DateTimeOffset.UtcNow + TimeSpan.FromDays(4);
        Routines.Start(Cache.RunGarbageCollectorInCoroutine(force: true));
        Assert.False(old.Exists());
        Assert.True(permanent.Exists());
    }

    [Theory]
    [InlineData(CacheOptions.Default)]
    [InlineData(CacheOptions.AtomicSave)]
    public void TheCacheCanBeUsedAsynchronously(CacheOptions options)
    {
        var file = Cache.File("later", options);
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
        var file = Cache.File(new string('x', 230), CacheOptions.AtomicSave);
        file.WriteAllText("corn");
        Assert.Equal("corn", file.ReadAllText());
    }

    [Fact]
    public void HashesAndFileSizesHaveFixedFormats()
    {
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", "abc".ToMD5());
        Assert.Equal("900150983CD24FB0D6963F7D28E17F72", MD5Tool.CalculateMD5Hash("abc"));
        Assert.Equal(MD5Tool.CalculateMD5Hash("a cow? yes"), MD5Tool.CalculateMD5Hash("a cow🐄 yes"));
        Assert.Equal(MD5Tool.CalculateMD5Hash("?"), MD5Tool.CalculateMD5Hash("é"));
        Assert.Equal("3nybhbi3iqa8ino29wqQcBydtNk=", "The quick brown fox jumps over the lazy dog".ToHMACSHA1("key"));
        Assert.Equal(["N/A", "1023B", "1KB", "1024PB"], new[] { -1, 1023, 1536, 1L << 60 }.Select(FileUtils.ToFileSizeString));
    }

    private string GetPath(string path) => Path.Combine(_host.DataFolder, path);
}
