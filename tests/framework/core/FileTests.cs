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
    public void AnAtomicWriteReplacesTheFileOrLeavesItAlone()
    {
        var path = In("a.txt");
        _files.WriteAllText(path, "old", true);
        _files.WriteAllLines(path, ["new", "lines"], true);
        Assert.Equal("new\nlines\n", _files.ReadAllText(path));

        _files.WriteAllText(In("missing/a.txt"), "x", true);
        Assert.Null(_files.ReadAllText(In("missing/a.txt")));

        var lines = new ConsoleLines();
        Directory.CreateDirectory(In("b.txt"));
        _files.WriteAllText(In("b.txt"), "x", true);
        Assert.Contains("There is an exception occurred while copying tmp file to actual path: ", lines.All[0]);
        Assert.Equal([path, In("b.txt")], Directory.GetFileSystemEntries(_host.DataFolder, "*.txt*").Order());
    }

    [Fact]
    public void WhoeverReadsDuringAnAtomicWriteSeesAWholeFile()
    {
        var path = In("a.txt");
        string[] contents = [new('a', 300_000), new('b', 300_000)];
        _files.WriteAllText(path, contents[0], true);
        var writing = Task.Run(() =>
        {
            for (var i = 1; i <= 40; i++)
            {
                _files.WriteAllText(path, contents[i % 2], true);
            }
        });
        while (!writing.IsCompleted)
        {
            Assert.Contains(_files.ReadAllText(path), contents);
        }
    }

    [Fact]
    public void EmptyingAFolderStaysInsideIt()
    {
        Directory.CreateDirectory(In("full/a/b"));
        Disk.WriteAllText(In("full/a/b/c.txt"), "c");
        Disk.WriteAllText(In("keep.txt"), "keep");
        Directory.CreateSymbolicLink(In("full/link"), _host.DataFolder);

        Assert.True(_files.EmptyFolder(In("full")));
        Assert.Empty(Directory.GetFileSystemEntries(In("full")));
        Assert.True(Disk.Exists(In("keep.txt")));
        Assert.False(_files.EmptyFolder(In("missing")));
    }

    // Only asked, not tried: a mistake would cost whoever runs the tests his disk.
    [Fact]
    public void TheRootOfADiskIsKnownUnderEveryName()
    {
        var root = Path.GetPathRoot(_host.DataFolder)!;
        var above = Path.Combine([_host.DataFolder, .. Enumerable.Repeat("..", 20)]);
        Assert.All([root, root + ".", above], static path => Assert.True(FileSystem.IsRootFolder(path)));
        Assert.False(FileSystem.IsRootFolder(_host.DataFolder));

        Wine.SkipTest("it makes no links.");
        Directory.CreateSymbolicLink(In("link"), root);
        Directory.CreateSymbolicLink(In("link to link"), In("link"));
        Assert.True(FileSystem.IsRootFolder(In("link to link")));
    }

    [Theory]
    [InlineData("hello")]
    [InlineData("two\nlines, äöü")]
    [InlineData("")]
    public void AnEncryptedFileGivesItsTextBack(string text)
    {
        var file = new EncryptedFile("secret");
        file.WriteAllText(text);
        Assert.Equal(text, file.ReadAllText());
        Assert.DoesNotContain("hello", Disk.ReadAllText(In("secret")));

        file.Delete();
        Assert.Null(file.ReadAllText());
        Assert.Empty(Directory.GetFiles(_host.DataFolder, "secret*"));
    }

    [Fact]
    public void AnEncryptedFileThatWasTouchedReadsAsNothing()
    {
        new EncryptedFile("other").WriteAllText("other");
        var file = new EncryptedFile("secret");
        file.WriteAllText("hello");
        Disk.Copy(In("other"), In("secret"), true);
        Assert.Null(file.ReadAllText());
        Disk.WriteAllText(In("secret"), "no base64");
        Assert.Null(file.ReadAllText());
    }

    [Fact]
    public void EncryptedLinesLieOnTheDiskUnderTheKeyOfTheSettings()
    {
        var iv = new byte[16];
        using (var writer = new EncryptedLocalWriter(In("lines"), "000102030405060708090a0b0c0d0e0f", iv))
        {
            writer.WriteLine("one");
            writer.WriteLineAsync("two").Wait();
        }

        Assert.DoesNotContain("two", Disk.ReadAllLines(In("lines")));
        using var reader = new EncryptedLocalReader(In("lines"), "000102030405060708090a0b0c0d0e0f", iv);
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
    public void AClosedReaderGivesNothing()
    {
        Disk.WriteAllText(In("lines"), "one\ntwo\n");
        var reader = new LocalFileReader(In("lines"));
        Assert.Equal((true, "one"), (reader.IsAvailable, reader.ReadLine()));
        reader.Close();
        reader.Close();
        Assert.Equal((false, null, null), (reader.IsAvailable, reader.ReadLine(), reader.ReadToEnd()));
    }

    [Fact]
    public void AWriteThatWasCutShortBetweenItsTwoFilesLosesNothing()
    {
        var file = new EncryptedFile("secret");
        file.WriteAllText("new");
        Disk.Move(In("secret.signature"), In("secret.signature.tmp"));
        Disk.WriteAllText(In("secret.signature"), "");
        Assert.Equal("new", file.ReadAllText());

        // The next write first puts the only fitting signature into its place, so it may be cut short as well.
        Directory.CreateDirectory(In("secret.tmp"));
        file.WriteAllText("lost");
        Assert.False(Disk.Exists(In("secret.signature.tmp")));
        Assert.Equal("new", file.ReadAllText());
        Directory.Delete(In("secret.tmp"));
        file.WriteAllText("newer");
        Assert.Equal("newer", file.ReadAllText());
    }

    [Fact]
    public void TheCacheKeepsPermanentFilesAndForgetsOldOnes()
    {
        Assert.Empty(Cache.GetAllCacheFiles());
        Disk.WriteAllText(In("VCache"), ""); // An empty file in the place of its folder is no hindrance.
        var old = Cache.File("a/b c");
        var permanent = Cache.File("userService_UserId", CacheOptions.Permanent | CacheOptions.AtomicSave);
        old.WriteJson(new[] { 1, 2 });
        permanent.WriteAllText("x");
        Assert.Equal([1, 2], Cache.File("a/b c").ReadJson<int[]>()!);
        Assert.True(Disk.Exists(In("VCache/_vcache_a_b_c")));
        Assert.True(Disk.Exists(In("VCache/_vcache_userService_UserId_prmnt")));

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
    public void TheCacheIsReadAndWrittenWithoutWaitingToo(CacheOptions options)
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
    public void AnAtomicWriteStoresUnderEveryNameThatAPlainOneDoes()
    {
        var file = Cache.File(new string('x', 230), CacheOptions.AtomicSave);
        file.WriteAllText("corn");
        Assert.Equal("corn", file.ReadAllText());
    }

    [Fact]
    public void DigestsHaveTheirFixedForms()
    {
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", "abc".ToMD5());
        Assert.Equal("900150983CD24FB0D6963F7D28E17F72", MD5Tool.CalculateMD5Hash("abc"));
        Assert.Equal(MD5Tool.CalculateMD5Hash("a cow? yes"), MD5Tool.CalculateMD5Hash("a cow🐄 yes"));
        Assert.Equal(MD5Tool.CalculateMD5Hash("?"), MD5Tool.CalculateMD5Hash("é"));
        Assert.Equal("3nybhbi3iqa8ino29wqQcBydtNk=", "The quick brown fox jumps over the lazy dog".ToHMACSHA1("key"));
        Assert.Equal(["N/A", "1023B", "1KB", "1024PB"], new[] { -1, 1023, 1536, 1L << 60 }.Select(FileUtils.ToFileSizeString));
    }

    private string In(string path) => Path.Combine(_host.DataFolder, path);
}
