using Nexo;
using Outside.Crashes;
using Xunit;

namespace Outside.Tests;

/// <summary>The practice company that collects crash reports.</summary>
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
    public void NoReportTellsASecret(string said, string reported)
    {
        var reporter = _folder.Start(new CrashSettings("key"));
        reporter.AddMetadata("Global", "last answer", said);
        reporter.AddMetadata("Global", "refresh_token", "abc");
        reporter.LeaveBreadcrumb("Log", new Dictionary<string, string> { ["message"] = said }, BreadcrumbKind.Log);
        reporter.Notify(new InvalidOperationException(said, new IOException(said)), CrashSeverity.Error);
        var report = Read(1)[0];
        var global = report.Metadata["Global"];
        Assert.Equal((reported, reported, "[Redacted]"), (report.Message, (string)global["last answer"]!, (string)global["refresh_token"]!));
        Assert.Equal(reported, report.Breadcrumbs[^1].Metadata!["message"]);
        Assert.Equal(said != reported, !report.StackTrace.Contains(said, StringComparison.Ordinal));
    }

    [Fact]
    public void WhatFailsOverAndOverIsReportedOnceInAWhile()
    {
        _folder.Start(new CrashSettings("key"));
        for (var i = 0; i < 120; i++)
        {
            Guard.Run(static () => throw new InvalidOperationException("moo"));
            EngineConsole.LogError("An error that was coped with.");
            _host.RunFrames(6);
        }

        Assert.Equal(["InvalidOperationException moo True", "InvalidOperationException moo True", "InvalidOperationException moo True"], Read(3).Select(
            static report => $"{report.ErrorClass} {report.Message} {report.IsUnhandled}"));
    }

    [Fact]
    public void AFailingCallbackLosesNoReportAndMakesNoOther()
    {
        var reporter = _folder.Start(new CrashSettings("key") { OnSend = static _ => throw new InvalidOperationException("The callback fails.") });
        reporter.Notify(new IOException("baa"), CrashSeverity.Error, static _ => throw new InvalidOperationException("So does this one."));
        Assert.Equal("baa", Read(1)[0].Message);
        reporter.Notify(new IOException("moo"), CrashSeverity.Error, static _ => false);
        reporter.Notify(new IOException("cluck"), CrashSeverity.Error);
        Assert.Equal(["cluck", "baa"], Read(2).Select(static report => report.Message));
    }

    /// <summary>Waits for that many reports: on a busy machine they are finished after whoever has failed has gone on.</summary>
    private CrashReport[] Read(int count)
    {
        SpinWait.SpinUntil(() => _folder.Reports.Count >= count, TimeSpan.FromSeconds(20));
        return [.. _folder.Reports.Select(static file => RecordJson.Read<CrashReport>(File.ReadAllText(file))!)];
    }
}
