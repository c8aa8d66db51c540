/*
 * Sends exceptions, metadata and breadcrumbs to a crash reporter and checks the report files that
 * result. Each test starts a reporter on its own folder object, causes errors and then calls
 * WaitForReports, which reads the files back as CrashReport records. Reports are written in the
 * background, so a test must wait for an expected number before it checks anything.
 */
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

    /// <summary>
    /// Each text passes through metadata, a breadcrumb, an exception and its inner exception, and
    /// must come out the same from all of them. The last case contains no secret and must stay
    /// unchanged, which guards against a filter that removes too much.
    /// </summary>
    [Theory]
    [InlineData("Who is rosa.field+farm@mail.example?", "Who is [Redacted]?")]
    [InlineData("""Refused: {"password": "so \"long\" a word", "code": 7}""", """Refused: {"password": [Redacted], "code": 7}""")]
    [InlineData("https://a.example/x?access_token=abc&page=2", "https://a.example/x?access_token=[Redacted]&page=2")]
    [InlineData("Authorization: Bearer abc.def", "Authorization: [Redacted]")]
    [InlineData("It was eyJhbGciOiJIUzI1NiJ9hfw83hd and 8c1f0b5be2a94d7d9b1d", "It was [Redacted] and [Redacted]")]
    [InlineData("NexoWebRequestHttpAdapter: crop 'wheat' has 4 entries, maxLevel = 11", "NexoWebRequestHttpAdapter: crop 'wheat' has 4 entries, maxLevel = 11")]
    public void ReportsContainNoSecrets(string originalText, string expectedText)
    {
        var reporter = _folder.Start(new CrashSettings("key"));
        reporter.AddMetadata("Global", "last response", originalText);
        // The value abc does not look like a secret, so it must be removed because of the name of
        // its key.
        reporter.AddMetadata("Global", "refresh_token", "abc");
        reporter.LeaveBreadcrumb("Log", new Dictionary<string, string> { ["message"] = originalText }, BreadcrumbKind.Log);
        reporter.Notify(new InvalidOperationException(originalText, new IOException(originalText)), CrashSeverity.Error);

        var report = WaitForReports(1)[0];
        var metadata = report.Metadata["Global"];
        Assert.Equal(expectedText, report.Message);
        Assert.Equal(expectedText, (string)metadata["last response"]!);
        Assert.Equal("[Redacted]", (string)metadata["refresh_token"]!);
        Assert.Equal(expectedText, report.Breadcrumbs[^1].Metadata!["message"]);

        // The stack trace contains the message of the inner exception.
        Assert.Contains(expectedText, report.StackTrace, StringComparison.Ordinal);
        // In the case without a secret both texts are equal, and this check would contradict the
        // one above.
        if (originalText != expectedText)
        {
            Assert.DoesNotContain(originalText, report.StackTrace, StringComparison.Ordinal);
        }
    }

    /// <summary>The same exception occurs for twelve seconds, but is reported at most every five seconds.</summary>
    [Fact]
    public void RepeatedErrorsAreReportedOnlyOccasionally()
    {
        _folder.Start(new CrashSettings("key"));
        for (var i = 0; i < 120; i++)
        {
            // The invoker catches the exception, so the loop goes on, but the report must still
            // count as unhandled.
            SafeInvoker.Run(static () => throw new InvalidOperationException("moo"));
            EngineConsole.LogError("A logged error is not a crash.");

            // Six frames take a tenth of a second.
            _host.RunFrames(6);
        }

        var reports = WaitForReports(3);
        // The loop lasts 120 * 0.1 = 12 seconds, so reports are due at about 0, 5 and 10 seconds.
        // The logged errors must not add any.
        Assert.Equal(3, reports.Length);
        Assert.All(reports, static report =>
        {
            Assert.Equal("InvalidOperationException", report.ErrorClass);
            Assert.Equal("moo", report.Message);
            Assert.True(report.IsUnhandled);
        });
    }

    [Fact]
    public void AReportIsStoredEvenIfItsCallbacksFail()
    {
        // Both the callback in the settings and the one passed to Notify throw, and neither may
        // stop the report.
        var settings = new CrashSettings("key") { OnSend = static _ => throw new InvalidOperationException("The callback fails.") };
        _folder.Start(settings).Notify(
            new IOException("baa"),
            CrashSeverity.Error,
            static _ => throw new InvalidOperationException("This callback fails too."));
        Assert.Equal("baa", WaitForReports(1)[0].Message);
    }

    [Fact]
    public void ACallbackCanPreventAReport()
    {
        var reporter = _folder.Start(new CrashSettings("key"));
        reporter.Notify(new IOException("moo"), CrashSeverity.Error, static _ => false);
        // Nothing can be awaited for a report that is never written. This second one gives the
        // test something to wait for, and must then be the only one.
        reporter.Notify(new IOException("cluck"), CrashSeverity.Error);
        Assert.Equal("cluck", Assert.Single(WaitForReports(1)).Message);
    }

    /// <summary>Waits for this number of reports and returns all of them. They are written in the background.</summary>
    private CrashReport[] WaitForReports(int count)
    {
        // After 20 seconds the wait ends without an error. The caller then gets fewer reports than
        // it asked for, and its own checks fail.
        SpinWait.SpinUntil(() => _folder.Reports.Count >= count, TimeSpan.FromSeconds(20));
        return [.. _folder.Reports.Select(static file => RecordJson.Read<CrashReport>(File.ReadAllText(file))!)];
    }
}
