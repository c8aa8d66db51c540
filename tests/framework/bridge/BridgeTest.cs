using System.Collections.Concurrent;
using Backend;
using Framework.Tests.Network;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Bridge;

/// <summary>The studio's services before the embedded backend, which sees what they ask.</summary>
public abstract class BridgeTest : NetworkTest
{
    protected const string App = "5120347";
    private readonly ConcurrentQueue<string> _paths = new();

    static BridgeTest()
    {
        Environment.SetEnvironmentVariable("ORCHADO_PROXY_SECRET", "the proxy-secret");
        Environment.SetEnvironmentVariable("ORCHADO_PROXY_TRIAL_SECRET", "the proxy-trial-secret");
    }

    protected BridgeTest()
    {
        World = new BackendState(new BackendSettings { AppIds = [App], Clock = Clock.Source, Secret = static name => $"the {name}", HasControls = true });
        WebGateway.Handler = new Listener(this);
        Begin();
    }

    protected BackendState World { get; }

    /// <summary>The paths asked since the last look, in their order, without those of tracking.</summary>
    protected string[] Paths
    {
        get
        {
            // One that comes meanwhile belongs to this look or to the next one.
            var paths = new List<string>();
            while (_paths.TryDequeue(out var path))
            {
                paths.Add(path);
            }

            return [.. paths];
        }
    }

    /// <summary>What a request waits for, by its path, before it reaches the servers.</summary>
    protected Func<string, Task> Delay { get; set; } = static _ => Task.CompletedTask;

    public override void Dispose()
    {
        base.Dispose();
        World.Dispose();
    }

    /// <summary>The publisher's services let go of their files, as at the end of the program.</summary>
    internal static void EndPublisher()
    {
        if (ServiceLocator.Instance.HasService<IQdkService>())
        {
            Service<IQdkService>().Qdk?.Dispose();
            SceneObject.Find(QdkServiceConsts.ControllerName)?.DestroyNow();
        }
    }

    protected static T Service<T>() => ServiceLocator.Instance.GetService<T>();

    /// <summary>As after a restart of the program: what is stored stays.</summary>
    protected void Restart()
    {
        EndPublisher();
        ServiceLocator.Instance.Destroy();
        Begin();
    }

    protected void Fail(FaultKind kind, string address, int? times = null) => World.Faults.Add(new Fault(kind) { Address = address, Times = times });

    private static void Begin()
    {
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "farm");
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", App);
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
    }

    private sealed class Listener(BridgeTest test) : DelegatingHandler(test.World.CreateHandler())
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var path = request.RequestUri!.AbsolutePath;
            if (!await IsAboutTracking(request, cancellationToken))
            {
                test._paths.Enqueue(path);
            }

            await test.Delay(path).WaitAsync(cancellationToken);
            return await base.SendAsync(request, cancellationToken);
        }

        /// <summary>Tracking asks for its own settings whenever it begins, beside all else.</summary>
        private static async Task<bool> IsAboutTracking(HttpRequestMessage request, CancellationToken cancellationToken) =>
            request.RequestUri!.Query.Contains("auto_collected_events", StringComparison.Ordinal)
            || (request.Content != null
                && (await request.Content.ReadAsStringAsync(cancellationToken)).Contains("auto_collected_events", StringComparison.Ordinal));
    }
}
