using System.Diagnostics;
using Backend;
using Nexo;
using Nexo.Tests;
using Outside;
using Outside.Advertising;
using Quenza.Ads;

namespace Publisher.Tests.Ads;

/// <summary>The ad engine between the practice plug-in and the whole backend.</summary>
public abstract class AdTestBase : IDisposable
{
    private static readonly TimeSpan WaitTimeout = TimeSpan.FromSeconds(20);

    private readonly PendingRequestTracker _requestTracker;

    protected AdTestBase()
    {
        Backend = new BackendState(new BackendSettings { Clock = Clock.Source });
        WebGateway.Handler = _requestTracker = new PendingRequestTracker(Backend.CreateHandler());
        ChangeAdSettings(static manners => manners with { LoadSeconds = 0, Viewer = AdViewer.WatchesToEnd });
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind == MessageKind.Exception)
            {
                LoggedExceptions.Add(message);
            }
        };
        AdManager = SceneObject.Create("QADEManager").Add<QADEManager>();
        AdManager.OnSDKInitialized.AddListener((sdk, _) => InitializationResults.Add($"{sdk} {AdManager.IsInitialized}"));
    }

    protected HeadlessHost Host { get; } = new();

    protected BackendState Backend { get; }

    protected QADEManager AdManager { get; }

    /// <summary>Each end of a start.</summary>
    protected List<string> InitializationResults { get; } = [];

    protected List<string> LoggedExceptions { get; } = [];

    protected static SimulatedAds SimulatedAds => PlatformServices.Ads;

    /// <summary>The paths of all requests, in their order.</summary>
    protected IEnumerable<string> RequestPaths => _requestTracker.Asked;

    private static bool HasPendingRequests => WebJournal.Read().Any(static record => record is { StatusCode: 0, Error: null });

    public void Dispose()
    {
        Host.Dispose();
        Backend.Dispose();
        Assert.Empty(LoggedExceptions);
    }

    protected static void ChangeAdSettings(Func<AdSimulationSettings, AdSimulationSettings> change) => SimulatedAds.Settings = change(SimulatedAds.Settings);

    protected void RejectRequests(string path, string category = "", int? times = null) => Backend.Faults.Add(new Fault(FaultKind.Refusing)
    {
        Address = $"quenza.example/adEngine/{path}",
        Headers = new() { ["Error-Category"] = category },
        Times = times,
    });

    protected void StartSession(QadeContext? context = null) => AdManager.InitializeSDKWithQadeContext(3, "5120347", context, "1.0");

    /// <summary>Starts a session and waits for its end.</summary>
    protected void StartSessionAndWait(QadeContext? context = null)
    {
        StartSession(context);
        RunUntil(() => InitializationResults.Count > 0);
    }

    /// <summary>Plays on until something is so. While servers work, which takes real time, the clock of the game hardly moves.</summary>
    /// <returns>Seconds of the game.</returns>
    protected double RunUntil(Func<bool> isReached)
    {
        var startTime = Host.Now;
        for (var watch = Stopwatch.StartNew(); !isReached() && watch.Elapsed < WaitTimeout; Thread.Yield())
        {
            Host.FrameDuration = _requestTracker.IsBusy || HasPendingRequests ? 1e-6 : 0.02;
            Host.RunFrames();
        }

        Host.FrameDuration = 0.02;
        Assert.True(isReached());
        return (Host.Now - startTime).TotalSeconds;
    }
}
