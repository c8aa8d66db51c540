/*
 * Runs the same scenarios against the file system on disk and the one in memory, so that both keep
 * behaving alike. CreateFileSystem supplies either one with an empty root directory. Other tests
 * cover what is special to the in-memory version, such as a full storage, and the recursive file
 * visitor, which works on the disk. The last tests check that the package list of a release is
 * complete and free of duplicate IDs.
 */
using Quenza.Core;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public sealed class FileSystemTests : IDisposable
{
    private readonly FileSystemInMemory _memory = new();
    /// <summary>
    /// Every test case gets its own temporary folder, even if it works in memory, because xUnit
    /// creates a new instance per case. Dispose deletes it.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AFileCanBeWrittenAndRead(bool isInMemory)
    {
        var files = CreateFileSystem(isInMemory, out var root);
        var file = Path.Combine(root, "file");
        var text = $"é{Environment.NewLine}b";
        // The size check below also shows that no byte order mark is written, since that would add
        // three bytes in UTF-8.
        files.File.WriteAllText(file, text);
        Assert.Equal(text, files.File.ReadAllText(file));
        Assert.Equal(["é", "b"], files.File.ReadAllLines(file));

        // In UTF-8, "é" has two bytes and "b" has one.
        Assert.Equal(3 + Environment.NewLine.Length, files.File.Size(file));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void FilesAndDirectoriesCanBeListedMovedAndDeleted(bool isInMemory)
    {
        var files = CreateFileSystem(isInMemory, out var root);
        var file = Path.Combine(root, "file");
        var subdirectory = Path.Combine(root, "sub");
        files.Directory.CreateDirectory(subdirectory);
        files.File.WriteAllText(file, "");
        // The root holds a file and a directory at this point, so each listing must leave out the
        // other kind.
        Assert.Equal([file], files.Directory.GetFiles(root));
        Assert.Equal([subdirectory], files.Directory.GetDirectories(root));

        files.File.Move(file, Path.Combine(subdirectory, "moved"));
        Assert.False(files.File.Exists(file));
        Assert.True(files.File.Exists(Path.Combine(subdirectory, "moved")));

        // Moving the directory must take along the file inside it.
        files.Directory.Move(subdirectory, Path.Combine(root, "other"));
        Assert.True(files.File.Exists(Path.Combine(root, "other", "moved")));

        // The root still contains "other", so without the recursive flag this would throw, as the
        // next test shows.
        files.Directory.Delete(root, recursive: true);
        Assert.False(files.Directory.Exists(root));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADirectoryWithContentsCannotBeDeletedOrMovedIntoItself(bool isInMemory)
    {
        var files = CreateFileSystem(isInMemory, out var root);
        var subdirectory = Path.Combine(root, "sub");
        files.Directory.CreateDirectory(subdirectory);
        // ThrowsAny also accepts subclasses of IOException, so the two file systems may throw
        // different ones.
        Assert.ThrowsAny<IOException>(() => files.Directory.Delete(root));
        // The target lies inside the directory that is to be moved.
        Assert.ThrowsAny<IOException>(() => files.Directory.Move(root, Path.Combine(subdirectory, "deep")));
        // Neither failed operation may have removed anything.
        Assert.True(files.Directory.Exists(subdirectory));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AFileCanBeWrittenAndReadAsAStream(bool isInMemory)
    {
        var files = CreateFileSystem(isInMemory, out var root);
        var file = Path.Combine(root, "file");
        // The block closes the writer before the file is opened again for reading.
        using (var writer = files.FileStream(file, FileMode.Create))
        {
            writer.Stream.Write([1, 2, 3]);
            writer.Flush(toDisk: true);
        }

        using var reader = files.FileStream(file, FileMode.Open, FileAccess.Read, FileShare.Read);
        // The length is that of the whole file, and the first byte read is 1, so the reader starts
        // at the beginning.
        Assert.Equal(3, reader.Stream.Length);
        Assert.Equal(1, reader.Stream.ReadByte());
    }

    [Fact]
    public void AFullStorageAcceptsOnlyEmptyFiles()
    {
        // The file "a" and the open stream for "b" must exist before the storage is marked as
        // full, because creating them needs space.
        _memory.File.WriteAllBytes("a", [1]);
        // There is no using declaration, since disposing this stream is one of the operations that
        // must throw.
        var openFile = _memory.FileStream("b", FileMode.Create);
        openFile.Stream.WriteByte(1);
        _memory.StorageIsFull = true;

        _memory.File.WriteAllBytes("empty", []);
        // Moving "a" fails although it adds no content. Flush and Dispose both fail because the
        // byte written to "b" is still waiting to be stored.
        Action[] failingOperations =
        [
            () => _memory.File.WriteAllBytes("c", [1]),
            () => _memory.File.Move("a", "c"),
            () => openFile.Flush(toDisk: false),
            openFile.Dispose,
        ];
        foreach (var operation in failingOperations)
        {
            const int DiskFullError = 39;
            var exception = Assert.Throws<IOException>(operation);
            Assert.Equal("Disk Full", exception.Message);
            Assert.Equal(DiskFullError, exception.HResult);
        }

        // The failed move left the source untouched, and the byte for "b" never reached the file,
        // so its size is still 0.
        Assert.Equal([1], _memory.File.ReadAllBytes("a"));
        Assert.Equal(0, _memory.File.Size("b"));
    }

    [Fact]
    public void TheFileSystemInMemoryListsAndReadsFiles()
    {
        // The parent "a" does not exist yet and is created along with "b".
        _memory.Directory.CreateDirectory("a/b");
        _memory.File.WriteAllText("a/f", "1" + Environment.NewLine);
        Assert.Equal([Path.Combine("a", "b")], _memory.Directory.GetDirectories("a"));

        // Unlike directories, files are listed with absolute paths.
        Assert.Equal(["/a/f"], _memory.Directory.GetFiles("a").Select(static path => path.Replace('\\', '/')));
        Assert.Equal(["1"], _memory.File.ReadAllLines("a/f"));
    }

    [Fact]
    public void TheFileSystemInMemoryReportsErrors()
    {
        _memory.Directory.CreateDirectory("directory");
        _memory.File.WriteAllText("file", "");

        // A file stands where the parent directory would have to be.
        var createError = Assert.Throws<IOException>(() => _memory.Directory.CreateDirectory("file/sub"));
        Assert.Equal("The directory specified by path is a file", createError.Message);

        var readError = Assert.Throws<UnauthorizedAccessException>(() => _memory.File.ReadAllBytes("directory"));
        Assert.Equal("path specified a directory.", readError.Message);
        // A missing file is reported with DirectoryNotFoundException, so a handler for
        // FileNotFoundException would not catch it.
        Assert.Throws<DirectoryNotFoundException>(() => _memory.File.ReadAllBytes("missing"));

        // Deleting a missing file is not an error.
        _memory.File.Delete("missing");
    }

    [Fact]
    public void OnlyFilesThatMatchThePatternAreVisited()
    {
        Directory.CreateDirectory(Path.Combine(_folder, "sub"));
        File.WriteAllText(Path.Combine(_folder, "sub", "b.txt"), "");
        File.WriteAllText(Path.Combine(_folder, "a.txt"), "");
        File.WriteAllText(Path.Combine(_folder, "c.bin"), "");
        var visitedFiles = new List<string>();
        // The pattern is a regular expression: the escaped dot and the end anchor admit "a.txt"
        // and "b.txt" but not "c.bin".
        Assert.True(FileUtil.RecurseFiles(_folder, @"\.txt$", path => visitedFiles.Add(Path.GetFileName(path))).IsSuccessful);
        // "a.txt" comes first although it was written later, because the files of a folder are
        // visited before those of its subfolders.
        Assert.Equal(["a.txt", "b.txt"], visitedFiles);
    }

    [Fact]
    public void AnExceptionWhileVisitingFilesIsReturned()
    {
        File.WriteAllText(Path.Combine(_folder, "a.txt"), "");
        // A null pattern does not filter, so the callback is reached for "a.txt" and throws. The
        // exception comes back inside the result and does not reach the caller.
        var result = FileUtil.RecurseFiles(_folder, pattern: null, static _ => throw new InvalidOperationException("why"));
        Assert.Equal("Could not recurse files.", result.ErrorValue);
        Assert.Equal("why", result.ErrorInfo!.Exception!.Message);
    }

    /// <summary>Each package is listed with its version and has its own ID.</summary>
    [Fact]
    public void AReleaseListsItsPackages()
    {
        var release = QdkReleaseInfo.GetInfo();
        Assert.Equal("2025-1-0", release.VersionStatString);

        // The ID is looked up by the full class name. The package entry writes the version with
        // dots, while the release string above uses hyphens.
        var packageId = PackageDataManager.GetPackageId("Quenza.Core.Util.PackageInfo");
        Assert.Contains($"{packageId}-2025.1.0", release.PackageStatString, StringComparison.Ordinal);
        // If two packages shared an ID, the distinct count would be smaller than the number of
        // packages.
        Assert.Equal(release.Packages.Count, release.Packages.Select(static package => package.Id).Distinct().Count());
    }

    [Fact]
    public void EveryPackageIsRegistered()
    {
        // Reflection finds the exported PackageInfo classes of the assembly, so a new package that
        // is missing from the dictionary makes this test fail.
        var packageInfoTypes = typeof(QdkReleaseInfo).Assembly.GetExportedTypes().Where(static type => type.Name == "PackageInfo");
        var registeredNames = PackageDataManager.PackageClassNameToAnalyticsIdDictionary.Keys;
        // Both sides are sorted, because neither reflection nor the dictionary promises a
        // particular order.
        Assert.Equal(packageInfoTypes.Select(static type => type.FullName!).Order(), registeredNames.Order());
    }

    /// <summary>Creates an empty directory on disk or in memory.</summary>
    private IFileSystem CreateFileSystem(bool isInMemory, out string root)
    {
        IFileSystem files = isInMemory ? _memory : new FileSystem();
        // The root is a subdirectory, not the temporary folder itself. A test can therefore delete
        // the root, and Dispose still finds the folder it has to remove.
        root = Path.Combine(isInMemory ? FileSystemInMemory.Separator : _folder, "jobs");
        files.Directory.CreateDirectory(root);
        return files;
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);
}
