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

/// <summary>A service client before the whole backend, whose clock is that of the game. Nothing is faked between them.</summary>
public abstract class BackendTest : KernelTest
{
    protected const string App = "5120347";

    private BackendServer? _server;

    protected BackendTest()
    {
        World = new BackendState(new BackendSettings { Clock = Clock.Source, Random = new Random(1), AppIds = [App] });
        WebGateway.Handler = World.CreateHandler();
        var dispatcher = new NexoThreadDispatcher();
        Client = new NexoWebClient(new NetSettings.Builder().Build(), dispatcher);
        Services = new ServiceClient(
            Client, new ServicesSettings.Builder { QuenzaAppId = App, ThreadDispatcher = dispatcher }.Build(), new DeviceInfoDefault());
    }

    protected BackendState World { get; }

    protected NexoWebClient Client { get; }

    protected ServiceClient Services { get; }

    public override void Dispose()
    {
        Services.Dispose();
        _server?.DisposeAsync().AsTask().Wait(Patience);
        base.Dispose();
        World.Dispose();
    }

    /// <summary>Puts a real connection between the client and the backend.</summary>
    protected void Connect()
    {
        _server = BackendServer.Start(World).Result;
        WebGateway.Handler = new RemoteBackendHandler(_server.Address, new SocketsHttpHandler());
    }

    /// <summary>Signs a player in, as the game does with a token.</summary>
    protected void SignIn(long player = 123, TimeSpan? lifetime = null)
    {
        var token = World.Sessions.SignIn(player, (int)Snid.QisGameAccount, lifetime ?? TimeSpan.FromHours(1));
        Assert.True(Await(Services.SetSessionFromJwt(token)).IsSuccessful);
    }

    /// <summary>Runs frames until a task has ended. The backend works in real time, so the clock of the game hardly moves meanwhile.</summary>
    protected T Await<T>(Task<T> task)
    {
        var step = Host.FrameDuration;
        Host.FrameDuration = 1e-6;
        for (var watch = Stopwatch.StartNew(); !task.IsCompleted && watch.Elapsed < Patience;)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = step;
        Assert.True(task.IsCompleted);
        return task.Result;
    }
}
