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

/// <summary>What the outside company learns of an error.</summary>
public sealed class CrashReporterTests : IDisposable
{
    private const string Missing = "'ApiKey' option is mandatory for CrashReporter library. Please check the initialization parameters.:AdapterOptions,";

    private static readonly CrashReporterBugsnagAdapterOptions Bugsnag = new() { ApiKey = "key" };

    private readonly HeadlessHost _host = new();

    public static TheoryData<object?, object?, string?> Settings => new()
    {
        { AdapterNames.Bugsnag, Bugsnag, null },
        { AdapterNames.Bugsnag, null, "Invalid:AdapterOptions," },
        { "Bugsnag", Bugsnag, "Invalid:Adapter," },
        { AdapterNames.Bugsnag, new CrashReporterBugsnagAdapterOptions(), Missing },
        {
            AdapterNames.Bugsnag,
            new CrashReporterMultiAdapterOptions { AdapterOptions = [Bugsnag] },
            "Value should be either or inherited from CrashReporterBugsnagAdapterOptions:AdapterOptions,"
        },
        {
            AdapterNames.MultiAdapter,
            new CrashReporterMultiAdapterOptions { AdapterOptions = [] },
            "Adapters cannot be null or empty:AdapterOptions,"
        },
        { AdapterNames.Firebase, Bugsnag, null },
    };

    private static CrashReportFolder Folder => (CrashReportFolder)PlatformServices.CrashCollector;

    public void Dispose() => _host.Dispose();

    [Theory]
    [MemberData(nameof(Settings))]
    public void SettingsThatCannotWorkAreNamed(object? adapter, object? options, string? problem)
    {
        Assert.False(new CrashReporterContextDef().Validate(out var reason));
        Assert.Equal("Context ctx/crashreporterserviceis missing.", reason);

        ContextBuilder.Create().BeginContext(Keys.Name).PutData(Keys.KeyAdapter, adapter).PutData(Keys.KeyAdapterOptions, options);
        Assert.Equal(problem == null, new CrashReporterContextDef().Validate(out reason));
        Assert.Equal(problem == null ? null : "Problem on context parameters : [ctx/crashreporterservice]: " + problem, reason);
    }

    [Fact]
    public void AnErrorThatNobodyCatchesIsReportedWithThePlayerAndWhatIsKnownThen()
    {
        var service = Load(AdapterNames.Bugsnag, Bugsnag);
        service.RecordLog("too early");
        Await(service.IsInitialized);
        service.RecordLog("the hen lays");
        var eggs = 0;
        service.AddMetadata("eggs", () => $"{++eggs}");
        service.AddMetadata("hen", static () => throw new InvalidOperationException("It has flown."));
        var farm = new Dictionary<string, string> { ["place"] = "hill" };
        service.AddMetadata("farm", farm);
        farm["place"] = "valley";
        Assert.Throws<ArgumentNullException>(() => service.AddMetadata(null!, farm));

        Guard.Run(static () => throw new IOException("The barn is full."));
        var report = Read(1)[0];
        Assert.Equal(("IOException", "The barn is full."), (report.ErrorClass, report.Message));
        Assert.Equal(ServiceLocator.Instance.GetService<IUserService>().GetUserId(), report.UserId);
        Assert.Equal("1", report.Metadata["Global"]["eggs"]);
        Assert.Contains("hill", $"{report.Metadata["Global"]["farm"]}", StringComparison.Ordinal);
        Assert.Equal(["the hen lays"], report.Breadcrumbs.Where(static crumb => crumb.Metadata != null).Select(static crumb => crumb.Metadata!["message"]));

        service.RemoveMetadata("hen");
        service.RecordException(new IOException("moo"), new Dictionary<string, string> { ["cow"] = "brown" }, "stable");
        report = Read(2)[0];
        Assert.Equal(("stable", "brown", "2"), (report.Context, report.Metadata["Global"]["cow"], report.Metadata["Global"]["eggs"]));
    }

    /// <summary>The game changes what it adds while reports are on their way.</summary>
    [Fact]
    public void MetadataChangeWhileReportsAreSent()
    {
        var service = Load(AdapterNames.Bugsnag, Bugsnag);
        for (var i = 0; i < 30; i++)
        {
            service.RecordException(new IOException($"{i}"));
            for (var n = 0; n < 300; n++)
            {
                service.AddMetadata($"{n}", static () => "x");
                service.RemoveMetadata($"{n - 100}");
            }
        }

        Assert.Equal(30, Read(30).Length);
    }

    [Fact]
    public void SeveralAdaptersAreReadyWhenEachIs()
    {
        var started = new List<string>();
        ServiceLocator.Instance.ConfigureAsync<ICrashReporterService>(service => service.OnAdapterInitialized += (sender, args) => started.Add($"{args.Name}"));
        var service = Load(AdapterNames.MultiAdapter, new CrashReporterMultiAdapterOptions
        {
            AdapterOptions = [Bugsnag, null, new CrashReporterBugsnagAdapterOptions { ApiKey = "other", OverrideMetaDataSection = "Farm" }],
        });
        Assert.False(service.IsInitialized());
        Await(service.IsInitialized);
        Assert.Equal(["Bugsnag", "Bugsnag", "MultiAdapter"], started);
        Assert.True(service.IsInitialized<CrashReporterBugsnagAdapter>());
        Assert.False(service.IsInitialized<CrashReporterMultiAdapter>());

        service.RecordException(new IOException("moo"), new Dictionary<string, string> { ["cow"] = "brown" });
        Assert.Equal(["Farm", "Global"], Read(2).Select(static report => Assert.Single(report.Metadata).Key).Order());
    }

    private static ICrashReporterService Load(AdapterNames adapter, ICrashReporterAdapterOptions options)
    {
        ContextBuilder.Create().BeginContext(Keys.Name).PutData(Keys.KeyAdapter, adapter).PutData(Keys.KeyAdapterOptions, options);
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])), (typeof(IUserService), static () => new UserService()));
        return ServiceUtils.LoadDependency<ICrashReporterService, CrashReporterService>();
    }

    /// <summary>Waits for that many reports: on a busy machine they are finished after whoever has failed has gone on.</summary>
    private static CrashReport[] Read(int count)
    {
        SpinWait.SpinUntil(() => Folder.Reports.Count >= count, TimeSpan.FromSeconds(20));
        return [.. Folder.Reports.Select(static file => RecordJson.Read<CrashReport>(File.ReadAllText(file))!)];
    }

    /// <summary>The session opens on another thread.</summary>
    private void Await(Func<bool> isReached) => Assert.True(SpinWait.SpinUntil(
        () =>
        {
            _host.RunFrames();
            return isReached();
        },
        TimeSpan.FromSeconds(20)));
}
