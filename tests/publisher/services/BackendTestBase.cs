using System.Diagnostics;
using Backend;
using Backend.Host;
using Nexo;
using Publisher.Tests.Kernel;
using Quenza.Core.Net;
using Quenza.Core.NexoUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Publisher.Tests.Services;

/// <summary>Connects a service client to the complete backend, which uses the clock of the game.</summary>
public abstract class BackendTestBase : PublisherTestBase
{
    protected const string AppId = "5120347";

    private BackendServer? _server;

    protected BackendTestBase()
    {
        Backend = new BackendState(new BackendSettings { Clock = Clock.Source, Random = new Random(1), AppIds = [AppId] });
        SharedHttp.Handler = Backend.CreateHandler();
        var dispatcher = new NexoThreadDispatcher();
        Client = new NexoWebClient(new NetSettings.Builder().Build(), dispatcher);
        Services = new ServiceClient(
            Client, new ServicesSettings.Builder { QuenzaAppId = AppId, ThreadDispatcher = dispatcher }.Build(), new DeviceInfoDefault());
    }

    protected BackendState Backend { get; }

    protected NexoWebClient Client { get; }

    protected ServiceClient Services { get; }

    public override void Dispose()
    {
        Services.Dispose();
        _server?.DisposeAsync().AsTask().Wait(WaitTimeout);
        base.Dispose();
        Backend.Dispose();
    }

    /// <summary>Makes all further requests use a real network connection to the backend.</summary>
    protected void ConnectOverNetwork()
    {
        _server = BackendServer.Start(Backend).Result;
        SharedHttp.Handler = new RemoteBackendHandler(_server.Address, new SocketsHttpHandler());
    }

    /// <summary>Signs a player in with a token, as the game does.</summary>
    protected void SignIn(long player = 123, TimeSpan? lifetime = null)
    {
        var token = Backend.Sessions.SignIn(player, (int)Snid.QisGameAccount, lifetime ?? TimeSpan.FromHours(1));
        Assert.True(Await(Services.SetSessionFromJwt(token)).IsSuccessful);
    }

    /// <summary>Runs frames until a task has completed, and returns its result.</summary>
    /// <remarks>The backend works in real time. The frames are extremely short, so the game clock barely advances.</remarks>
    protected T Await<T>(Task<T> task)
    {
        var originalFrameDuration = Host.FrameDuration;
        Host.FrameDuration = 1e-6;
        var stopwatch = Stopwatch.StartNew();
        while (!task.IsCompleted && stopwatch.Elapsed < WaitTimeout)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = originalFrameDuration;
        Assert.True(task.IsCompleted);

        return task.Result;
    }
}
