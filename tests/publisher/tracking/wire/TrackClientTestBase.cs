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
public abstract class TrackClientTestBase : ServiceClientTestBase
{
    /// <summary>The properties of the player and the app that most requests contain.</summary>
    protected const string PlayerProperties = "\"overrideSnid\":\"18\",\"playerId\":\"42\",\"clientId\":\"3\"";

    protected TrackClientTestBase()
    {
        TimeUtil.OverrideDateTimeUtc = DateTime.UnixEpoch.AddMilliseconds(9);
        Hooks.TrackCallsGenerated += (_, args) => GeneratedCalls.Add($"{args.TrackType} {args.Count}");
        TrackClient = CreateTrackClient();
    }

    protected TrackServiceBase TrackClient { get; set; }

    protected TrackHooks Hooks { get; } = new();

    /// <summary>The calls that were reported to <see cref="Hooks"/>, each as its type and a count, such as "level 1".</summary>
    protected List<string> GeneratedCalls { get; } = [];

    protected long? AppLoadId { get; set; } = 7;

    protected TrackServiceBase CreateTrackClient(StandardPropsStrategyBase? strategy = null, BatchedTrackSettings? settings = null) =>
        new TrackServiceJson(
            Services, new FakeAppLoadIds(this), Hooks, new DeviceInfoDefault(), strategy, appTransparencyProvider: null, settings);

    protected void SignIn(bool hasPlayerId = true)
    {
        var session = CreateSession();
        if (hasPlayerId)
        {
            session.SetPlayerId(new Pid(42));
        }

        Services.SetSession(session);
    }

    private sealed class FakeAppLoadIds(TrackClientTestBase test) : TrackAppLoadIdProviderBase
    {
        public override long? CurrentAppLoadId(TrackServiceBase? trackService) => test.AppLoadId;

        public override long? ColdAppLoadId(TrackServiceBase? trackService) => test.AppLoadId;

        public override long? InitializeAppLoadId(TrackServiceBase? trackService) => test.AppLoadId;

        public override long? RefreshAppLoadId(TrackServiceBase? trackService) => test.AppLoadId;

        public override long? InitializeAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered) =>
            test.AppLoadId;

        public override long? RefreshAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered) => test.AppLoadId;
    }
}
