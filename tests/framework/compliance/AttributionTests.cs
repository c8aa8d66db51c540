using Framework.Tests.Analytics;
using Nexo;
using Outside;
using Outside.Identifiers;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests which data about an installation is stored, and which conversion values the platform receives.</summary>
public sealed class AttributionTests : IDisposable
{
    private const string StorageKey = "krvn-attribution-app-data";
    private const int FirstPurchaseValue = 2;
    private const int SecondPurchaseValue = 3;

    private readonly HeadlessHost _host = new();
    private readonly FakeInstallAttribution _platform = new();
    private readonly RecordingAnalytics _analytics = new();
    private IKRVNAttributionService _service = null!;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheFirstStartIsStoredEvenWithoutAttribution()
    {
        StartService();
        _service.SendAttributionEvent("event-first-purchase", parameters: null);
        var firstStart = new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds();
        Assert.True(_service.IsFirstInstallSession);
        Assert.Equal(firstStart, _service.GetFirstInstallTimestamp());

        _host.Now += TimeSpan.FromDays(2);
        StartService();
        Assert.False(_service.IsFirstInstallSession);
        Assert.Equal(firstStart, _service.GetFirstInstallTimestamp());
        Assert.Empty(_analytics.EventValues);
    }

    /// <summary>A conversion value tells the platform what the player has done since the installation.</summary>
    [Fact]
    public void ThePlatformReceivesOnlyRisingConversionValuesForOneDay()
    {
        PlatformServices.InstallAttribution = _platform;
        StartService();
        _service.SendAttributionEvent("event-first-purchase", parameters: null);

        // These events are not sent to the platform, because the first one has a lower value and the other one has none.
        _service.SendAttributionEvent("event-tutorial-complete", parameters: null);
        _service.SendAttributionEvent("event-without-value", parameters: null);
        Assert.Equal([0, FirstPurchaseValue], _platform.ConversionValues);

        // The failure is reported with the current value and the remaining time in seconds.
        const int secondsPerDay = 86400;
        Assert.StartsWith(
            $"method_updatecv fail cv_lower {FirstPurchaseValue} {secondsPerDay} ", _analytics.EventValues[^1], StringComparison.Ordinal);

        // The period ends one day after the installation. A restart does not extend it.
        _host.Now += TimeSpan.FromDays(1);
        StartService();
        _service.SendAttributionEvent("event-second-purchase", parameters: null);
        Assert.Equal([0, FirstPurchaseValue, SecondPurchaseValue], _platform.ConversionValues);

        _host.Now += TimeSpan.FromSeconds(1);
        _service.SendAttributionEvent("event-third-purchase", parameters: null);
        Assert.Equal([0, FirstPurchaseValue, SecondPurchaseValue], _platform.ConversionValues);
    }

    /// <summary>An installation by an old version of the game has no record, or a damaged one.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("{\"fit\":")]
    public void OldInstallationsReportNothingToThePlatform(string? installationRecord)
    {
        PlatformServices.InstallAttribution = _platform;
        StartService();

        // Remove everything that the current version has stored.
        Preferences.Delete(StorageKey);
        Preferences.Delete("krvn-skan-attr-data");
        _platform.ConversionValues.Clear();
        if (installationRecord != null)
        {
            Preferences.SetText(StorageKey, installationRecord);
        }

        StartService();

        // Installations without a readable record are given this date.
        var assumedInstallation = new DateTimeOffset(2016, 1, 1, 0, 0, 0, TimeSpan.Zero);
        Assert.Equal(assumedInstallation.ToUnixTimeSeconds(), _service.GetFirstInstallTimestamp());
        Assert.Empty(_platform.ConversionValues);
    }

    /// <summary>Starts the service again, as after a restart of the game.</summary>
    private void StartService()
    {
        ServiceLocator.Instance.Destroy();
        _service = new KRVNAttributionService();
        ContextBuilder.Create().BeginContext("ctx/core-attribution").PutData("skan-custom-event-map", new Dictionary<string, int>
        {
            ["event-tutorial-complete"] = 1,
            ["event-first-purchase"] = FirstPurchaseValue,
            ["event-second-purchase"] = SecondPurchaseValue,
            ["event-third-purchase"] = 4,
        });
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IUserService)] = new UserService(),
            [typeof(IAnalyticsService)] = _analytics,
            [typeof(IKRVNAttributionService)] = _service,
        });
    }

    private sealed class FakeInstallAttribution : IInstallAttribution
    {
        public bool IsSupported => true;

        public List<int> ConversionValues { get; } = [];

        public void UpdateConversionValue(int value) => ConversionValues.Add(value);
    }

    private sealed class RecordingAnalytics : FakeAnalytics
    {
        /// <summary>The values of each tracked event, separated by spaces.</summary>
        public List<string> EventValues { get; } = [];

        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            EventValues.Add(string.Join(' ', payload!.Values));
    }
}
