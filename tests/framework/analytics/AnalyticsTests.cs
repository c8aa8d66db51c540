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

/// <summary>Tests analytics events on their way from the game to the studio's event collector.</summary>
public sealed class AnalyticsTests : IDisposable
{
    private const string InstallEvent = "i";
    private const string LoginEvent = "l";

    /// <summary>The game event that follows each login event and contains the advertising ID.</summary>
    private const string AdvertisingIdEvent = "post_login";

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

    /// <summary>The advertising IDs that the game has sent, one for each login, in alphabetical order.</summary>
    private string[] ReportedAdvertisingIds =>
    [
        .. ReceivedRecords
            .Where(static record => $"{record["d"]!["ev"]}" == AdvertisingIdEvent)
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

    /// <summary>The first start sends an event without the advertising ID, and one with it as soon as the ID is known.</summary>
    [Fact]
    public void OnlyTheFirstStartReportsTheInstallation()
    {
        StartGame();
        WaitForSessionEvents(InstallEvent, LoginEvent, AdvertisingIdEvent, AdvertisingIdEvent);

        RestartGame();
        Analytics.TrackEvent("moo");
        WaitForSessionEvents(InstallEvent, LoginEvent, LoginEvent, "moo", AdvertisingIdEvent, AdvertisingIdEvent, AdvertisingIdEvent);
        var advertisingId = PlatformServices.AdvertisingId.Value;
        Assert.Equal([EmptyAdvertisingId, advertisingId, advertisingId], ReportedAdvertisingIds);
    }

    /// <summary>The login event is sent before the player has passed the age gate, so it uses the result of the previous session.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APlayerAtTheAgeGateHasNoAdvertisingIdInTheNextSession(bool isGameKilled)
    {
        StartGame();
        WaitForSessionEvents(InstallEvent, LoginEvent, AdvertisingIdEvent, AdvertisingIdEvent);
        RestartGame(isBlockedByAgeGate: true);
        WaitForSessionEvents(InstallEvent, LoginEvent, LoginEvent, AdvertisingIdEvent, AdvertisingIdEvent, AdvertisingIdEvent);
        var earlierIds = ReportedAdvertisingIds;
        var earlierEventCount = SessionEvents.Length;

        if (isGameKilled)
        {
            RestartGame(isBlockedByAgeGate: true, isKilled: true);
        }
        else
        {
            // A session ends after five minutes.
            _host.PauseFor(TimeSpan.FromMinutes(6));
        }

        // The new session reports the login and an empty advertising ID. The IDs are sorted, so the empty ones are at the beginning.
        WaitFor(() => SessionEvents.Length == earlierEventCount + 2);
        Assert.Equal([EmptyAdvertisingId, .. earlierIds], ReportedAdvertisingIds);
    }

    [Fact]
    public void AnAbsenceOfFiveMinutesStartsANewSession()
    {
        StartGame();

        // An exception in a listener must not prevent the new session.
        Analytics.OnSessionEnding += static () => throw new InvalidOperationException("The cow is out.");

        // Wait for the responses, because events without a response would be sent again.
        WaitFor(AreFirstUploadsFinished);
        _host.PauseFor(TimeSpan.FromSeconds(299));
        Assert.Equal(1, VA.GetSessionIndex());
        _host.PauseFor(TimeSpan.FromSeconds(300));
        Assert.Equal(2, VA.GetSessionIndex());

        // Only the second login event and the last advertising ID belong to the new session.
        WaitForSessionEvents(InstallEvent, LoginEvent, LoginEvent, AdvertisingIdEvent, AdvertisingIdEvent, AdvertisingIdEvent);
    }

    [Fact]
    public void AnEventWithAReservedParameterIsNotSent()
    {
        StartGame();
        const string reservedParameter = "t";
        VA.TrackEvent("reserved", new Dictionary<string, string?> { [reservedParameter] = "mine" });
        VA.TrackEvent("moo", null);
        WaitFor(() => CollectedEvents.Contains("moo"));
        Assert.DoesNotContain("reserved", CollectedEvents);
    }

    [Fact]
    public void EventsFromOtherThreadsAreSentWithACopyOfTheirParameters()
    {
        StartGame();
        var parameters = new Dictionary<string, string?>();
        Task.Run(() => VA.TrackEvent("moo", parameters)).Wait();
        parameters["late"] = "1";

        WaitFor(() => CollectedEvents.Contains("moo"));
        var mooEvent = ReceivedRecords.Single(static record => $"{record["d"]!["ev"]}" == "moo");
        Assert.False(mooEvent["p"]!.AsObject().ContainsKey("late"));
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
        AssertNewAttributionEvents("appsflyer_conversion_event", "appsflyer_id_mapping", "id_mapping");

        // The configured date is in UTC, regardless of the player's time zone.
        using var tokyo = new TemporaryTimeZone("Asia/Tokyo");
        _resendDates[AnalyticsServiceConsts.EventPersistencyCategory.Attribution] = new DateTime(_host.Now.UtcTicks).AddHours(1);
        RestartGame();
        SendAllEvents();
        AssertNewAttributionEvents();

        _host.Now += TimeSpan.FromHours(2);
        RestartGame();
        SendAllEvents();
        AssertNewAttributionEvents("id_mapping");

        RestartGame();
        SendAllEvents();
        AssertNewAttributionEvents();

        void SendAllEvents()
        {
            WaitFor(() => PlatformServices.Attribution.GetId().Length > 0);
            _host.Run(20);
            VA.TrackEvent("last", null);
            WaitFor(() => CollectedEvents.Contains("last"));
        }

        // Deletes the received events, so that the next call compares only later ones.
        void AssertNewAttributionEvents(params string[] expectedEvents)
        {
            // Events for the other URL may arrive after the last event.
            WaitFor(() => GetAttributionEvents().Length >= expectedEvents.Length);
            Assert.Equal(expectedEvents, GetAttributionEvents());
            _backend.DeleteAllData();
        }

        string[] GetAttributionEvents() =>
            [.. CollectedEvents.Where(static name => name is not (InstallEvent or LoginEvent or AdvertisingIdEvent or "last"))];
    }

    [Fact]
    public void PurchasesAndSelectedEventsAreReportedToTheAttributionProvider()
    {
        StartGame();
        WaitFor(() => PlatformServices.Attribution.GetId().Length > 0);

        // A 32-bit floating-point number could not store these cents.
        const int revenueInCents = 13_107_201;
        Analytics.TrackRevenue(revenueInCents, new Dictionary<string, string?> { ["isoCurrencyCode"] = "EUR" });
        Analytics.TrackEvent("event-tutorial-complete");
        Analytics.TrackEvent("moo");

        var report = File.ReadAllText(Path.Combine(_host.DataFolder, "attribution.txt"));
        const string expectedPurchase = """af_purchase {"af_currency":"EUR","af_revenue":"131072.01","af_quantity":"1"}""";
        Assert.Contains(expectedPurchase, report, StringComparison.Ordinal);
        Assert.Contains("event-tutorial-complete", report, StringComparison.Ordinal);
        Assert.DoesNotContain("moo", report, StringComparison.Ordinal);
    }

    [Fact]
    public void DeletedAnalyticsDataIsNotSentLater()
    {
        StartGame();
        WaitFor(AreFirstUploadsFinished);
        VA.TrackEvent("before deletion", null);
        Analytics.DestroyAnalyticsData();
        VA.TrackEvent("after deletion", null);

        // After such a long pause, a new session would normally start and send events.
        _host.PauseFor(TimeSpan.FromHours(1));
        _host.Run(1);
        WaitFor(() => Directory.GetFiles(_host.DataFolder, "vrel_analytics*").Length == 0);

        Assert.DoesNotContain("after deletion", CollectedEvents);

        // The next start looks like the first start after an installation.
        _backend.DeleteAllData();
        RestartGame();
        WaitForSessionEvents(InstallEvent, LoginEvent, AdvertisingIdEvent);
        Assert.Equal(1, VA.GetSessionIndex());
    }

    [Fact]
    public void APlayerWhoLimitsAdTrackingHasNoAdvertisingId()
    {
        PlatformServices.AdvertisingId.IsTrackingLimited = true;
        StartGame();
        WaitForSessionEvents(InstallEvent, LoginEvent, AdvertisingIdEvent);
        RestartGame();
        WaitForSessionEvents(InstallEvent, LoginEvent, LoginEvent, AdvertisingIdEvent, AdvertisingIdEvent);
        Assert.Equal([EmptyAdvertisingId, EmptyAdvertisingId], ReportedAdvertisingIds);
    }

    [Fact]
    public void UnknownAttributionValuesAreSentAsNull()
    {
        StartGame();
        WaitFor(() => CollectedEvents.Contains("appsflyer_conversion_event"));
        Scene.FindAll<AppsFlyerSceneComponent>().Single().onAppOpenAttribution("""{"campaign":null,"is_retargeting":true}""");
        WaitFor(() => CollectedEvents.Contains("appsflyer_appopenttribution"));

        // The player did not install the game because of a campaign either, so both attribution events contain the value.
        var eventsWithoutCampaign = ReceivedRecords.Where(
            static record => record.ToJsonString().Contains("\"campaign\":null", StringComparison.Ordinal));
        Assert.Equal(2, eventsWithoutCampaign.Count());
    }

    /// <summary>On this platform, all known run modes start the attribution provider. The settings can also contain an unknown one.</summary>
    [Theory]
    [InlineData((int)ATTAttributionAdapterRunMode.Normal, true)]
    [InlineData((int)ATTAttributionAdapterRunMode.Off, true)]
    [InlineData((int)ATTAttributionAdapterRunMode.RunDisabled, true)]
    [InlineData(4, false)]
    public void OnlyAKnownRunModeStartsTheAttributionProvider(int runMode, bool isStarted)
    {
        StartGame(runMode: (ATTAttributionAdapterRunMode)runMode);
        Assert.Equal(isStarted, Analytics.GetImplementationById(AppsFlyerAdapter.ImplementationId) != null);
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
    /// Whether the first start has uploaded all its events: one about the installation, one about the login, two about the advertising ID
    /// and three about attribution.
    /// </summary>
    private static bool AreFirstUploadsFinished() => UploadHistory.Read().Length == 7;

    /// <param name="now">The initial time, or null for the default time of the tests.</param>
    private HeadlessHost CreateHost(DateTimeOffset? now)
    {
        var host = new HeadlessHost(dataFolder: _folder);
        host.Now = now ?? host.Now;
        _connection = new CollectorConnection(_backend);
        SharedHttp.Handler = _connection;
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
        return host;
    }

    private void StartGame(bool isBlockedByAgeGate = false, ATTAttributionAdapterRunMode runMode = ATTAttributionAdapterRunMode.Normal)
    {
        // The compliance service starts only if its context exists.
        ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
        ContextBuilder.Create().BeginContext("AnalyticsService")
            .PutData("ApplicationId", "farm")
            .PutData("ATTAttributionRunMode", runMode)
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
    /// <param name="isBlockedByAgeGate">Whether the player must wait at the age gate after the restart.</param>
    /// <param name="isKilled">Whether the game cannot save its preferences when it ends.</param>
    private void RestartGame(bool isBlockedByAgeGate = false, bool isKilled = false)
    {
        _connection.Close();
        WaitFor(() => UploadHistory.Read().Length == _connection.RequestCount);
        var now = _host.Now;
        var preferencesPath = Path.Combine(_folder, "preferences");
        var preferencesBeforeExit = isKilled ? AtomicFile.ReadBytes(preferencesPath) : null;
        _host.Dispose();
        if (preferencesBeforeExit != null)
        {
            File.WriteAllBytes(preferencesPath, preferencesBeforeExit);
        }

        _host = CreateHost(now);
        StartGame(isBlockedByAgeGate);
    }

    /// <summary>Waits until the collector has received the given number of events, and compares their sorted names.</summary>
    private void WaitForSessionEvents(params string[] expectedEvents)
    {
        WaitFor(() => SessionEvents.Length == expectedEvents.Length);
        Assert.Equal(expectedEvents, SessionEvents);
    }

    /// <summary>Runs frames until the condition is true. After 20 seconds, the test fails and shows the events received so far.</summary>
    private void WaitFor(Func<bool> condition)
    {
        var stopwatch = Stopwatch.StartNew();
        while (!condition() && stopwatch.Elapsed < TimeSpan.FromSeconds(20))
        {
            _host.RunFrames();
            Thread.Sleep(1);
        }

        Assert.True(condition(), $"Received events: {string.Join(' ', CollectedEvents)}");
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
