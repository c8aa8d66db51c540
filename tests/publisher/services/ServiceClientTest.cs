using System.Text;
using Publisher.Tests.Net;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Publisher.Tests.Services;

/// <summary>A service client whose requests the test answers.</summary>
public abstract class ServiceClientTest : NetTest
{
    protected const string Base = "https://api.quenza.example/";

    protected ServiceClientTest()
    {
        Settings = new ServicesSettings.Builder { QuenzaAppId = "77", ThreadDispatcher = Dispatcher }.Build();
        Services = new ServiceClient(Client, Settings, new DeviceInfoDefault());
    }

    protected ServicesSettings Settings { get; }

    protected ServiceClient Services { get; }

    protected string? SentText => Last.Sent == null ? null : Encoding.UTF8.GetString(Last.Sent);

    public override void Dispose()
    {
        Services.Dispose();
        base.Dispose();
    }

    protected static ServiceSession CreateSession(string? token = "abc", long player = 5)
    {
        var session = new ServiceSession(null, new Qid(player), Snid.Anonymous, new Snuid("s"));
        if (token != null)
        {
            session.SetToken(token, DateTime.MaxValue);
        }

        return session;
    }
}
