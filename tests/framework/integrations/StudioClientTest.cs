/*
 * Prepares an embedded backend and the services that the studio's web clients depend on. The
 * constructor creates the backend, directs the shared HTTP handler to it, and registers the common
 * services, with analytics replaced by a recorder. Derived constructors run afterwards and can
 * load their clients at once. By default requests stay within the process, and a test can switch
 * to a real connection before it sends any.
 */
using System.Net;
using Backend;
using Backend.Host;
using Framework.Tests.Analytics;
using Framework.Tests.Network;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;

namespace Framework.Tests.Integrations;

/// <summary>Base class for tests of the studio's web service clients, using the embedded backend.</summary>
public abstract class StudioClientTest : NetworkTest
{
    /// <summary>
    /// Stays null unless a test calls ConnectOverNetwork.
    /// </summary>
    private BackendServer? _server;

    protected StudioClientTest()
    {
        // The backend shares its clock and its source of secrets with the tests, so times and
        // secrets agree on both sides.
        Backend = new BackendState(
            new BackendSettings { Clock = Clock.Source, AppIds = ["5120347"], GetSecret = Secrets.Get, HasDeveloperAccess = true });
        SharedHttp.Handler = Backend.CreateHandler();
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IAnalyticsService), () => new RecordingAnalytics(TrackedEvents)));
    }

    protected BackendState Backend { get; }

    /// <summary>The tracked analytics events, each as its name and its values.</summary>
    protected List<string> TrackedEvents { get; } = [];

    /// <summary>
    /// Asks the registered user service at each access, so it can be used only after the
    /// constructor of this class.
    /// </summary>
    protected static string PlayerId => ServiceLocator.Instance.GetService<IUserService>().GetUserId();

    public override void Dispose()
    {
        // The server uses the backend, so it must stop before the backend is disposed. The wait is
        // needed because Dispose cannot be asynchronous.
        _server?.DisposeAsync().AsTask().Wait();
        base.Dispose();
        Backend.Dispose();
    }

    /// <summary>Makes all further requests use a real network connection to the backend.</summary>
    protected void ConnectOverNetwork()
    {
        // Blocks until the server has started, because its address is needed in the next line.
        // Call this at most once in a test, since Dispose stops only the server stored here.
        _server = BackendServer.Start(Backend).Result;
        SharedHttp.Handler = new RemoteBackendHandler(_server.Address, new SocketsHttpHandler());
    }

    /// <summary>Responds to each request with the same status and body.</summary>
    protected sealed class FixedResponseHandler(HttpStatusCode status, string responseBody) : HttpMessageHandler
    {
        /// <summary>
        /// Creates a new response for each request, because a caller may dispose the one it has
        /// received.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage(status) { Content = new StringContent(responseBody), RequestMessage = request });
    }

    private sealed class RecordingAnalytics(List<string> events) : FakeAnalytics
    {
        /// <summary>
        /// Joins only the values, not their keys. Without a payload, the entry is the name followed
        /// by a space.
        /// </summary>
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            events.Add($"{name} {string.Join(' ', (payload ?? new Dictionary<string, string?>()).Values)}");
    }
}
