/*
 * Gives derived tests a service client that runs on the web client and dispatcher of the base
 * class. The constructor creates the settings before the client that needs them. Tests then read
 * the sent body through SentText, and use RunUntil if a request depends on work in other threads.
 */
using System.IO.Compression;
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

    /// <summary>The body of the last request, unpacked.</summary>
    protected string? SentText
    {
        get
        {
            if (Last.Sent is not { } body)
            {
                return null;
            }

            Stream stream = new MemoryStream(body);
            // The presence of the header decides, not its value, so any encoded body is read as
            // gzip.
            using var text = new StreamReader(
                Last.Headers.ContainsKey("Content-Encoding") ? new GZipStream(stream, CompressionMode.Decompress) : stream);
            return text.ReadToEnd();
        }
    }

    public override void Dispose()
    {
        // The service client uses the web client of the base class, so it is disposed first.
        Services.Dispose();
        base.Dispose();
    }

    /// <summary>Runs frames while workers do their part.</summary>
    protected void RunUntil(Func<bool> isDone) => Assert.True(SpinWait.SpinUntil(
        () =>
        {
            Host.RunFrames();
            return isDone();
        },
        Patience));

    /// <summary>
    /// A null token gives a session that has no token at all. Otherwise the token never expires by
    /// time.
    /// </summary>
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
