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

/// <summary>A client of the studio before the studio's own servers.</summary>
public abstract class StudioClientTest : NetworkTest
{
    private BackendServer? _server;

    protected StudioClientTest()
    {
        World = new BackendState(new BackendSettings { Clock = Clock.Source, AppIds = ["5120347"], Secret = Secrets.Get, HasControls = true });
        WebGateway.Handler = World.CreateHandler();
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IAnalyticsService), () => new Ear(Events)));
    }

    protected BackendState World { get; }

    /// <summary>Events with their values.</summary>
    protected List<string> Events { get; } = [];

    protected static string Player => ServiceLocator.Instance.GetService<IUserService>().GetUserId();

    public override void Dispose()
    {
        _server?.DisposeAsync().AsTask().Wait();
        base.Dispose();
        World.Dispose();
    }

    /// <summary>Puts a real connection between the clients and the servers.</summary>
    protected void Connect()
    {
        _server = BackendServer.Start(World).Result;
        WebGateway.Handler = new RemoteBackendHandler(_server.Address, new SocketsHttpHandler());
    }

    /// <summary>Answers everybody with the same text.</summary>
    protected sealed class Fixed(HttpStatusCode status, string answer) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage(status) { Content = new StringContent(answer), RequestMessage = request });
    }

    private sealed class Ear(List<string> events) : QuietAnalytics
    {
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            events.Add($"{name} {string.Join(' ', (payload ?? new Dictionary<string, string?>()).Values)}");
    }
}
