using Quenza.Core;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public sealed class FileSystemTests : IDisposable
{
    private readonly FileSystemInMemory _memory = new();
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void DiskAndMemoryBehaveTheSame(bool inMemory)
    {
        IFileSystem files = inMemory ? _memory : new FileSystem();
        var root = Path.Combine(inMemory ? FileSystemInMemory.Separator : _folder, "jobs");
        var file = Path.Combine(root, "one");
        var newPath = Path.Combine(root, "sub", "two");
        files.Directory.CreateDirectory(Path.Combine(root, "sub"));
        var text = $"é{Environment.NewLine}b";
        files.File.WriteAllText(file, text);
        Assert.Equal(3 + Environment.NewLine.Length, files.File.Size(file));
        Assert.Equal(text, files.File.ReadAllText(file));
        Assert.Equal(["é", "b"], files.File.ReadAllLines(file));
        Assert.Equal([file], files.Directory.GetFiles(root));
        Assert.Equal([Path.Combine(root, "sub")], files.Directory.GetDirectories(root));

        files.File.Move(file, newPath);
        Assert.False(files.File.Exists(file));
        Assert.ThrowsAny<IOException>(() => files.Directory.Delete(root));
        Assert.ThrowsAny<IOException>(() => files.Directory.Move(root, Path.Combine(root, "sub", "deep")));
        Assert.True(files.File.Exists(newPath));

        files.Directory.Move(Path.Combine(root, "sub"), Path.Combine(root, "other"));
        using (var stream = files.FileStream(Path.Combine(root, "other", "two"), FileMode.Create))
        {
            stream.Stream.Write([1, 2, 3]);
            stream.Flush(toDisk: true);
        }

        using (var stream = files.FileStream(Path.Combine(root, "other", "two"), FileMode.Open, FileAccess.Read, FileShare.Read))
        {
            Assert.Equal([1, 3], [stream.Stream.ReadByte(), stream.Stream.Length]);
        }

        files.Directory.Delete(root, recursive: true);
        Assert.False(files.Directory.Exists(root));
    }

    [Fact]
    public void AFullStorageAcceptsOnlyEmptyFiles()
    {
        _memory.File.WriteAllBytes("a", [1]);
        var stream = _memory.FileStream("b", FileMode.Create);
        stream.Stream.WriteByte(1);
        _memory.StorageIsFull = true;

        _memory.File.WriteAllBytes("empty", []);
        Action[] writes =
            [() => _memory.File.WriteAllBytes("c", [1]), () => _memory.File.Move("a", "c"), () => stream.Flush(false), stream.Dispose];
        foreach (var write in writes)
        {
            var error = Assert.Throws<IOException>(write);
            Assert.Equal("Disk Full", error.Message);
            Assert.Equal(39, error.HResult);
        }

        Assert.Equal([1], _memory.File.ReadAllBytes("a"));
        Assert.Equal(0, _memory.File.Size("b"));
    }

    [Fact]
    public void TheInMemoryFileSystemReportsErrors()
    {
        _memory.Directory.CreateDirectory("a/b");
        _memory.File.WriteAllText("a/f", "1" + Environment.NewLine);
        Assert.Equal([Path.Combine("a", "b")], _memory.Directory.GetDirectories("a"));
        Assert.Equal(["/a/f"], _memory.Directory.GetFiles("a").Select(path => path.Replace('\\', '/')));

        var createError = Assert.Throws<IOException>(() => _memory.Directory.CreateDirectory("a/f/g"));
        Assert.Equal("The directory specified by path is a file", createError.Message);

        var readError = Assert.Throws<UnauthorizedAccessException>(() => _memory.File.ReadAllBytes("a/b"));
        Assert.Equal("path specified a directory.", readError.Message);
        Assert.Throws<DirectoryNotFoundException>(() => _memory.File.ReadAllBytes("missing"));

        _memory.File.Delete("missing");
        Assert.Equal(["1"], _memory.File.ReadAllLines("a/f"));
    }

    [Fact]
    public void FilesAreVisitedFolderByFolder()
    {
        Directory.CreateDirectory(Path.Combine(_folder, "sub"));
        File.WriteAllText(Path.Combine(_folder, "sub", "b.txt"), "");
        File.WriteAllText(Path.Combine(_folder, "a.txt"), "");
        File.WriteAllText(Path.Combine(_folder, "c.bin"), "");
        var visited = new List<string>();
        Assert.True(FileUtil.RecurseFiles(_folder, @"\.txt$", path => visited.Add(Path.GetFileName(path))).IsSuccessful);
        Assert.Equal(["a.txt", "b.txt"], visited);

        var failure = FileUtil.RecurseFiles(_folder, pattern: null, _ => throw new InvalidOperationException("why"));
        Assert.Equal("Could not recurse files.", failure.ErrorValue);
        Assert.Equal("why", failure.ErrorInfo!.Exception!.Message);
    }

    [Fact]
    public void AReleaseListsItsPackages()
    {
        var release = QdkReleaseInfo.GetInfo();
        Assert.Equal("2025-1-0", release.VersionStatString);

        var id = PackageDataManager.GetPackageId("Quenza.Core.Util.PackageInfo");
        Assert.Contains($"{id}-2025.1.0", release.PackageStatString, StringComparison.Ordinal);
        Assert.Equal(release.Packages.Count, release.Packages.Select(package => package.Id).Distinct().Count());

        var packages = typeof(QdkReleaseInfo).Assembly.GetExportedTypes().Where(type => type.Name == "PackageInfo");
        var registeredNames = PackageDataManager.PackageClassNameToAnalyticsIdDictionary.Keys;
        Assert.Equal(packages.Select(type => type.FullName!).Order(), registeredNames.Order());
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);
}
