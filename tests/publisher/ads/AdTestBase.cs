using System.Diagnostics;
using Backend;
using Nexo;
using Nexo.Tests;
using Outside;
using Outside.Advertising;
using Quenza.Ads;

namespace Publisher.Tests.Ads;

/// <summary>Connects the ad SDK to the simulated ad plugin and the complete backend.</summary>
public abstract class AdTestBase : IDisposable
{
    private static readonly TimeSpan WaitTimeout = TimeSpan.FromSeconds(20);

    private readonly PendingRequestTracker _requestTracker;

    protected AdTestBase()
    {
        Backend = new BackendState(new BackendSettings { Clock = Clock.Source });
        _requestTracker = new PendingRequestTracker(Backend.CreateHandler());
        WebGateway.Handler = _requestTracker;
        ChangeAdSettings(static settings => settings with { LoadSeconds = 0, Viewer = AdViewer.WatchesToEnd });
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

    /// <summary>The outcomes of all initializations that have ended.</summary>
    protected List<string> InitializationResults { get; } = [];

    /// <summary>The exceptions that were logged. A test fails if there are any.</summary>
    protected List<string> LoggedExceptions { get; } = [];

    protected static SimulatedAds SimulatedAds => PlatformServices.Ads;

    /// <summary>The paths of all requests in order.</summary>
    protected IEnumerable<string> RequestPaths => _requestTracker.RequestedPaths;

    private static bool HasPendingRequests => WebJournal.Read().Any(static record => record is { StatusCode: 0, Error: null });

    public void Dispose()
    {
        Host.Dispose();
        Backend.Dispose();
        Assert.Empty(LoggedExceptions);
    }

    protected static void ChangeAdSettings(Func<AdSimulationSettings, AdSimulationSettings> change) =>
        SimulatedAds.Settings = change(SimulatedAds.Settings);

    /// <summary>Makes the ad server reject the requests to a path.</summary>
    protected void RejectRequests(string path, string category = "", int? times = null) => Backend.Faults.Add(new Fault(FaultKind.Refusing)
    {
        Address = $"quenza.example/adEngine/{path}",
        Headers = new() { ["Error-Category"] = category },
        Times = times,
    });

    protected void StartSession(QadeContext? context = null) => AdManager.InitializeSDKWithQadeContext(3, "5120347", context, "1.0");

    /// <summary>Starts a session and waits until its initialization has ended.</summary>
    protected void StartSessionAndWait(QadeContext? context = null)
    {
        StartSession(context);
        RunUntil(() => InitializationResults.Count > 0);
    }

    /// <summary>
    /// Runs frames until a condition is true. The backend works in real time, so the game clock barely advances during requests.
    /// </summary>
    /// <returns>The elapsed game time in seconds.</returns>
    protected double RunUntil(Func<bool> isReached)
    {
        var startTime = Host.Now;
        var watch = Stopwatch.StartNew();
        while (!isReached() && watch.Elapsed < WaitTimeout)
        {
            Host.FrameDuration = _requestTracker.IsBusy || HasPendingRequests ? 1e-6 : 0.02;
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = 0.02;
        Assert.True(isReached());

        return (Host.Now - startTime).TotalSeconds;
    }
}
