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
public abstract class BackendTest : NetworkTest
{
    protected const string AppId = "5120347";
    private readonly ConcurrentQueue<string> _requestedPaths = new();

    static BackendTest()
    {
        Environment.SetEnvironmentVariable("ORCHADO_PROXY_SECRET", "the proxy-secret");
        Environment.SetEnvironmentVariable("ORCHADO_PROXY_TRIAL_SECRET", "the proxy-trial-secret");
    }

    protected BackendTest()
    {
        Backend = new BackendState(new BackendSettings { AppIds = [AppId], Clock = Clock.Source, Secret = static name => $"the {name}", HasControls = true });
        WebGateway.Handler = new RequestRecorder(this);
        LoadServices();
    }

    protected BackendState Backend { get; }

    /// <summary>The paths asked since the last look, in their order, without those of tracking.</summary>
    protected string[] TakeRequestedPaths
    {
        get
        {
            // One that comes meanwhile belongs to this look or to the next one.
            var paths = new List<string>();
            while (_requestedPaths.TryDequeue(out var path))
            {
                paths.Add(path);
            }

            return [.. paths];
        }
    }

    /// <summary>What a request waits for, by its path, before it reaches the servers.</summary>
    protected Func<string, Task> DelayRequest { get; set; } = static _ => Task.CompletedTask;

    public override void Dispose()
    {
        base.Dispose();
        Backend.Dispose();
    }

    /// <summary>The publisher's services let go of their files, as at the end of the program.</summary>
    internal static void ShutDownPublisherServices()
    {
        if (ServiceLocator.Instance.HasService<IQdkService>())
        {
            GetService<IQdkService>().Qdk?.Dispose();
            SceneObject.Find(QdkServiceConsts.ControllerName)?.DestroyNow();
        }
    }

    protected static T GetService<T>() => ServiceLocator.Instance.GetService<T>();

    /// <summary>As after a restart of the program: what is stored stays.</summary>
    protected void RestartGame()
    {
        ShutDownPublisherServices();
        ServiceLocator.Instance.Destroy();
        LoadServices();
    }

    protected void AddFault(FaultKind kind, string address, int? times = null) => Backend.Faults.Add(new Fault(kind) { Address = address, Times = times });

    private static void LoadServices()
    {
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "farm");
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", AppId);
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
    }

    private sealed class RequestRecorder(BackendTest test) : DelegatingHandler(test.Backend.CreateHandler())
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var path = request.RequestUri!.AbsolutePath;
            if (!await IsTrackingRequest(request, cancellationToken))
            {
                test._requestedPaths.Enqueue(path);
            }

            await test.DelayRequest(path).WaitAsync(cancellationToken);
            return await base.SendAsync(request, cancellationToken);
        }

        /// <summary>Tracking asks for its own settings whenever it begins, beside all else.</summary>
        private static async Task<bool> IsTrackingRequest(HttpRequestMessage request, CancellationToken cancellationToken) =>
            request.RequestUri!.Query.Contains("auto_collected_events", StringComparison.Ordinal)
            || (request.Content != null
                && (await request.Content.ReadAsStringAsync(cancellationToken)).Contains("auto_collected_events", StringComparison.Ordinal));
    }
}
