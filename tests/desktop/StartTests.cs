using Nexo;
using Xunit;

namespace Orchado.Tests;

public sealed class StartTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("orchado-");

    public void Dispose() => _folder.Delete(true);

    [Theory]
    [InlineData("--data")]
    [InlineData("--fast")]
    [InlineData("file:///etc/passwd")]
    [InlineData("farm")]
    public void RefusesWhatItDoesNotUnderstandWithASentence(params string[] arguments) =>
        Assert.Throws<PlainException>(() => StartOptions.Read(arguments));

    [Fact]
    public void AFolderIsUsedByOneProcessAtATime()
    {
        using (var first = FolderLock.Take(_folder.FullName))
        {
            Assert.NotNull(first);
            Assert.Null(FolderLock.Take(_folder.FullName));
        }

        using var next = FolderLock.Take(_folder.FullName);
        Assert.NotNull(next);
    }

    [Fact]
    public void AFolderThatCannotBeUsedIsNamed()
    {
        var file = Path.Combine(_folder.FullName, "farm");
        File.WriteAllText(file, "");

        Assert.Contains(file, Assert.Throws<PlainException>(() => FolderLock.Take(file)).Message, StringComparison.Ordinal);
    }

    [Fact]
    public void ASecondStartBringsItsLink()
    {
        // What a crashed process left behind answers nobody.
        File.WriteAllText(Path.Combine(_folder.FullName, "doorbell"), Path.Combine(_folder.FullName, "gone"));
        Assert.False(Doorbell.Ring(_folder.FullName, null));

        var heard = new List<string>();
        using var doorbell = new Doorbell(_folder.FullName, heard.Add);
        Assert.True(SpinWait.SpinUntil(() => Doorbell.Ring(_folder.FullName, new Uri("orchado:shop?from=mail")), 5000));
        Assert.True(Doorbell.Ring(_folder.FullName, null));

        Assert.Equal(["orchado:shop?from=mail", ""], heard);
    }

    [Fact]
    public void TheLogKeepsTheLastFewRunsAndEndsWhenItIsTooLong()
    {
        for (var run = 0; run < 8; run++)
        {
            using var log = RunLog.Begin(_folder.FullName);
            log.RemoveOld();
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
}
