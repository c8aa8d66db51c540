using System.Diagnostics;
using System.Text.Json.Nodes;
using Backend;
using Nexo;
using Nexo.Tests;
using Outside;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events.Upload;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Analytics;

/// <summary>From a call of the game to the studio's collector.</summary>
public sealed class AnalyticsTests : IDisposable
{
    private static readonly string Nobody = $"{Guid.Empty}";

    private readonly string _folder = Directory.CreateTempSubdirectory("orchado-").FullName;
    private readonly Dictionary<string, DateTime> _revoked = [];
    private readonly BackendState _world = new(new BackendSettings { AppIds = ["5120347"], Clock = Clock.Source, Secret = static name => name });
    private HeadlessHost _host;
    private Road _road = null!;

    public AnalyticsTests() => _host = Start(null);

    /// <summary>The types or names of all events that the collector has. Those of one batch may come in any order.</summary>
    private string[] Arrived =>
        [.. _world.Records<JsonObject>("game-events").All().Select(static told => $"{told["d"]!["ev"] ?? told["e"]}").Order(StringComparer.Ordinal)];

    /// <summary>The events that have nothing to do with where the player comes from.</summary>
    private string[] Visits => [.. Arrived.Where(static name => !name.StartsWith("appsflyer", StringComparison.Ordinal) && name != "id_mapping")];

    /// <summary>As whom advertisers know the player in the reports of his visits.</summary>
    private string[] AdvertisingIds => [.. _world.Records<JsonObject>("game-events").All()
        .Where(static told => $"{told["d"]!["ev"]}" == "post_login").Select(static told => $"{told["p"]!["idfa"]}").Order(StringComparer.Ordinal)];

    private static IAnalyticsService Analytics => ServiceLocator.Instance.GetService<IAnalyticsService>();

    public void Dispose()
    {
        _host.Dispose();
        _world.Dispose();
        Directory.Delete(_folder, true);
    }

    [Fact]
    public void TheFirstStartReportsTheInstallationAndTheNextOnlyTheLogin()
    {
        Begin();
        Await(() => Visits.Length == 4);
        Assert.Equal(["i", "l", "post_login", "post_login"], Visits);

        BeginAgain();
        Analytics.TrackEvent("moo");
        Await(() => Visits.Length == 7);
        Assert.Equal(["i", "l", "l", "moo", "post_login", "post_login", "post_login"], Visits);
        Assert.Equal([Nobody, PlatformServices.AdvertisingId.Value, PlatformServices.AdvertisingId.Value], AdvertisingIds);
    }

    /// <summary>The report of a start leaves before the age gate has answered, and goes by its last answer.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhomTheAgeGateHoldsIsNobodyToAdvertisersAtHisNextVisit(bool isKilled)
    {
        Begin();
        Await(() => Visits.Length == 4);
        BeginAgain(isHeld: true);
        Await(() => Visits.Length == 6);
        var known = AdvertisingIds;
        if (isKilled)
        {
            BeginAgain(isHeld: true, isKilled: true);
        }
        else
        {
            _host.PauseFor(TimeSpan.FromMinutes(6));
        }

        Await(() => Visits.Length == 8);
        Assert.Equal([Nobody, .. known], AdvertisingIds);
    }

    [Fact]
    public void AnAbsenceOfFiveMinutesBeginsANewVisit()
    {
        Begin();
        Analytics.OnSessionEnding += static () => throw new InvalidOperationException("The cow is out.");

        // An answer that is still on its way would be missed, and its event sent once more.
        Await(HasFirstStartAllAnswers);
        _host.PauseFor(TimeSpan.FromSeconds(299));
        Assert.Equal(1, VA.GetSessionIndex());
        _host.PauseFor(TimeSpan.FromSeconds(300));
        Assert.Equal(2, VA.GetSessionIndex());
        Await(() => Visits.Length == 6);
        Assert.Equal(["i", "l", "l", "post_login", "post_login", "post_login"], Visits);
    }

    [Fact]
    public void EventsMayComeFromAnyThreadAndWithAnyName()
    {
        Begin();
        var values = new Dictionary<string, string?> { ["t"] = "mine" };
        VA.TrackEvent("dropped", values);
        values.Remove("t");
        Task.Run(() => VA.TrackEvent("moo", values)).Wait();
        values["late"] = "1";
        Await(() => Arrived.Contains("moo"));
        Assert.DoesNotContain("dropped", Arrived);
        var moo = _world.Records<JsonObject>("game-events").All().Single(static told => $"{told["d"]!["ev"]}" == "moo");
        Assert.False(moo["p"]!.AsObject().ContainsKey("late"));
    }

    /// <summary>The collector wants the two kinds at different addresses; the attribution id is sent once in an installation, and once more for a date.</summary>
    [Fact]
    public void TheAttributionIdIsSentOnceUnlessADateWantsItAgain()
    {
        Begin();
        Finish();
        AssertTold("appsflyer_conversion_event", "appsflyer_id_mapping", "id_mapping");

        // A date is one of UTC, wherever the player is.
        using var tokyo = new TemporaryTimeZone("Asia/Tokyo");
        _revoked[AnalyticsServiceConsts.EventPersistencyCategory.Attribution] = new DateTime(_host.Now.UtcTicks).AddHours(1);
        BeginAgain();
        Finish();
        AssertTold();

        _host.Now += TimeSpan.FromHours(2);
        BeginAgain();
        Finish();
        AssertTold("id_mapping");

        BeginAgain();
        Finish();
        AssertTold();

        void Finish()
        {
            Await(() => PlatformServices.Attribution.GetId().Length > 0);
            _host.Run(20);
            VA.TrackEvent("last", null);
            Await(() => Arrived.Contains("last"));
        }

        void AssertTold(params string[] expected)
        {
            // Those for another address may come after the last one.
            Await(() => Told().Length >= expected.Length);
            Assert.Equal(expected, Told());
            _world.DeleteAllData();
        }

        string[] Told() => [.. Arrived.Where(static name => name is not ("i" or "l" or "post_login" or "last")).Order(StringComparer.Ordinal)];
    }

    [Fact]
    public void PurchasesAreToldToTheAttributionProviderToo()
    {
        Begin();
        Await(() => PlatformServices.Attribution.GetId().Length > 0);
        Analytics.TrackRevenue(13_107_201, new Dictionary<string, string?> { ["isoCurrencyCode"] = "EUR" });
        Analytics.TrackEvent("event-tutorial-complete");
        Analytics.TrackEvent("moo");
        var told = File.ReadAllText(Path.Combine(_host.DataFolder, "attribution.txt"));
        Assert.Contains("""af_purchase {"af_currency":"EUR","af_revenue":"131072.01","af_quantity":"1"}""", told, StringComparison.Ordinal);
        Assert.Contains("event-tutorial-complete", told, StringComparison.Ordinal);
        Assert.DoesNotContain("moo", told, StringComparison.Ordinal);
    }

    [Fact]
    public void DeletedDataStayDeleted()
    {
        Begin();
        Await(HasFirstStartAllAnswers);
        VA.TrackEvent("moo", null);
        Analytics.DestroyAnalyticsData();
        VA.TrackEvent("baa", null);
        _host.PauseFor(TimeSpan.FromHours(1));
        _host.Run(1);
        Await(() => Directory.GetFiles(_host.DataFolder, "vrel_analytics*").Length == 0);

        _world.DeleteAllData();
        BeginAgain();
        Await(() => Visits.Length == 3);
        Assert.Equal(["i", "l", "post_login"], Visits);
        Assert.Equal(1, VA.GetSessionIndex());
    }

    [Fact]
    public void WhoLimitsAdvertisersIsNobodyToThemAtEachStart()
    {
        PlatformServices.AdvertisingId.IsTrackingLimited = true;
        Begin();
        Await(() => Visits.Length == 3);
        BeginAgain();
        Await(() => Visits.Length == 5);
        Assert.Equal([Nobody, Nobody], AdvertisingIds);
    }

    [Fact]
    public void WhatTheAttributionProviderDoesNotKnowStaysUnknown()
    {
        Begin();
        Await(() => Arrived.Contains("appsflyer_conversion_event"));
        Scene.FindAll<AppsFlyerSceneComponent>().Single().onAppOpenAttribution("""{"campaign":null,"is_retargeting":true}""");
        Await(() => Arrived.Contains("appsflyer_appopenttribution"));
        Assert.Equal(2, _world.Records<JsonObject>("game-events").All().Count(static told => told.ToJsonString().Contains("\"campaign\":null", StringComparison.Ordinal)));
    }

    [Fact]
    public void WithoutItsSettingsNothingStartsAndNothingFails()
    {
        ServiceUtils.LoadDependency<IKRVNCoreComplianceService, KRVNCoreComplianceService>();
        ServiceLocator.Instance.LoadServices(new() { [typeof(IAnalyticsService)] = new AnalyticsService(null) });
        Analytics.TrackEvent("moo");
        VA.TrackEvent("moo", null);
        Assert.Equal((false, 0), (Analytics.IsReady(), VA.Config.PayloadAdditions.Count));
    }

    /// <summary>They are about the installation, the login, two visits, and three about where the player comes from.</summary>
    private static bool HasFirstStartAllAnswers() => UploadLog.Read().Length == 7;

    private HeadlessHost Start(DateTimeOffset? now)
    {
        var host = new HeadlessHost(dataFolder: _folder);
        host.Now = now ?? host.Now;
        WebGateway.Handler = _road = new Road(_world);
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
        return host;
    }

    private void Begin(bool isHeld = false)
    {
        ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
        ContextBuilder.Create().BeginContext("AnalyticsService")
            .PutData("ApplicationId", "farm")
            .PutData("BufferType", BufferType.AsyncThreadSqlite)
            .PutData("WorkerThreadFpsFrequency", 240)
            .PutData("RevokeEventPersistence", _revoked)
            .PutData("AppsFlyerDevKey", "key")
            .PutData("AppsFlyerCustomEventTokenMap", new Dictionary<string, string> { ["event-tutorial-complete"] = "Done" });
        ServiceUtils.LoadDependency<IKRVNCoreComplianceService, KRVNCoreComplianceService>();
        ServiceLocator.Instance.LoadServices(new() { [typeof(IAnalyticsService)] = new AnalyticsService(null) });
        ServiceLocator.Instance.LoadServices(new() { [typeof(IComplianceService)] = new GrownUps { IsHeld = isHeld } });
        _host.RunFrames(3);
    }

    /// <summary>Closes the game and starts it again. An answer that is still on its way then would let an event come twice.</summary>
    private void BeginAgain(bool isHeld = false, bool isKilled = false)
    {
        _road.Close();
        Await(() => UploadLog.Read().Length == _road.Asked);
        var now = _host.Now;
        var preferences = Path.Combine(_folder, "preferences");
        var saved = isKilled ? AtomicFile.ReadBytes(preferences) : null;
        _host.Dispose();
        if (saved != null)
        {
            File.WriteAllBytes(preferences, saved);
        }

        _host = Start(now);
        Begin(isHeld);
    }

    private void Await(Func<bool> hasHappened)
    {
        for (var watch = Stopwatch.StartNew(); !hasHappened() && watch.Elapsed < TimeSpan.FromSeconds(20);)
        {
            _host.RunFrames();
            Thread.Sleep(1);
        }

        Assert.True(hasHappened(), string.Join(' ', Arrived));
    }

    /// <summary>The way to the collector. What comes to it when it is closed stays with the player until his next start.</summary>
    private sealed class Road(BackendState world) : DelegatingHandler(world.CreateHandler())
    {
        private readonly Lock _gate = new();
        private bool _isClosed;

        public int Asked { get; private set; }

        public void Close()
        {
            lock (_gate)
            {
                _isClosed = true;
            }
        }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            lock (_gate)
            {
                Asked++;
                return _isClosed ? throw new HttpRequestException("The road is closed.") : base.SendAsync(request, cancellationToken);
            }
        }
    }
}
