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

/// <summary>Base class for tests of the studio's services, using the embedded backend. Records all requests.</summary>
public abstract class BackendTest : NetworkTest
{
    protected const string AppId = "5120347";

    /// <summary>The HTTP status with which the backend refuses requests, unless a fault has another one.</summary>
    protected const int DefaultFaultStatus = 503;

    private readonly ConcurrentQueue<string> _requestedPaths = new();

    static BackendTest()
    {
        Environment.SetEnvironmentVariable("ORCHADO_PROXY_SECRET", "the proxy-secret");
        Environment.SetEnvironmentVariable("ORCHADO_PROXY_TRIAL_SECRET", "the proxy-trial-secret");
    }

    protected BackendTest()
    {
        Backend = new BackendState(
            new BackendSettings { AppIds = [AppId], Clock = Clock.Source, GetSecret = static name => $"the {name}", HasDeveloperAccess = true });
        SharedHttp.Handler = new RequestRecorder(this);
        LoadServices();
    }

    protected BackendState Backend { get; }

    /// <summary>
    /// Returns the paths of the requests since the last call, in order, and removes them from the list. Requests of the tracking service
    /// are left out.
    /// </summary>
    protected string[] TakeRequestedPaths()
    {
        // Dequeue one by one, because new requests may arrive in the meantime.
        var paths = new List<string>();
        while (_requestedPaths.TryDequeue(out var path))
        {
            paths.Add(path);
        }

        return [.. paths];
    }

    /// <summary>
    /// Receives the path of each request and returns a task. The request reaches the backend only when this task has completed.
    /// </summary>
    protected Func<string, Task> DelayRequest { get; set; } = static _ => Task.CompletedTask;

    public override void Dispose()
    {
        base.Dispose();
        Backend.Dispose();
    }

    /// <summary>Holds back all requests with the given path until <see cref="HeldRequests.Release"/> is called.</summary>
    protected HeldRequests HoldRequests(string path)
    {
        var heldRequests = new HeldRequests();
        DelayRequest = requestedPath =>
            requestedPath.EndsWith(path, StringComparison.Ordinal) ? heldRequests.Hold() : Task.CompletedTask;
        return heldRequests;
    }

    /// <summary>Waits until a request with the given path has been sent. Removes all requests up to then from the list.</summary>
    protected void WaitForRequest(string path) => WaitFor(() => TakeRequestedPaths().Contains(path));

    /// <summary>Closes the files of the publisher's services, as if the program were exiting.</summary>
    internal static void ShutDownPublisherServices()
    {
        if (ServiceLocator.Instance.HasService<IQdkService>())
        {
            GetService<IQdkService>().Qdk?.Dispose();
            SceneObject.Find(QdkServiceConsts.ControllerName)?.DestroyNow();
        }
    }

    protected static T GetService<T>() => ServiceLocator.Instance.GetService<T>();

    /// <summary>Restarts all services, as if the program had been restarted. Stored data is kept.</summary>
    protected void RestartGame()
    {
        ShutDownPublisherServices();
        ServiceLocator.Instance.Destroy();
        LoadServices();
    }

    protected void AddFault(FaultKind kind, string address, int? times = null) =>
        Backend.Faults.Add(new Fault(kind) { Address = address, Times = times });

    private static void LoadServices()
    {
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "farm");
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", AppId);
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
    }

    /// <summary>Requests that have been sent but do not reach the backend yet.</summary>
    protected sealed class HeldRequests
    {
        private readonly TaskCompletionSource _release = new();

        /// <summary>Whether at least one request has been sent.</summary>
        public bool IsAnySent { get; private set; }

        public void Release() => _release.SetResult();

        internal Task Hold()
        {
            IsAnySent = true;
            return _release.Task;
        }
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

        /// <summary>
        /// Returns whether the tracking service sent the request. This service requests its own settings whenever it starts, independently
        /// of the tested code.
        /// </summary>
        private static async Task<bool> IsTrackingRequest(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            const string eventListKey = "auto_collected_events";
            var body = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellationToken);
            return request.RequestUri!.Query.Contains(eventListKey, StringComparison.Ordinal)
                || body.Contains(eventListKey, StringComparison.Ordinal);
        }
    }
}
