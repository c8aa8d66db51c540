using System.Globalization;
using System.Text.Json.Nodes;
using Publisher.Tests.Tracking.Batched;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Load;

public class AppLoadIdTests : BatchedTrackServiceTestBase
{
    /// <summary>The key of the preference that contains a refreshed app load ID until the events about it have been logged.</summary>
    private const string WarmIdKey = "Quenza_QDK_Services_Track_warm_app_load_id";

    [Fact]
    public void UnavailableDeviceInformationDoesNotAffectOtherEvents()
    {
        var dataByEventName = LogDeviceInformation();
        Assert.Equal(["count.cold_app_load_id", "count.server_load_id"], dataByEventName.Keys.Take(2));
        Assert.Equal(["demographic.player_demographics", "game_event"], dataByEventName.Keys.TakeLast(2));
        Assert.DoesNotContain("count.client_make", dataByEventName.Keys);
        Assert.DoesNotContain("count.time_zone", dataByEventName.Keys);
        Assert.DoesNotContain("count.device_audio", dataByEventName.Keys);

        // Only the exception of the manufacturer is logged. Missing values are normal.
        Assert.Contains("boom", Assert.Single(LoggedMessages));
    }

    [Fact]
    public void DeviceInformationIsFormattedForTheServer()
    {
        var culture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = new CultureInfo("sv-SE");
        var dataByEventName = LogDeviceInformation();
        CultureInfo.CurrentCulture = culture;

        // Numbers have a decimal point and an ordinary minus sign, unlike in Swedish.
        Assert.Contains("1080.5x-1", dataByEventName["count.device_display"]);
        Assert.Contains("left_right", dataByEventName["count.device_controller"]);

        // The only memory module is in the second position, and has a type that the SDK does not know yet.
        Assert.Contains("\"value\":2", dataByEventName["count.device_ram_profile"]);
        Assert.Contains("\"kingdom\":\"unknown\"", dataByEventName["count.device_ram_profile"]);
    }

    [Theory]
    [InlineData(null, "no_notch")]
    [InlineData(0f, "no_notch")]
    [InlineData(280.5f, "400_0_280_30")]
    public void TheDisplayIsReportedWithOrWithoutANotch(float? notchWidth, string expectedNotch)
    {
        var notchFrame = notchWidth == null ? null : new Rect(x: 400, y: 0, notchWidth.Value, height: 30);
        var dataByEventName = LogDeviceInformation(notchFrame);
        Assert.Contains($"\"{expectedNotch}\"", dataByEventName["count.device_display"]);
    }

    [Fact]
    public void RequestsContainTheAppLoadIdAsAnEvenNumber()
    {
        AppLoadIds = CreateAppLoadIds(new DeviceInfoDefault());
        using var trackService = StartService();
        Assert.Null(SendRequestAndGetAppLoadId());

        // The first access creates the ID. It is negative, because it is the second half of a UUID, which always begins with a 1 bit.
        var initialId = trackService.AppLoadId!.Value;
        Assert.True(initialId < 0);

        // The ID of a game is odd. Requests contain the ID with its lowest bit cleared, which is the next lower number.
        Assert.True(long.IsOddInteger(initialId));
        Assert.Equal($"{initialId - 1}", SendRequestAndGetAppLoadId());

        var refreshedId = trackService.RefreshAppLoadId("OnRenewSession", analyticsTriggered: false)!.Value;
        Assert.Equal($"{refreshedId - 1}", SendRequestAndGetAppLoadId());
    }

    [Fact]
    public void ARefreshedGameHasANewIdLinkedToThatOfItsStart()
    {
        AppLoadIds = CreateAppLoadIds(new DeviceInfoDefault());
        using var trackService = StartService();
        var initialId = trackService.AppLoadId!.Value;
        AdvanceTime(BatchInterval);
        TrackClient.AcceptBatch();

        var refreshedId = trackService.RefreshAppLoadId("OnRenewSession", analyticsTriggered: false)!.Value;
        Assert.Equal(initialId, trackService.AppLoadId);
        Assert.Equal(refreshedId, trackService.CurrentAppLoadId);
        AdvanceTime(BatchInterval);

        // The event that links both IDs is logged twice: under the old ID and under the new one.
        Assert.Equal(
            [
                ("count.warm_app_load_id", initialId),
                ("count.warm_app_load_id", refreshedId),
                ("count.server_load_id", refreshedId),
                ("count.warm_app_load_counter", refreshedId),
            ],
            TrackClient.SentBatches[1].Select(static sentEvent => (sentEvent.EventName!, ReadAppLoadId(sentEvent))));

        // The provider stores the new ID only until the events about it have been logged.
        Assert.False(Preferences.HasKey(WarmIdKey));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARefreshedIdIsStoredUntilTheServerHasAcceptedIt(bool isAccepted)
    {
        var appLoadIds = CreateAppLoadIds(new DeviceInfoDefault());
        var trackClient = new FakeTrackClient();
        appLoadIds.InitializeAppLoadId(trackClient);
        appLoadIds.RefreshAppLoadId(trackClient);
        Assert.True(Preferences.HasKey(WarmIdKey));

        trackClient.RespondToLastBatch(isAccepted);
        Assert.Equal(!isAccepted, Preferences.HasKey(WarmIdKey));
    }

    private static long ReadAppLoadId(TrackEventBase trackEvent)
    {
        var data = JsonNode.Parse($"{{{trackEvent.SerializeData()}}}")!;
        return long.Parse(data["appLoadId"]!.GetValue<string>(), CultureInfo.InvariantCulture);
    }

    /// <summary>Sends a request, and returns the app load ID from its headers.</summary>
    private string? SendRequestAndGetAppLoadId()
    {
        Services.RequestString("barn", WebMethod.Get);
        return LastAttempt.Headers.GetValueOrDefault("Qv-App-Load-Id");
    }

    private TrackAppLoadIdProvider CreateAppLoadIds(DeviceInfoBase device) =>
        new(Preferences, Services, Hooks, device, appVersion: "1.0", initializeForServer: false);

    /// <summary>
    /// Logs "game_event" on a <see cref="FaultyDevice"/>, so that the service first logs events about the device. Returns the data of all
    /// these events by their names.
    /// </summary>
    private Dictionary<string, string> LogDeviceInformation(Rect? notchFrame = null)
    {
        AppLoadIds = CreateAppLoadIds(new FaultyDevice(notchFrame));
        using var trackService = StartService();
        trackService.LogEvent(CreateEvent("game_event"));
        AdvanceTime(BatchInterval);
        return TrackClient.SentBatches[0].ToDictionary(
            static sentEvent => sentEvent.EventName!, static sentEvent => sentEvent.SerializeData());
    }

    /// <summary>A device that lacks some information and reports unusual values.</summary>
    private sealed class FaultyDevice(Rect? notchFrame) : DeviceInfoWrapper(new DeviceInfoDefault())
    {
        private const MemoryType UnknownMemoryType = (MemoryType)34;

        public override string Manufacturer => throw new InvalidOperationException("boom");

        public override IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos => null!;

        public override string TimeZone => "Unknown";

        public override Size MainDisplaySize => new(1080.5f, -1);

        public override Rect MainDisplayNotchFrame => notchFrame!;

        public override IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos =>
            [null!, new("maker", "name", UnknownMemoryType, ramSize: 1, ramSpeed: 2)];

        public override IReadOnlyList<DeviceControllerInfo> DeviceControllerInfos =>
            [new(DeviceControllerType.Mouse, "left", "api"), new(DeviceControllerType.Mouse, "right", "api")];
    }
}
