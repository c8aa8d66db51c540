using Publisher.Tests.Services;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;

namespace Publisher.Tests.Tracking.Wire;

/// <summary>
/// Base class for tests of the tracking client that sends requests directly. The test provides the server's responses. The player has
/// Quenza ID 5 and, in this application, player ID 42.
/// </summary>
public abstract class WireTest : ServiceClientTestBase
{
    protected WireTest()
    {
        TimeUtil.OverrideDateTimeUtc = DateTime.UnixEpoch.AddMilliseconds(9);
        Hooks.TrackCallsGenerated += (_, e) => Generated.Add($"{e.TrackType} {e.Count}");
        Wire = CreateWire();
    }

    protected TrackServiceBase Wire { get; set; }

    protected TrackHooks Hooks { get; } = new();

    /// <summary>The type and number of the calls for which the hooks were invoked.</summary>
    protected List<string> Generated { get; } = [];

    protected long? LoadId { get; set; } = 7;

    protected TrackServiceBase CreateWire(StandardPropsStrategyBase? strategy = null, BatchedTrackSettings? settings = null) =>
        new TrackServiceJson(Services, new LoadIds(this), Hooks, new DeviceInfoDefault(), strategy, null, settings);

    protected void SignIn(bool withPlayerId = true)
    {
        var session = CreateSession();
        if (withPlayerId)
        {
            session.SetPlayerId(new Pid(42));
        }

        Services.SetSession(session);
    }

    private sealed class LoadIds(WireTest test) : TrackAppLoadIdProviderBase
    {
        public override long? CurrentAppLoadId(TrackServiceBase? trackService) => test.LoadId;

        public override long? ColdAppLoadId(TrackServiceBase? trackService) => test.LoadId;

        public override long? InitializeAppLoadId(TrackServiceBase? trackService) => test.LoadId;

        public override long? RefreshAppLoadId(TrackServiceBase? trackService) => test.LoadId;

        public override long? InitializeAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered) => test.LoadId;

        public override long? RefreshAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered) => test.LoadId;
    }
}
