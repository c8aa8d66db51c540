/*
 * Checks which milestones reach analytics and which reach the attribution service, as two separate
 * lists. The constructor puts an AttributionRecorder into the service locator, which adds event
 * keys to a list of this class, while the farm collects the analytics events. The tests then move
 * the clock or the purchase count and call AttributionEventUtils directly.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests which milestones of a player are reported to analytics and to the attribution service.</summary>
public sealed class MilestoneTests : IDisposable
{
    private readonly ManualFarm _farm = new();
    private readonly List<string> _attributionEvents = [];

    public MilestoneTests()
    {
        // The farm already exists here, because field initializers run before the constructor's
        // body.
        ServiceLocator.Instance.LoadServices(new() { [typeof(IKRVNAttributionService)] = new AttributionRecorder(_attributionEvents) });
        // The first session begins at the current time, so the days that a test adds are the
        // player's whole age.
        _farm.Player.metrics = new InnerMetrics { FirstSession = Nexo.Clock.Now };
    }

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(6.9, "")]
    [InlineData(7.5, "event-day-7")]
    [InlineData(8.2, "")]
    [InlineData(30.5, "event-day-30")]
    [InlineData(31, "")]
    public void ReturningIsReportedOnCertainDays(double days, string expected)
    {
        // Only the number of full days counts: 7.5 days are day 7 and are reported, whereas 6.9 is
        // still day 6 and 8.2 is already day 8.
        _farm.Host.Now += TimeSpan.FromDays(days);

        // Only the first start of the game on such a day is reported.
        AttributionEventUtils.OnLaunch();
        AttributionEventUtils.OnLaunch();
        Assert.Equal(expected, string.Join(", ", _farm.Events.Events.Select(static reportedEvent => reportedEvent.Name)));
    }

    /// <summary>The end of the tutorial is reported as well, but only once.</summary>
    [Fact]
    public void TheFirstFourPurchasesAreReported()
    {
        // The loop goes past four to show that the fifth and sixth purchases report nothing.
        for (var purchaseCount = 1; purchaseCount <= 6; purchaseCount++)
        {
            _farm.Player.metrics!.NumPurchasesMade = purchaseCount;
            AttributionEventUtils.OnPurchase();
        }

        AttributionEventUtils.OnTutorialComplete();
        AttributionEventUtils.OnTutorialComplete();

        // Analytics receives only the first purchase.
        var analyticsEvents = _farm.Events.Events.Select(static reportedEvent => reportedEvent.Name);
        Assert.Equal(["event-first-purchase", "event-tutorial-complete"], analyticsEvents);
        Assert.Equal(
            [
                "event-first-purchase", "event-second-purchase", "event-third-purchase", "event-fourth-purchase",
                "event-tutorial-complete",
            ],
            _attributionEvents);
    }

    private sealed class AttributionRecorder(List<string> events) : AbstractService, IKRVNAttributionService
    {
        public event Action<string>? OnApplicationAttributionSignalSent
        {
            add { }
            remove { }
        }

        public bool IsFirstInstallSession => true;

        public long GetFirstInstallTimestamp() => -1;

        public void RegisterAttributionEvent(string providerId, string? eventKey, object? defaultEventValue)
        {
        }

        /// <summary>
        /// Keys are kept in the order of the calls, which the comparison with the expected list
        /// relies on. The parameters are dropped.
        /// </summary>
        public void SendAttributionEvent(string eventKey, IDictionary<string, object>? parameters) => events.Add(eventKey);

        public void Awake()
        {
        }

        public void Start()
        {
        }

        public void Destroy()
        {
        }
    }
}
