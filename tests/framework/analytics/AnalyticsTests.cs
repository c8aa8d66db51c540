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

/// <summary>Tests analytics events from the game's calls to the studio's event collector.</summary>
public sealed class AnalyticsTests : IDisposable
{
    private static readonly string EmptyAdvertisingId = $"{Guid.Empty}";

    private readonly string _folder = Directory.CreateTempSubdirectory("orchado-").FullName;
    private readonly Dictionary<string, DateTime> _resendDates = [];
    private readonly BackendState _backend = new(
        new BackendSettings { AppIds = ["5120347"], Clock = Clock.Source, GetSecret = static name => name });
    private HeadlessHost _host;
    private CollectorConnection _connection = null!;

    public AnalyticsTests() => _host = CreateHost(null);

    private IEnumerable<JsonObject> ReceivedRecords => _backend.Records<JsonObject>("game-events").All();

    /// <summary>
    /// The types or names of all events that the collector has received, sorted because the events of a batch may arrive in any order.
    /// </summary>
    private string[] CollectedEvents =>
        [.. ReceivedRecords.Select(static record => $"{record["d"]!["ev"] ?? record["e"]}").Order(StringComparer.Ordinal)];

    /// <summary>The received events, without those about attribution.</summary>
    private string[] SessionEvents =>
        [.. CollectedEvents.Where(static name => !name.StartsWith("appsflyer", StringComparison.Ordinal) && name != "id_mapping")];

    /// <summary>The advertising IDs in the received login events.</summary>
    private string[] ReportedAdvertisingIds =>
    [
        .. ReceivedRecords
            .Where(static record => $"{record["d"]!["ev"]}" == "post_login")
            .Select(static record => $"{record["p"]!["idfa"]}")
            .Order(StringComparer.Ordinal),
    ];

    private static IAnalyticsService Analytics => ServiceLocator.Instance.GetService<IAnalyticsService>();

    public void Dispose()
    {
        _host.Dispose();
        _backend.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void OnlyTheFirstStartReportsTheInstallation()
    {
        StartGame();
        WaitFor(() => SessionEvents.Length == 4);
        Assert.Equal(["i", "l", "post_login", "post_login"], SessionEvents);

        RestartGame();
        Analytics.TrackEvent("moo");
        WaitFor(() => SessionEvents.Length == 7);
        Assert.Equal(["i", "l", "l", "moo", "post_login", "post_login", "post_login"], SessionEvents);
        Assert.Equal(
            [EmptyAdvertisingId, PlatformServices.AdvertisingId.Value, PlatformServices.AdvertisingId.Value], ReportedAdvertisingIds);
    }

    /// <summary>The login event is sent before the player has passed the age gate, so it uses the result of the previous session.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APlayerAtTheAgeGateHasNoAdvertisingIdInTheNextSession(bool isKilled)
    {
        StartGame();
        WaitFor(() => SessionEvents.Length == 4);
        RestartGame(isBlockedByAgeGate: true);
        WaitFor(() => SessionEvents.Length == 6);
        var knownIds = ReportedAdvertisingIds;
        if (isKilled)
        {
            RestartGame(isBlockedByAgeGate: true, isKilled: true);
        }
        else
        {
            _host.PauseFor(TimeSpan.FromMinutes(6));
        }

        WaitFor(() => SessionEvents.Length == 8);
        Assert.Equal([EmptyAdvertisingId, .. knownIds], ReportedAdvertisingIds);
    }

    [Fact]
    public void AnAbsenceOfFiveMinutesStartsANewSession()
    {
        StartGame();
        Analytics.OnSessionEnding += static () => throw new InvalidOperationException("The cow is out.");

        // Wait for the responses, because events without a response would be sent again.
        WaitFor(AreFirstUploadsFinished);
        _host.PauseFor(TimeSpan.FromSeconds(299));
        Assert.Equal(1, VA.GetSessionIndex());
        _host.PauseFor(TimeSpan.FromSeconds(300));
        Assert.Equal(2, VA.GetSessionIndex());
        WaitFor(() => SessionEvents.Length == 6);
        Assert.Equal(["i", "l", "l", "post_login", "post_login", "post_login"], SessionEvents);
    }

    [Fact]
    public void EventsFromOtherThreadsAreSentWithACopyOfTheirValues()
    {
        StartGame();
        var values = new Dictionary<string, string?> { ["t"] = "mine" };
        VA.TrackEvent("dropped", values);
        values.Remove("t");
        Task.Run(() => VA.TrackEvent("moo", values)).Wait();
        values["late"] = "1";
        WaitFor(() => CollectedEvents.Contains("moo"));
        Assert.DoesNotContain("dropped", CollectedEvents);
        var moo = ReceivedRecords.Single(static record => $"{record["d"]!["ev"]}" == "moo");
        Assert.False(moo["p"]!.AsObject().ContainsKey("late"));
    }

    /// <summary>
    /// The attribution ID is sent once per installation, and again after a configured date. Attribution events and all other events have
    /// different URLs.
    /// </summary>
    [Fact]
    public void TheAttributionIdIsSentAgainOnlyAfterTheConfiguredDate()
    {
        StartGame();
        SendAllEvents();
        AssertAttributionEvents("appsflyer_conversion_event", "appsflyer_id_mapping", "id_mapping");

        // The configured date is in UTC, regardless of the player's time zone.
        using var tokyo = new TemporaryTimeZone("Asia/Tokyo");
        _resendDates[AnalyticsServiceConsts.EventPersistencyCategory.Attribution] = new DateTime(_host.Now.UtcTicks).AddHours(1);
        RestartGame();
        SendAllEvents();
        AssertAttributionEvents();

        _host.Now += TimeSpan.FromHours(2);
        RestartGame();
        SendAllEvents();
        AssertAttributionEvents("id_mapping");

        RestartGame();
        SendAllEvents();
        AssertAttributionEvents();

        void SendAllEvents()
        {
            WaitFor(() => PlatformServices.Attribution.GetId().Length > 0);
            _host.Run(20);
            VA.TrackEvent("last", null);
            WaitFor(() => CollectedEvents.Contains("last"));
        }

        void AssertAttributionEvents(params string[] expected)
        {
            // Events for the other URL may arrive after the last event.
            WaitFor(() => GetAttributionEvents().Length >= expected.Length);
            Assert.Equal(expected, GetAttributionEvents());
            _backend.DeleteAllData();
        }

        string[] GetAttributionEvents() =>
            [.. CollectedEvents.Where(static name => name is not ("i" or "l" or "post_login" or "last")).Order(StringComparer.Ordinal)];
    }

    [Fact]
    public void PurchasesAreReportedToTheAttributionProvider()
    {
        StartGame();
        WaitFor(() => PlatformServices.Attribution.GetId().Length > 0);
        Analytics.TrackRevenue(13_107_201, new Dictionary<string, string?> { ["isoCurrencyCode"] = "EUR" });
        Analytics.TrackEvent("event-tutorial-complete");
        Analytics.TrackEvent("moo");
        var report = File.ReadAllText(Path.Combine(_host.DataFolder, "attribution.txt"));
        Assert.Contains(
            """af_purchase {"af_currency":"EUR","af_revenue":"131072.01","af_quantity":"1"}""", report, StringComparison.Ordinal);
        Assert.Contains("event-tutorial-complete", report, StringComparison.Ordinal);
        Assert.DoesNotContain("moo", report, StringComparison.Ordinal);
    }

    [Fact]
    public void DeletedAnalyticsDataIsNotSentLater()
    {
        StartGame();
        WaitFor(AreFirstUploadsFinished);
        VA.TrackEvent("moo", null);
        Analytics.DestroyAnalyticsData();
        VA.TrackEvent("baa", null);
        _host.PauseFor(TimeSpan.FromHours(1));
        _host.Run(1);
        WaitFor(() => Directory.GetFiles(_host.DataFolder, "vrel_analytics*").Length == 0);

        _backend.DeleteAllData();
        RestartGame();
        WaitFor(() => SessionEvents.Length == 3);
        Assert.Equal(["i", "l", "post_login"], SessionEvents);
        Assert.Equal(1, VA.GetSessionIndex());
    }

    [Fact]
    public void APlayerWhoLimitsAdTrackingHasNoAdvertisingId()
    {
        PlatformServices.AdvertisingId.IsTrackingLimited = true;
        StartGame();
        WaitFor(() => SessionEvents.Length == 3);
        RestartGame();
        WaitFor(() => SessionEvents.Length == 5);
        Assert.Equal([EmptyAdvertisingId, EmptyAdvertisingId], ReportedAdvertisingIds);
    }

    [Fact]
    public void UnknownAttributionValuesAreSentAsNull()
    {
        StartGame();
        WaitFor(() => CollectedEvents.Contains("appsflyer_conversion_event"));
        Scene.FindAll<AppsFlyerSceneComponent>().Single().onAppOpenAttribution("""{"campaign":null,"is_retargeting":true}""");
        WaitFor(() => CollectedEvents.Contains("appsflyer_appopenttribution"));
        Assert.Equal(
            2, ReceivedRecords.Count(static record => record.ToJsonString().Contains("\"campaign\":null", StringComparison.Ordinal)));
    }

    [Fact]
    public void MissingSettingsDisableAnalyticsWithoutAnError()
    {
        ServiceUtils.LoadDependency<IKRVNCoreComplianceService, KRVNCoreComplianceService>();
        ServiceLocator.Instance.LoadServices(new() { [typeof(IAnalyticsService)] = new AnalyticsService(null) });
        Analytics.TrackEvent("moo");
        VA.TrackEvent("moo", null);
        Assert.False(Analytics.IsReady());
        Assert.Empty(VA.Config.PayloadAdditions);
    }

    /// <summary>
    /// The first start uploads one event about the installation, one about the login, two about the session and three about attribution.
    /// </summary>
    private static bool AreFirstUploadsFinished() => UploadLog.Read().Length == 7;

    private HeadlessHost CreateHost(DateTimeOffset? now)
    {
        var host = new HeadlessHost(dataFolder: _folder);
        host.Now = now ?? host.Now;
        _connection = new CollectorConnection(_backend);
        WebGateway.Handler = _connection;
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
        return host;
    }

    private void StartGame(bool isBlockedByAgeGate = false)
    {
        ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
        ContextBuilder.Create().BeginContext("AnalyticsService")
            .PutData("ApplicationId", "farm")
            .PutData("BufferType", BufferType.AsyncThreadSqlite)
            .PutData("WorkerThreadFpsFrequency", 240)
            .PutData("RevokeEventPersistence", _resendDates)
            .PutData("AppsFlyerDevKey", "key")
            .PutData("AppsFlyerCustomEventTokenMap", new Dictionary<string, string> { ["event-tutorial-complete"] = "Done" });
        ServiceUtils.LoadDependency<IKRVNCoreComplianceService, KRVNCoreComplianceService>();
        ServiceLocator.Instance.LoadServices(new() { [typeof(IAnalyticsService)] = new AnalyticsService(null) });
        ServiceLocator.Instance.LoadServices(
            new() { [typeof(IComplianceService)] = new FakeComplianceService { IsBlockedByAgeGate = isBlockedByAgeGate } });
        _host.RunFrames(3);
    }

    /// <summary>Restarts the game after all responses have arrived. Otherwise, an event could be sent twice.</summary>
    private void RestartGame(bool isBlockedByAgeGate = false, bool isKilled = false)
    {
        _connection.Close();
        WaitFor(() => UploadLog.Read().Length == _connection.RequestCount);
        var now = _host.Now;
        var preferences = Path.Combine(_folder, "preferences");
        var savedPreferences = isKilled ? AtomicFile.ReadBytes(preferences) : null;
        _host.Dispose();
        if (savedPreferences != null)
        {
            File.WriteAllBytes(preferences, savedPreferences);
        }

        _host = CreateHost(now);
        StartGame(isBlockedByAgeGate);
    }

    private void WaitFor(Func<bool> condition)
    {
        var stopwatch = Stopwatch.StartNew();
        while (!condition() && stopwatch.Elapsed < TimeSpan.FromSeconds(20))
        {
            _host.RunFrames();
            Thread.Sleep(1);
        }

        Assert.True(condition(), string.Join(' ', CollectedEvents));
    }

    /// <summary>
    /// Connects the game to the collector. After the connection is closed, all requests fail, and the game sends their events at the next
    /// start.
    /// </summary>
    private sealed class CollectorConnection(BackendState backend) : DelegatingHandler(backend.CreateHandler())
    {
        private readonly Lock _gate = new();
        private bool _isClosed;

        public int RequestCount { get; private set; }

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
                RequestCount++;
                if (_isClosed)
                {
                    throw new HttpRequestException("The connection is closed.");
                }
            }

            return base.SendAsync(request, cancellationToken);
        }
    }
}
