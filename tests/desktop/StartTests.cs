using Nexo;
using Nexo.Tests;
using Xunit;

namespace Orchado.Tests;

public sealed class StartTests : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("orchado-");
    private readonly string? _chosenFolder = Environment.GetEnvironmentVariable(StartOptions.FolderVariable);

    public void Dispose()
    {
        ProcessState.Reset();
        Environment.SetEnvironmentVariable(StartOptions.FolderVariable, _chosenFolder);
        _folder.Delete(true);
    }

    [Theory]
    [InlineData(true, "--data")]
    [InlineData(true, "--data", "")]
    [InlineData(true, "--data", "--developer")]
    [InlineData(true, "--fast")]
    [InlineData(true, "farm")]
    [InlineData(false, "file:///etc/passwd")]
    public void RefusesWhatItDoesNotUnderstandWithASentence(bool isTyped, params string[] arguments) =>
        Assert.Equal(isTyped, Assert.Throws<UserFacingException>(() => StartOptions.Read(arguments)).IsCommandLineError);

    [Theory]
    [InlineData("--help", "--data FOLDER")]
    [InlineData("--version", "1.")]
    public void AQuestionIsAnsweredInPlaceOfPlaying(string question, string part) =>
        Assert.Contains(part, StartOptions.Read([question]).TextToPrint, StringComparison.Ordinal);

    [Theory]
    [InlineData(MessageKind.Error)]
    [InlineData(MessageKind.Exception)]
    public void ATerminalShowsWhatFails(MessageKind kind) => Assert.True(TerminalFilter.ShouldPrint("The hens are gone.", kind));

    /// <summary>Their console has gold at will.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true, "--developer")]
    public void OnlyWhoAsksForItPlaysAsADeveloper(bool isDeveloper, params string[] arguments) =>
        Assert.Equal(isDeveloper, StartOptions.Read(arguments).IsDeveloper);

    [Fact]
    public void TheFolderOfTheCommandLineWinsOverThatOfTheEnvironment()
    {
        Environment.SetEnvironmentVariable(StartOptions.FolderVariable, _folder.FullName);
        var asked = Path.Combine(_folder.FullName, "my-farm");
        Assert.Equal((asked, _folder.FullName), (StartOptions.Read(["--data", asked]).DataFolder, StartOptions.Read([]).DataFolder));
    }

    /// <summary>All farms of earlier versions lie there.</summary>
    [Fact]
    public void WhoChoosesNoFolderPlaysInTheUsualOneOfTheSystem()
    {
        Environment.SetEnvironmentVariable(StartOptions.FolderVariable, null);
        var usual = OperatingSystem.IsWindows() ? @"AppData\Local"
            : OperatingSystem.IsMacOS() ? "Library/Application Support"
            : Environment.GetEnvironmentVariable("XDG_DATA_HOME") ?? ".local/share";
        Assert.EndsWith(Path.Combine(usual, "Orchado"), StartOptions.Read([]).DataFolder, StringComparison.Ordinal);
    }

    [Fact]
    public void TheWindowComesBackAsItWasLeftUnlessTheDisplayHasGrownTooSmall()
    {
        Assert.Null(WindowShape.Read(_folder.FullName, 1920, 1080));
        var left = new WindowShape(1400, 900, IsMaximized: true);
        left.Write(_folder.FullName);
        Assert.Equal(left, WindowShape.Read(_folder.FullName, 1920, 1080));
        Assert.Null(WindowShape.Read(_folder.FullName, 1280, 1080));
        File.WriteAllText(Path.Combine(_folder.FullName, "window"), "wide 900");
        Assert.Null(WindowShape.Read(_folder.FullName, 1920, 1080));
    }

    [Fact]
    public void TheWindowIsRememberedAlsoWhileAnotherProgramLooksIntoItsFile()
    {
        var (before, left) = (new WindowShape(800, 600), new WindowShape(1400, 900));
        before.Write(_folder.FullName);
        Scan();
        left.Write(_folder.FullName);
        Scan();
        Assert.Equal(left, WindowShape.Read(_folder.FullName, 1920, 1080));

        void Scan()
        {
            var scanner = File.Open(Path.Combine(_folder.FullName, "window"), FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            LockedFile.Wait = _ => scanner.Dispose();
        }
    }

    [Fact]
    public void AMaximisedWindowKeepsTheSizeThatItGoesBackTo()
    {
        var (small, middle, screen) = (new WindowShape(800, 600), new WindowShape(1000, 700), new WindowShape(1600, 980));
        var (maximised, left) = (screen with { IsMaximized = true }, middle with { IsMaximized = true });
        (WindowShape[] Seen, WindowShape Left)[] cases =
        [
            ([maximised], small with { IsMaximized = true }),
            ([middle, maximised], left),
            ([middle, maximised, middle], middle),

            // Size and state do not change in one moment everywhere.
            ([middle, left, maximised, screen, middle, left, maximised], left),
            ([middle, screen, maximised, left, middle, screen, maximised], left),
        ];
        Assert.All(cases, static test =>
        {
            var memory = new WindowShapeTracker(new WindowShape(800, 600));
            Array.ForEach(test.Seen, memory.Update);
            Assert.Equal(test.Left, memory.Shape);
        });
    }

    [Fact]
    public void AFolderIsUsedByOneProcessAtATime()
    {
        using (var first = FolderLock.TryAcquire(_folder.FullName))
        {
            Assert.NotNull(first);
            Assert.Null(FolderLock.TryAcquire(_folder.FullName));
            if (!OperatingSystem.IsWindows())
            {
                File.Delete(Path.Combine(_folder.FullName, "lock"));
                Assert.Null(FolderLock.TryAcquire(_folder.FullName));
            }
        }

        using var next = FolderLock.TryAcquire(_folder.FullName);
        Assert.NotNull(next);
    }

    [Fact]
    public void AFolderThatCannotBeUsedIsNamed()
    {
        var file = Path.Combine(_folder.FullName, "farm");
        File.WriteAllText(file, "");

        Assert.Contains(file, Assert.Throws<UserFacingException>(() => FolderLock.TryAcquire(file)).Message, StringComparison.Ordinal);

        var inTheWay = _folder.CreateSubdirectory("lock").FullName;
        Assert.Contains(inTheWay, Assert.Throws<UserFacingException>(() => FolderLock.TryAcquire(_folder.FullName)).Message, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("farm", false)]
    [InlineData("a folder whose path is longer than the address of a socket may be on any system that the game runs on", false)]
    [InlineData("farm", true)]
    public void ASecondStartBringsItsLink(string name, bool isFolder)
    {
        // What a crashed process left behind answers nobody, and a folder never will.
        var folder = Directory.CreateDirectory(Path.Combine(_folder.FullName, name)).FullName;
        if (isFolder)
        {
            Directory.CreateDirectory(Path.Combine(folder, "doorbell"));
        }
        else
        {
            File.WriteAllText(Path.Combine(folder, "doorbell"), "");
        }

        Assert.False(SingleInstancePipe.TryNotifyRunningGame(folder, null, Patience));

        var heard = new List<string>();
        using var doorbell = new SingleInstancePipe(folder, link =>
        {
            heard.Add(link);
            return Task.CompletedTask;
        });
        foreach (var link in (Uri?[])[new("orchado:shop?from=mail"), null])
        {
            Assert.True(SpinWait.SpinUntil(() => SingleInstancePipe.TryNotifyRunningGame(folder, link, Patience), 10_000));
        }

        Assert.Equal(["orchado:shop?from=mail", ""], heard);
    }

    [Fact]
    public void ASecondStartFindsTheFirstOneByEveryPathOfTheFolder()
    {
        Wine.SkipHere("it makes no links.");
        var folder = _folder.CreateSubdirectory("a folder whose path is longer than the address of a socket may be on any system that the game runs on").FullName;
        var link = Directory.CreateSymbolicLink(Path.Combine(_folder.FullName, "link".PadRight(100, 'k')), folder).FullName;
        using var doorbell = new SingleInstancePipe(folder, static _ => Task.CompletedTask);
        Assert.True(SpinWait.SpinUntil(() => SingleInstancePipe.TryNotifyRunningGame(link, null, Patience), 10_000));
    }

    [Fact]
    public void ASecondStartGivesUpOnAGameThatHangs()
    {
        using var heard = new ManualResetEventSlim();
        using var doorbell = new SingleInstancePipe(_folder.FullName, _ =>
        {
            heard.Set();
            return Task.Delay(Timeout.Infinite);
        });
        Assert.True(SpinWait.SpinUntil(() => !SingleInstancePipe.TryNotifyRunningGame(_folder.FullName, null, TimeSpan.FromSeconds(0.2)) && heard.IsSet, 10_000));
    }

    [Fact]
    public void TheGameIsPlayedWhereNoLogCanBeWritten()
    {
        File.WriteAllText(Path.Combine(_folder.FullName, "logs"), "");
        Assert.Null(RunLog.TryCreate(_folder.FullName));
    }

    [Fact]
    public void TheLogGoesOnWhenTheDiskHasRoomAgain()
    {
        using var disk = new SmallDisk();
        using var log = RunLog.TryCreate(disk.Folder)!;
        Assert.True(SpinWait.SpinUntil(disk.Fill, 10_000));
        log.Write(new string('x', 9000), "", MessageKind.Log);
        log.Write(new string('y', 9000), "", MessageKind.Log);
        disk.Clear();
        log.Write("the sun shines", "", MessageKind.Log);

        var text = File.ReadAllText(log.File);
        Assert.Contains("written here: 2", text, StringComparison.Ordinal);
        Assert.EndsWith($"the sun shines{Environment.NewLine}", text, StringComparison.Ordinal);
    }

    [Fact]
    public void TheLogKeepsTheLastFewRunsAndEndsWhenItIsTooLong()
    {
        for (var run = 0; run < 8; run++)
        {
            using var log = RunLog.TryCreate(_folder.FullName)!;
            log.DeleteOldLogs();
            log.Write("it rains", "", MessageKind.Warning);
            log.Write(new string('x', 5 << 20), "", MessageKind.Log);
            log.Write("too late", "", MessageKind.Log);
            Thread.Sleep(2);
        }

        var logs = _folder.GetFiles("logs/*.log");
        Assert.Equal(5, logs.Length);
        Assert.All(logs, log => Assert.Contains("it rains", File.ReadAllText(log.FullName), StringComparison.Ordinal));
        Assert.All(logs, log => Assert.DoesNotContain("too late", File.ReadAllText(log.FullName), StringComparison.Ordinal));
    }

    [Fact]
    public void LogsFromAClockThatWasAheadGoBeforeThoseOfTheLastRuns()
    {
        var logs = _folder.CreateSubdirectory("logs").FullName;
        string[] ahead = ["run-30000101.log", "run-30000102.log", "run-30000103.log", "run-30000104.log", "run-30000105.log"];
        Array.ForEach(["run-20000101.log", .. ahead], name => File.WriteAllText(Path.Combine(logs, name), ""));
        using var log = RunLog.TryCreate(_folder.FullName)!;
        log.DeleteOldLogs();
        Assert.Equal(
            ["run-20000101.log", Path.GetFileName(log.File), .. ahead[2..]],
            Directory.GetFiles(logs).Select(Path.GetFileName).Order(StringComparer.Ordinal));
    }
}
