/*
 * Covers what surrounds a start of the desktop game: reading the arguments, choosing and locking
 * the data folder, restoring the window size, handing a link to a game that already runs, and
 * writing logs. The tests use real files, sockets and environment variables, mostly inside a
 * temporary folder that each test instance creates for itself. A second start is imitated within
 * the same process by using the same folder twice. The environment belongs to the whole process,
 * so Dispose restores the variable that some tests change.
 */
using System.Net.Sockets;
using Nexo;
using Nexo.Tests;
using Xunit;

namespace Orchado.Tests;

public sealed class StartTests : IDisposable
{
    /// <summary>The name of a folder whose path is too long for a socket on every system.</summary>
    private const string LongFolderName =
        "a folder whose path is longer than the address of a socket may be on any system that the game runs on";

    /// <summary>
    /// Limits how long a second start waits for the running game. The test with the hanging game
    /// uses a much shorter time, because there the wait has to run out.
    /// </summary>
    private static readonly TimeSpan ResponseTimeout = TimeSpan.FromSeconds(10);
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("orchado-");
    /// <summary>
    /// Field initialisers run before the test does, so this holds the value from outside. If it is
    /// null, Dispose removes the variable again.
    /// </summary>
    private readonly string? _originalFolderVariable = Environment.GetEnvironmentVariable(StartOptions.FolderVariable);

    public void Dispose()
    {
        StaticState.Reset();
        Environment.SetEnvironmentVariable(StartOptions.FolderVariable, _originalFolderVariable);
        _folder.Delete(recursive: true);
    }

    /// <summary>An invalid link does not count as an error in the command line, because the player may have clicked on it.</summary>
    [Theory]
    [InlineData(true, "--data")]
    [InlineData(true, "--data", "")]
    [InlineData(true, "--data", "--developer")]
    [InlineData(true, "--fast")]
    [InlineData(true, "farm")]
    [InlineData(false, "file:///etc/passwd")]
    public void InvalidArgumentsAreReportedToTheUser(bool isCommandLineError, params string[] arguments) =>
        Assert.Equal(isCommandLineError, Assert.Throws<UserFacingException>(() => StartOptions.Read(arguments)).IsCommandLineError);

    [Theory]
    [InlineData("--help", "--data FOLDER")]
    [InlineData("--version", "1.")]
    public void HelpAndVersionArePrintedInsteadOfStartingTheGame(string argument, string expected) =>
        Assert.Contains(expected, StartOptions.Read([argument]).TextToPrint, StringComparison.Ordinal);

    [Theory]
    [InlineData(MessageKind.Error)]
    [InlineData(MessageKind.Exception)]
    public void ErrorsAreShownInTheTerminal(MessageKind kind) => Assert.True(TerminalFilter.ShouldPrint("The hens are gone.", kind));

    /// <summary>The developer console can give the player any amount of gold, so it must not be enabled by default.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true, "--developer")]
    public void DeveloperModeMustBeRequested(bool isDeveloper, params string[] arguments) =>
        Assert.Equal(isDeveloper, StartOptions.Read(arguments).IsDeveloper);

    [Fact]
    public void TheDataFolderOfTheCommandLineOverridesTheEnvironment()
    {
        // The variable stays set for both checks: the first shows that the argument wins, the
        // second that the variable counts when the argument is missing.
        Environment.SetEnvironmentVariable(StartOptions.FolderVariable, _folder.FullName);
        var chosenFolder = Path.Combine(_folder.FullName, "my-farm");
        Assert.Equal(chosenFolder, StartOptions.Read(["--data", chosenFolder]).DataFolder);
        Assert.Equal(_folder.FullName, StartOptions.Read([]).DataFolder);
    }

    /// <summary>Earlier versions stored their farms in this folder, so the game must still look for them there.</summary>
    [Fact]
    public void TheDefaultDataFolderIsTheUsualFolderOfTheSystem()
    {
        // Null removes the variable. Otherwise a value set on the machine that runs the tests
        // would replace the default folder.
        Environment.SetEnvironmentVariable(StartOptions.FolderVariable, null);
        Assert.EndsWith(Path.Combine(GetSystemDataFolder(), "Orchado"), StartOptions.Read([]).DataFolder, StringComparison.Ordinal);

        static string GetSystemDataFolder()
        {
            if (OperatingSystem.IsWindows())
            {
                return @"AppData\Local";
            }

            if (OperatingSystem.IsMacOS())
            {
                return "Library/Application Support";
            }

            // XDG_DATA_HOME normally holds a full path, whereas the fallback is relative to the
            // home folder. Comparing only the end of the data folder works for both.
            return Environment.GetEnvironmentVariable("XDG_DATA_HOME") ?? ".local/share";
        }
    }

    [Fact]
    public void TheWindowSizeIsRestoredUnlessTheDisplayIsTooSmall()
    {
        // Nothing has been stored yet, so a missing file must give null instead of an exception.
        Assert.Null(WindowSize.Read(_folder.FullName, maxWidth: 1920, maxHeight: 1080));
        var stored = new WindowSize(1400, 900, IsMaximized: true);
        stored.Write(_folder.FullName);
        Assert.Equal(stored, WindowSize.Read(_folder.FullName, maxWidth: 1920, maxHeight: 1080));
        // The height of 900 would fit, but the width of 1400 exceeds 1280. One side that is too
        // long is enough to reject the stored size.
        Assert.Null(WindowSize.Read(_folder.FullName, maxWidth: 1280, maxHeight: 1080));
    }

    [Fact]
    public void AnInvalidWindowSizeIsIgnored()
    {
        // Only the width is unreadable here. A file that is partly valid must be ignored as a
        // whole, without an exception.
        File.WriteAllText(Path.Combine(_folder.FullName, "window"), "wide 900");
        Assert.Null(WindowSize.Read(_folder.FullName, maxWidth: 1920, maxHeight: 1080));
    }

    [Fact]
    public void TheWindowSizeIsStoredAfterAnotherProgramUnlocksItsFile()
    {
        // The old size is written first so that there is a file to lock. It also differs from the
        // new one, so a write that was silently dropped would show up as 800 x 600.
        var oldSize = new WindowSize(800, 600);
        var newSize = new WindowSize(1400, 900);
        oldSize.Write(_folder.FullName);
        LockUntilFirstRetry();
        newSize.Write(_folder.FullName);
        // The first retry of the write has released the previous lock, so the file is locked anew
        // to show that reading retries as well.
        LockUntilFirstRetry();
        Assert.Equal(newSize, WindowSize.Read(_folder.FullName, maxWidth: 1920, maxHeight: 1080));

        void LockUntilFirstRetry()
        {
            // FileShare.None makes other attempts to open the file fail for as long as this stream
            // is open.
            var otherProgram = File.Open(Path.Combine(_folder.FullName, "window"), FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            // LockedFile calls this between two attempts. Closing the stream here instead of
            // pausing lets the next attempt succeed without any real delay.
            LockedFile.Wait = _ => otherProgram.Dispose();
        }
    }

    [Fact]
    public void AMaximisedWindowRemembersItsRestoredSize()
    {
        var small = new WindowSize(800, 600);
        var medium = new WindowSize(1000, 700);
        var fullScreen = new WindowSize(1600, 980);
        // The expected result of maximising combines the size from before with the flag, so that
        // the window can return to that size later.
        var maximizedSmall = small with { IsMaximized = true };
        var maximizedMedium = medium with { IsMaximized = true };
        var maximized = fullScreen with { IsMaximized = true };
        (WindowSize[] ReportedSizes, WindowSize Expected)[] cases =
        [
            ([maximized], maximizedSmall),
            ([medium, maximized], maximizedMedium),
            ([medium, maximized, medium], medium),

            // Some window systems report the size and the maximised state one after the other.
            ([medium, maximizedMedium, maximized, fullScreen, medium, maximizedMedium, maximized], maximizedMedium),
            ([medium, fullScreen, maximized, maximizedMedium, medium, fullScreen, maximized], maximizedMedium),
        ];
        // In the first case the tracker starts with 800 x 600, is told 1600 x 980 maximised, and
        // must keep 800 x 600 while adopting the flag. In the last case 1600 x 980 arrives before
        // the flag and looks like an ordinary resize at first. Once the flag follows, the tracker
        // has to go back to 1000 x 700.
        Assert.All(cases, test =>
        {
            // A new tracker for each case keeps the sizes reported in one case from influencing
            // the next.
            var tracker = new WindowSizeTracker(small);
            Array.ForEach(test.ReportedSizes, tracker.Update);
            Assert.Equal(test.Expected, tracker.Size);
        });
    }

    [Fact]
    public void AFolderCanBeLockedByOneProcessAtATime()
    {
        // The braces end the lock before the last attempt below, which could not succeed
        // otherwise.
        using (var firstLock = FolderLock.TryAcquire(_folder.FullName))
        {
            Assert.NotNull(firstLock);
            // Null means that the folder is in use, even by the same process. A folder that cannot
            // be used at all causes a UserFacingException instead.
            Assert.Null(FolderLock.TryAcquire(_folder.FullName));
            if (!OperatingSystem.IsWindows())
            {
                // Deleting the file does not release the lock.
                File.Delete(Path.Combine(_folder.FullName, "lock"));
                // On Unix, a file lock stays with the deleted file, and a new file of the same
                // name would be unlocked. The second attempt must still find the folder taken.
                Assert.Null(FolderLock.TryAcquire(_folder.FullName));
            }
        }

        using var nextLock = FolderLock.TryAcquire(_folder.FullName);
        Assert.NotNull(nextLock);
    }

    [Fact]
    public void AnErrorNamesTheFolderThatCannotBeUsed()
    {
        // A file stands where the data folder should be, so the message has to name that path.
        var fileInsteadOfFolder = Path.Combine(_folder.FullName, "farm");
        File.WriteAllText(fileInsteadOfFolder, "");
        var fileError = Assert.Throws<UserFacingException>(() => FolderLock.TryAcquire(fileInsteadOfFolder));
        Assert.Contains(fileInsteadOfFolder, fileError.Message, StringComparison.Ordinal);

        // Here the folder is fine, but its lock file cannot be opened because a folder has that
        // name. The message must name this inner path, not just the data folder.
        var folderInsteadOfLock = _folder.CreateSubdirectory("lock").FullName;
        var lockError = Assert.Throws<UserFacingException>(() => FolderLock.TryAcquire(_folder.FullName));
        Assert.Contains(folderInsteadOfLock, lockError.Message, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("farm", false)]
    [InlineData(LongFolderName, false)]
    [InlineData("farm", true)]
    public void ASecondStartSendsItsLinkToTheRunningGame(string folderName, bool hasFolderWithSocketName)
    {
        // The game communicates through a socket with this name. A crashed process leaves one behind, which looks like an empty file.
        var folder = _folder.CreateSubdirectory(folderName).FullName;
        var socketPath = Path.Combine(folder, "doorbell");
        if (hasFolderWithSocketName)
        {
            // A socket cannot be bound to a path that a folder occupies, yet the links must arrive
            // in this case too.
            Directory.CreateDirectory(socketPath);
        }
        else
        {
            File.WriteAllText(socketPath, "");
        }

        // No game is running yet, so whatever lies at the socket's path must lead to false, not to
        // an exception.
        Assert.False(SingleInstancePipe.TryNotifyRunningGame(folder, link: null, ResponseTimeout));

        var receivedLinks = new List<string>();
        using var runningGame = new SingleInstancePipe(folder, link =>
        {
            receivedLinks.Add(link);
            return Task.CompletedTask;
        });
        foreach (var link in (Uri?[])[new("orchado:shop?from=mail"), null])
        {
            // An attempt may fail while the running game is not ready to accept a connection, so
            // it is repeated for up to 10 seconds.
            Assert.True(SpinWait.SpinUntil(() => SingleInstancePipe.TryNotifyRunningGame(folder, link, ResponseTimeout), 10_000));
        }

        // A start without a link arrives as an empty string. Comparing the whole list also shows
        // that no link was delivered twice and that the order was kept.
        Assert.Equal(["orchado:shop?from=mail", ""], receivedLinks);
    }

    [Fact]
    public void ASecondStartFindsTheRunningGameThroughALinkToItsFolder()
    {
        Wine.SkipTestIfRunning("It cannot create links.");
        var folder = _folder.CreateSubdirectory(LongFolderName).FullName;

        // Both paths are too long for a socket, so the second start has to find the name of the connection in the folder.
        var symbolicLink = Directory.CreateSymbolicLink(Path.Combine(_folder.FullName, "link".PadRight(100, 'k')), folder).FullName;
        // The game gets the real path and the second start gets the link. The two texts differ, so
        // a name computed from the path alone would not match.
        using var runningGame = new SingleInstancePipe(folder, static _ => Task.CompletedTask);
        Assert.True(SpinWait.SpinUntil(
            () => SingleInstancePipe.TryNotifyRunningGame(symbolicLink, link: null, ResponseTimeout), 10_000));
    }

    /// <summary>If another user, such as root, has started the running game, the system refuses the connection to its socket.</summary>
    [Fact]
    public void ASecondStartGivesUpIfItCannotConnectToTheRunningGame()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "The connection on Windows is not a socket.");

        // Not even root can connect to a socket of a different type.
        using var otherSocket = new Socket(AddressFamily.Unix, SocketType.Dgram, ProtocolType.Unspecified);
        // Binding creates the socket's file, so the second start finds something to connect to and
        // fails only when it tries.
        otherSocket.Bind(new UnixDomainSocketEndPoint(Path.Combine(_folder.FullName, "doorbell")));
        Assert.False(SingleInstancePipe.TryNotifyRunningGame(_folder.FullName, link: null, ResponseTimeout));
    }

    [Fact]
    public void ASecondStartGivesUpIfTheRunningGameHangs()
    {
        using var linkReceived = new ManualResetEventSlim();
        using var pipe = new SingleInstancePipe(_folder.FullName, _ =>
        {
            linkReceived.Set();
            // This task never completes, so the game has received the link but never finishes
            // handling it.
            return Task.Delay(Timeout.Infinite);
        });
        // False alone could mean that the game was not listening yet. Only together with
        // linkReceived does it show that the game was reached and the wait for it ran out. Each
        // attempt waits 0.2 seconds, which leaves time for many within the 10 seconds.
        var hasGivenUp = SpinWait.SpinUntil(
            () => !SingleInstancePipe.TryNotifyRunningGame(_folder.FullName, link: null, TimeSpan.FromSeconds(0.2)) && linkReceived.IsSet,
            10_000);
        Assert.True(hasGivenUp);
    }

    [Fact]
    public void AnUnwritableLogIsNotCreated()
    {
        // The folder of the logs cannot be created, because a file has its name.
        File.WriteAllText(Path.Combine(_folder.FullName, "logs"), "");
        // A log that cannot be created is reported as null, not as an exception, so the caller has
        // to be able to go on without one.
        Assert.Null(RunLog.TryCreate(_folder.FullName));
    }

    [Fact]
    public void TheLogContinuesWhenTheDiskHasSpaceAgain()
    {
        using var disk = new SmallDisk();
        using var log = RunLog.TryCreate(disk.Folder)!;
        // The log is created before the disk is filled, since creating it afterwards could already
        // fail. Fill is repeated until it returns true.
        Assert.True(SpinWait.SpinUntil(disk.Fill, 10_000));

        // Shorter messages could still fit into the last disk block of the log.
        const int MessageLength = 9000;
        log.Write(new string('x', MessageLength), "", MessageKind.Log);
        log.Write(new string('y', MessageLength), "", MessageKind.Log);
        disk.FreeSpace();
        // This is the first write that can succeed again, so it has to add the note about the two
        // lost messages before its own text.
        log.Write("the sun shines", "", MessageKind.Log);

        // The log is still open, so its file must allow others to read it, and the messages must
        // have reached it without waiting for Dispose.
        var text = File.ReadAllText(log.FilePath);

        // The log says how many messages could not be written.
        Assert.Contains("written here: 2", text, StringComparison.Ordinal);
        Assert.EndsWith($"the sun shines{Environment.NewLine}", text, StringComparison.Ordinal);
    }

    [Fact]
    public void TheLastFiveLogsAreKeptAndTheirSizeIsLimited()
    {
        const int MoreThanMaxFileSize = 5 * 1024 * 1024;
        for (var run = 0; run < 8; run++)
        {
            using var log = RunLog.TryCreate(_folder.FullName)!;
            // Each run cleans up after creating its own log, so the current log is one of the five
            // that remain.
            log.DeleteOldLogs();
            log.Write("it rains", "", MessageKind.Warning);
            // This single message of 5,242,880 characters exceeds the size limit. The log must
            // drop what follows, but keep what was written before.
            log.Write(new string('x', MoreThanMaxFileSize), "", MessageKind.Log);
            log.Write("too late", "", MessageKind.Log);

            // The name of a log contains its start time in milliseconds.
            Thread.Sleep(2);
        }

        var logs = _folder.GetFiles("logs/*.log");
        Assert.Equal(5, logs.Length);
        Assert.All(logs, log => Assert.Contains("it rains", File.ReadAllText(log.FullName), StringComparison.Ordinal));
        Assert.All(logs, log => Assert.DoesNotContain("too late", File.ReadAllText(log.FullName), StringComparison.Ordinal));
    }

    [Fact]
    public void LogsWithAFutureDateAreDeletedFirst()
    {
        var logs = _folder.CreateSubdirectory("logs").FullName;
        string[] futureLogs = ["run-30000101.log", "run-30000102.log", "run-30000103.log", "run-30000104.log", "run-30000105.log"];
        Array.ForEach(["run-20000101.log", .. futureLogs], name => File.WriteAllText(Path.Combine(logs, name), ""));
        // With the new log there are seven files: one from the past, the current one and five from
        // the future.
        using var log = RunLog.TryCreate(_folder.FullName)!;

        // Only the oldest of the future logs are deleted, so that five logs remain in total.
        log.DeleteOldLogs();
        // Two of the seven must go, and these are the first two future logs. If only the newest
        // names were kept, the five future logs would push out the log that is being written.
        Assert.Equal(
            ["run-20000101.log", Path.GetFileName(log.FilePath), .. futureLogs[2..]],
            Directory.GetFiles(logs).Select(Path.GetFileName).Order(StringComparer.Ordinal));
    }
}
