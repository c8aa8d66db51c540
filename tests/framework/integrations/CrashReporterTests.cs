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

/// <summary>Tests which data crash reports contain.</summary>
public sealed class CrashReporterTests : IDisposable
{
    private const string MissingKeyMessage = "'ApiKey' option is mandatory for CrashReporter library. Please check the initialization parameters.:AdapterOptions,";

    private static readonly CrashReporterBugsnagAdapterOptions BugsnagOptions = new() { ApiKey = "key" };

    private readonly HeadlessHost _host = new();

    public static TheoryData<object?, object?, string?> SettingsCases => new()
    {
        { AdapterNames.Bugsnag, BugsnagOptions, null },
        { AdapterNames.Bugsnag, null, "Invalid:AdapterOptions," },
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

    private static CrashReportFolder ReportFolder => (CrashReportFolder)PlatformServices.CrashCollector;

    public void Dispose() => _host.Dispose();

    [Theory]
    [MemberData(nameof(SettingsCases))]
    public void InvalidSettingsAreReported(object? adapter, object? options, string? problem)
    {
        Assert.False(new CrashReporterContextDef().Validate(out var reason));
        Assert.Equal("Context ctx/crashreporterserviceis missing.", reason);

        ContextBuilder.Create().BeginContext(Keys.Name).PutData(Keys.KeyAdapter, adapter).PutData(Keys.KeyAdapterOptions, options);
        Assert.Equal(problem == null, new CrashReporterContextDef().Validate(out reason));
        Assert.Equal(problem == null ? null : "Problem on context parameters : [ctx/crashreporterservice]: " + problem, reason);
    }

    [Fact]
    public void AnUnhandledErrorIsReportedWithPlayerAndMetadata()
    {
        var service = LoadService(AdapterNames.Bugsnag, BugsnagOptions);
        service.RecordLog("too early");
        WaitFor(service.IsInitialized);
        service.RecordLog("the hen lays");
        var eggs = 0;
        service.AddMetadata("eggs", () => $"{++eggs}");
        service.AddMetadata("hen", static () => throw new InvalidOperationException("It has flown."));
        var farm = new Dictionary<string, string> { ["place"] = "hill" };
        service.AddMetadata("farm", farm);
        farm["place"] = "valley";
        Assert.Throws<ArgumentNullException>(() => service.AddMetadata(null!, farm));

        Guard.Run(static () => throw new IOException("The barn is full."));
        var report = WaitForReports(1)[0];
        Assert.Equal("IOException", report.ErrorClass);
        Assert.Equal("The barn is full.", report.Message);
        Assert.Equal(ServiceLocator.Instance.GetService<IUserService>().GetUserId(), report.UserId);
        Assert.Equal("1", report.Metadata["Global"]["eggs"]);
        Assert.Contains("hill", $"{report.Metadata["Global"]["farm"]}", StringComparison.Ordinal);
        Assert.Equal(
            ["the hen lays"],
            report.Breadcrumbs.Where(static crumb => crumb.Metadata != null).Select(static crumb => crumb.Metadata!["message"]));

        service.RemoveMetadata("hen");
        service.RecordException(new IOException("moo"), new Dictionary<string, string> { ["cow"] = "brown" }, "stable");
        report = WaitForReports(2)[0];
        Assert.Equal("stable", report.Context);
        Assert.Equal("brown", report.Metadata["Global"]["cow"]);
        Assert.Equal("2", report.Metadata["Global"]["eggs"]);
    }

    /// <summary>The game may change its metadata while reports are being sent.</summary>
    [Fact]
    public void MetadataCanChangeWhileReportsAreSent()
    {
        var service = LoadService(AdapterNames.Bugsnag, BugsnagOptions);
        for (var i = 0; i < 30; i++)
        {
            service.RecordException(new IOException($"{i}"));
            for (var n = 0; n < 300; n++)
            {
                service.AddMetadata($"{n}", static () => "x");
                service.RemoveMetadata($"{n - 100}");
            }
        }

        Assert.Equal(30, WaitForReports(30).Length);
    }

    [Fact]
    public void MultipleAdaptersAreReadyOnlyTogether()
    {
        var started = new List<string>();
        ServiceLocator.Instance.ConfigureAsync<ICrashReporterService>(
            service => service.OnAdapterInitialized += (sender, args) => started.Add($"{args.Name}"));
        var otherOptions = new CrashReporterBugsnagAdapterOptions { ApiKey = "other", OverrideMetaDataSection = "Farm" };
        var service = LoadService(
            AdapterNames.MultiAdapter, new CrashReporterMultiAdapterOptions { AdapterOptions = [BugsnagOptions, null, otherOptions] });
        Assert.False(service.IsInitialized());
        WaitFor(service.IsInitialized);
        Assert.Equal(["Bugsnag", "Bugsnag", "MultiAdapter"], started);
        Assert.True(service.IsInitialized<CrashReporterBugsnagAdapter>());
        Assert.False(service.IsInitialized<CrashReporterMultiAdapter>());

        service.RecordException(new IOException("moo"), new Dictionary<string, string> { ["cow"] = "brown" });
        Assert.Equal(["Farm", "Global"], WaitForReports(2).Select(static report => Assert.Single(report.Metadata).Key).Order());
    }

    private static ICrashReporterService LoadService(AdapterNames adapter, ICrashReporterAdapterOptions options)
    {
        ContextBuilder.Create().BeginContext(Keys.Name).PutData(Keys.KeyAdapter, adapter).PutData(Keys.KeyAdapterOptions, options);
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
        return ServiceUtils.LoadDependency<ICrashReporterService, CrashReporterService>();
    }

    /// <summary>
    /// Waits for the given number of reports. On a busy machine, they may be written after the failing code has continued.
    /// </summary>
    private static CrashReport[] WaitForReports(int count)
    {
        SpinWait.SpinUntil(() => ReportFolder.Reports.Count >= count, TimeSpan.FromSeconds(20));
        return [.. ReportFolder.Reports.Select(static file => RecordJson.Read<CrashReport>(File.ReadAllText(file))!)];
    }

    /// <summary>Runs frames until the condition is met, because the session starts on another thread.</summary>
    private void WaitFor(Func<bool> condition) => Assert.True(SpinWait.SpinUntil(
        () =>
        {
            _host.RunFrames();
            return condition();
        },
        TimeSpan.FromSeconds(20)));
}
