/*
 * Loads the crash reporter from settings in a context, causes exceptions and reads the report
 * files that they leave behind. LoadService stores the settings and then loads the service with
 * what it depends on. WaitFor runs frames until the service is initialized, and WaitForReports
 * polls the folder and parses its files. The tests of the settings load no service and compare
 * only the result and the reason of the validation.
 */
using Nexo;
using Outside;
using Outside.Crashes;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CrashReporter;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;
using Xunit;
using AdapterNames = Vrelworks.Framework.Services.CrashReporter.CrashReporterServiceConsts.AdapterNames;
using Keys = Vrelworks.Framework.Services.CrashReporter.CrashReporterServiceConsts.Context;

namespace Framework.Tests.Integrations;

/// <summary>Tests what data is included in crash reports.</summary>
public sealed class CrashReporterTests : IDisposable
{
    /// <summary>
    /// A problem consists of its text, a colon, the key of the setting and a comma.
    /// </summary>
    private const string MissingKeyMessage =
        "'ApiKey' option is mandatory for CrashReporter library. Please check the initialization parameters.:AdapterOptions,";

    /// <summary>
    /// The tests share this instance, also as one of the two adapters' options. The case of a
    /// missing key therefore creates its own options instead of changing these.
    /// </summary>
    private static readonly CrashReporterBugsnagAdapterOptions BugsnagOptions = new() { ApiKey = "key" };

    private readonly HeadlessHost _host = new();

    /// <summary>Each case contains an adapter, its options and the expected problem, or null if the settings are valid.</summary>
    public static TheoryData<object?, object?, string?> SettingsCases => new()
    {
        { AdapterNames.Bugsnag, BugsnagOptions, null },
        { AdapterNames.Bugsnag, null, "Invalid:AdapterOptions," },

        // The adapter must be a value of the enum, not its name.
        { "Bugsnag", BugsnagOptions, "Invalid:Adapter," },
        { AdapterNames.Bugsnag, new CrashReporterBugsnagAdapterOptions(), MissingKeyMessage },
        {
            AdapterNames.Bugsnag,
            new CrashReporterMultiAdapterOptions { AdapterOptions = [BugsnagOptions] },
            "Value should be either or inherited from CrashReporterBugsnagAdapterOptions:AdapterOptions,"
        },
        {
            AdapterNames.MultiAdapter,
            new CrashReporterMultiAdapterOptions { AdapterOptions = [] },
            "Adapters cannot be null or empty:AdapterOptions,"
        },
        { AdapterNames.Firebase, BugsnagOptions, null },
    };

    /// <summary>
    /// The collector is looked up on each access, so the folder is the one that PlatformServices
    /// holds at that moment.
    /// </summary>
    private static CrashReportFolder ReportFolder => (CrashReportFolder)PlatformServices.CrashCollector;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AMissingContextIsReported()
    {
        Assert.False(new CrashReporterContextDef().Validate(out var reason));
        Assert.Equal("Context ctx/crashreporterserviceis missing.", reason);
    }

    /// <summary>
    /// The parameters are plain objects, so that a case can pass values of a wrong type. The
    /// Firebase case is valid although it has the options of Bugsnag, so a mismatch of types is not
    /// a problem for every adapter.
    /// </summary>
    [Theory]
    [MemberData(nameof(SettingsCases))]
    public void InvalidSettingsAreReported(object? adapter, object? options, string? expectedProblem)
    {
        ContextBuilder.Create().BeginContext(Keys.Name).PutData(Keys.KeyAdapter, adapter).PutData(Keys.KeyAdapterOptions, options);
        Assert.Equal(expectedProblem == null, new CrashReporterContextDef().Validate(out var reason));
        // "Invalid:Adapter,", for example, becomes "Problem on context parameters :
        // [ctx/crashreporterservice]: Invalid:Adapter,". For valid settings, the reason must be
        // null and not an empty text.
        var expectedReason = expectedProblem == null
            ? null
            : $"Problem on context parameters : [ctx/crashreporterservice]: {expectedProblem}";
        Assert.Equal(expectedReason, reason);
    }

    [Fact]
    public void AnUnhandledErrorIsReportedWithThePlayer()
    {
        StartService();
        // The exception does not reach the test, which continues with the next line. The report
        // appears without a call of RecordException.
        SafeInvoker.Run(static () => throw new IOException("The barn is full."));
        var report = WaitForReports(1)[0];
        Assert.Equal("IOException", report.ErrorClass);
        Assert.Equal("The barn is full.", report.Message);
        Assert.Equal(ServiceLocator.Instance.GetService<IUserService>().GetUserId(), report.UserId);
    }

    [Fact]
    public void AReportContainsTheMessagesSinceTheStartOfTheService()
    {
        var service = LoadService(AdapterNames.Bugsnag, BugsnagOptions);
        // This call must stay before WaitFor. The expected list below lacks its message because
        // the service was not ready yet.
        service.RecordLog("The service has not started yet.");
        WaitFor(service.IsInitialized);
        service.RecordLog("The hen lays.");
        service.RecordException(new IOException("moo"));
        // Breadcrumbs without metadata are skipped. One that has metadata but no "message" would
        // throw here and fail the test.
        var recordedMessages = WaitForReports(1)[0].Breadcrumbs
            .Where(static breadcrumb => breadcrumb.Metadata != null)
            .Select(static breadcrumb => breadcrumb.Metadata!["message"]);
        Assert.Equal(["The hen lays."], recordedMessages);
    }

    /// <summary>Metadata can be a function, which is called for each report. Other metadata is copied when it is added.</summary>
    [Fact]
    public void AReportContainsTheCurrentMetadata()
    {
        var service = StartService();
        var callCount = 0;
        // The counter shows when the function runs. It is "1" in the first report and "2" in the
        // second, so adding the metadata does not call it and each report calls it once.
        service.AddMetadata("calls", () => $"{++callCount}");
        // This function fails while a report is being built. The report must still arrive with its
        // other entries.
        service.AddMetadata("broken", static () => throw new InvalidOperationException("A broken function."));
        var farm = new Dictionary<string, string> { ["place"] = "hill" };
        service.AddMetadata("farm", farm);
        // This change comes after the dictionary was added, so the report must still contain
        // "hill".
        farm["place"] = "valley";
        Assert.Throws<ArgumentNullException>(() => service.AddMetadata(null!, farm));

        service.RecordException(new IOException("moo"));
        var metadata = WaitForReports(1)[0].Metadata["Global"];
        Assert.Equal("1", metadata["calls"]);
        Assert.Contains("hill", $"{metadata["farm"]}", StringComparison.Ordinal);

        service.RemoveMetadata("broken");
        // The extra entries belong to this report only, but they appear in the same section as the
        // metadata of the service. The last argument becomes the context of the report.
        service.RecordException(new IOException("moo"), new Dictionary<string, string> { ["cow"] = "brown" }, "stable");
        // Waiting for two reports matters, because the first entry would otherwise still be the
        // earlier report.
        var latestReport = WaitForReports(2)[0];
        Assert.Equal("stable", latestReport.Context);
        Assert.Equal("brown", latestReport.Metadata["Global"]["cow"]);
        Assert.Equal("2", latestReport.Metadata["Global"]["calls"]);
    }

    [Fact]
    public void MetadataCanChangeWhileReportsAreSent()
    {
        const int reportCount = 30;
        const int entryCount = 300;
        const int remainingEntryCount = 100;
        // The test does not wait for the initialization, so exceptions can be recorded while the
        // session is still starting on another thread. None of them may be lost.
        var service = LoadService(AdapterNames.Bugsnag, BugsnagOptions);
        for (var report = 0; report < reportCount; report++)
        {
            service.RecordException(new IOException($"{report}"));

            // Add many entries, and remove all but the latest ones.
            for (var key = 0; key < entryCount; key++)
            {
                service.AddMetadata($"{key}", static () => "x");
                // Key 0 asks for the removal of "-100", which does not exist, so unknown keys must
                // be accepted. Key 299 removes "199", so the entries 200 to 299 remain after each
                // round.
                service.RemoveMetadata($"{key - remainingEntryCount}");
            }
        }

        Assert.Equal(reportCount, WaitForReports(reportCount).Length);
    }

    [Fact]
    public void MultipleAdaptersAreReadyOnlyTogether()
    {
        var startedAdapters = new List<string>();
        // The handler is requested before the service is loaded, so that it does not miss the
        // first adapter.
        ServiceLocator.Instance.ConfigureAsync<ICrashReporterService>(
            service => service.OnAdapterInitialized += (_, args) => startedAdapters.Add($"{args.Name}"));
        var service = LoadServiceWithTwoAdapters();
        Assert.False(service.IsInitialized());
        WaitFor(service.IsInitialized);
        // The combined adapter comes last because it is ready only when both others are. The null
        // entry among the options causes no event.
        Assert.Equal(["Bugsnag", "Bugsnag", "MultiAdapter"], startedAdapters);

        // Only the individual adapters can be found by their type.
        Assert.True(service.IsInitialized<CrashReporterBugsnagAdapter>());
        Assert.False(service.IsInitialized<CrashReporterMultiAdapter>());
    }

    [Fact]
    public void EachAdapterReportsMetadataInItsOwnSection()
    {
        var service = LoadServiceWithTwoAdapters();
        WaitFor(service.IsInitialized);
        service.RecordException(new IOException("moo"), new Dictionary<string, string> { ["cow"] = "brown" });
        // One exception creates one report for each adapter. Assert.Single also ensures that no
        // report has a second section. The names are sorted because the order in which the reports
        // are written is not fixed.
        Assert.Equal(["Farm", "Global"], WaitForReports(2).Select(static report => Assert.Single(report.Metadata).Key).Order());
    }

    /// <summary>Loads the service with the options of two adapters, and a missing entry that is ignored.</summary>
    private static ICrashReporterService LoadServiceWithTwoAdapters()
    {
        var otherOptions = new CrashReporterBugsnagAdapterOptions { ApiKey = "other", OverrideMetaDataSection = "Farm" };
        return LoadService(
            AdapterNames.MultiAdapter, new CrashReporterMultiAdapterOptions { AdapterOptions = [BugsnagOptions, null, otherOptions] });
    }

    /// <summary>
    /// Returns only once the service is initialized. Tests that need the time before that call
    /// LoadService directly.
    /// </summary>
    private ICrashReporterService StartService()
    {
        var service = LoadService(AdapterNames.Bugsnag, BugsnagOptions);
        WaitFor(service.IsInitialized);
        return service;
    }

    private static ICrashReporterService LoadService(AdapterNames adapter, ICrashReporterAdapterOptions options)
    {
        // The settings must be in the context before the service is loaded at the end of this
        // method.
        ContextBuilder.Create().BeginContext(Keys.Name).PutData(Keys.KeyAdapter, adapter).PutData(Keys.KeyAdapterOptions, options);
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
        return ServiceUtils.LoadDependency<ICrashReporterService, CrashReporterService>();
    }

    /// <summary>
    /// Waits for the given number of reports and returns all reports, latest first. On a busy machine, they may be written after the
    /// failing code has continued.
    /// </summary>
    private static CrashReport[] WaitForReports(int count)
    {
        // A timeout does not fail here. The reports found so far are returned, and the caller
        // fails when it compares their number or reads a missing entry.
        SpinWait.SpinUntil(() => ReportFolder.Reports.Count >= count, TimeSpan.FromSeconds(20));
        return [.. ReportFolder.Reports.Select(static file => RecordJson.Read<CrashReport>(File.ReadAllText(file))!)];
    }

    /// <summary>Runs frames until the condition is met, because the session starts on another thread.</summary>
    private void WaitFor(Func<bool> condition) => Assert.True(SpinWait.SpinUntil(
        () =>
        {
            // The frames have to run inside the condition, because SpinUntil blocks this thread.
            // Work that waits for a frame would otherwise not happen before the timeout.
            _host.RunFrames();
            return condition();
        },
        TimeSpan.FromSeconds(20)));
}
