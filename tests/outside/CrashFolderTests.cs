using Nexo;
using Outside.Crashes;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests the simulated crash reporting service, which stores reports in a folder.</summary>
public sealed class CrashFolderTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly CrashReportFolder _folder = new();

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("Who is rosa.field+farm@mail.example?", "Who is [Redacted]?")]
    [InlineData("""Refused: {"password": "so \"long\" a word", "code": 7}""", """Refused: {"password": [Redacted], "code": 7}""")]
    [InlineData("https://a.example/x?access_token=abc&page=2", "https://a.example/x?access_token=[Redacted]&page=2")]
    [InlineData("Authorization: Bearer abc.def", "Authorization: [Redacted]")]
    [InlineData("It was eyJhbGciOiJIUzI1NiJ9hfw83hd and 8c1f0b5be2a94d7d9b1d", "It was [Redacted] and [Redacted]")]
    [InlineData("NexoWebRequestHttpAdapter: crop 'wheat' has 4 entries, maxLevel = 11", "NexoWebRequestHttpAdapter: crop 'wheat' has 4 entries, maxLevel = 11")]
    public void ReportsContainNoSecrets(string text, string expected)
    {
        var reporter = _folder.Start(new CrashSettings("key"));
        reporter.AddMetadata("Global", "last answer", text);
        reporter.AddMetadata("Global", "refresh_token", "abc");
        reporter.LeaveBreadcrumb("Log", new Dictionary<string, string> { ["message"] = text }, BreadcrumbKind.Log);
        reporter.Notify(new InvalidOperationException(text, new IOException(text)), CrashSeverity.Error);

        var report = WaitForReports(1)[0];
        var metadata = report.Metadata["Global"];
        Assert.Equal(expected, report.Message);
        Assert.Equal(expected, (string)metadata["last answer"]!);
        Assert.Equal("[Redacted]", (string)metadata["refresh_token"]!);
        Assert.Equal(expected, report.Breadcrumbs[^1].Metadata!["message"]);

        var hasSecret = text != expected;
        Assert.Equal(hasSecret, !report.StackTrace.Contains(text, StringComparison.Ordinal));
    }

    [Fact]
    public void RepeatedErrorsAreReportedOnlyOccasionally()
    {
        _folder.Start(new CrashSettings("key"));
        for (var i = 0; i < 120; i++)
        {
            Guard.Run(static () => throw new InvalidOperationException("moo"));
            EngineConsole.LogError("An error that was handled.");
            _host.RunFrames(6);
        }

        var reports = WaitForReports(3).Select(static report => $"{report.ErrorClass} {report.Message} {report.IsUnhandled}");
        Assert.Equal(Enumerable.Repeat("InvalidOperationException moo True", 3), reports);
    }

    [Fact]
    public void AFailingCallbackNeitherLosesNorAddsAReport()
    {
        var settings = new CrashSettings("key") { OnSend = static _ => throw new InvalidOperationException("The callback fails.") };
        var reporter = _folder.Start(settings);
        reporter.Notify(
            new IOException("baa"),
            CrashSeverity.Error,
            static _ => throw new InvalidOperationException("This callback fails too."));
        Assert.Equal("baa", WaitForReports(1)[0].Message);
        reporter.Notify(new IOException("moo"), CrashSeverity.Error, static _ => false);
        reporter.Notify(new IOException("cluck"), CrashSeverity.Error);
        Assert.Equal(["cluck", "baa"], WaitForReports(2).Select(static report => report.Message));
    }

    /// <summary>Waits for this number of reports and returns all of them. They are written in the background.</summary>
    private CrashReport[] WaitForReports(int count)
    {
        SpinWait.SpinUntil(() => _folder.Reports.Count >= count, TimeSpan.FromSeconds(20));
        return [.. _folder.Reports.Select(static file => RecordJson.Read<CrashReport>(File.ReadAllText(file))!)];
    }
}
