/*
 * Connects the ad engine to simulated ads and a simulated backend, for tests that derive from this
 * class. The constructor routes web requests through a tracker before it creates the facade. A
 * test then sets conditions with Behave or Refuse, starts a session with Start or Begin, and lets
 * frames run in Await until its condition holds. Dispose finally fails the test if an exception
 * was logged.
 */
using System.Diagnostics;
using Backend;
using Nexo;
using Nexo.Tests;
using Outside;
using Outside.Advertising;
using Quenza.Ads;

namespace Publisher.Tests.Ads;

/// <summary>The ad engine between the practice plug-in and the whole backend.</summary>
public abstract class AdEngineTest : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private readonly PendingRequestTracker _road;

    protected AdEngineTest()
    {
        World = new BackendState(new BackendSettings { Clock = Clock.Source });
        WebGateway.Handler = _road = new PendingRequestTracker(World.CreateHandler());
        Behave(static manners => manners with { LoadSeconds = 0, Viewer = AdViewer.WatchesToEnd });
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind == MessageKind.Exception)
            {
                Failures.Add(message);
            }
        };
        Facade = SceneObject.Create("QADEManager").Add<QADEManager>();
        Facade.OnSDKInitialized.AddListener((sdk, _) => Finished.Add($"{sdk} {Facade.IsInitialized}"));
    }

    /// <summary>
    /// Initializers run before the constructor's body, so the host exists before the facade's scene
    /// object is created.
    /// </summary>
    protected HeadlessHost Host { get; } = new();

    protected BackendState World { get; }

    protected QADEManager Facade { get; }

    /// <summary>Each end of a start.</summary>
    protected List<string> Finished { get; } = [];

    protected List<string> Failures { get; } = [];

    protected static SimulatedAds Ads => PlatformServices.Ads;

    /// <summary>The paths of all requests, in their order.</summary>
    protected IEnumerable<string> Asked => _road.RequestedPaths;

    private static bool IsWaitingForServers => WebJournal.Read().Any(static record => record is { StatusCode: 0, Error: null });

    public void Dispose()
    {
        // The assertion comes last so that a failure cannot skip the cleanup.
        Host.Dispose();
        World.Dispose();
        Assert.Empty(Failures);
    }

    protected static void Behave(Func<AdSimulationSettings, AdSimulationSettings> change) => Ads.Settings = change(Ads.Settings);

    protected void Refuse(string path, string category = "", int? times = null) => World.Faults.Add(new Fault(FaultKind.Refusing)
    {
        Address = $"quenza.example/adEngine/{path}",
        Headers = new() { ["Error-Category"] = category },
        Times = times,
    });

    protected void Start(QadeContext? context = null) => Facade.InitializeSDKWithQadeContext(3, "5120347", context, "1.0");

    /// <summary>Starts a session and waits for its end.</summary>
    protected void Begin(QadeContext? context = null)
    {
        Start(context);
        // An earlier end also satisfies this condition, so a test that starts again needs Start
        // and its own condition for Await.
        Await(() => Finished.Count > 0);
    }

    /// <summary>Plays on until something is so. While servers work, which takes real time, the clock of the game hardly moves.</summary>
    /// <returns>Seconds of the game.</returns>
    protected double Await(Func<bool> isReached)
    {
        var begun = Host.Now;
        for (var watch = Stopwatch.StartNew(); !isReached() && watch.Elapsed < Patience; Thread.Yield())
        {
            // A thousand frames of waiting add only 0.001 seconds to the game's clock instead of
            // 20, so slow servers neither trigger the game's timeouts nor distort the returned
            // duration.
            Host.FrameDuration = _road.IsBusy || IsWaitingForServers ? 1e-6 : 0.02;
            Host.RunFrames();
        }

        // The loop can end during a request, which would leave the tiny step in place for later
        // frames.
        Host.FrameDuration = 0.02;
        // The condition is evaluated once more to tell success from lost patience, so it must not
        // change anything itself.
        Assert.True(isReached());
        return (Host.Now - begun).TotalSeconds;
    }
}
