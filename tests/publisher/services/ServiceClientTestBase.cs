using System.IO.Compression;
using Publisher.Tests.Net;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Publisher.Tests.Services;

/// <summary>Provides a service client whose responses the test controls.</summary>
public abstract class ServiceClientTestBase : WebClientTestBase
{
    protected const string BaseUrl = "https://api.quenza.example/";

    /// <summary>The path of a request whose path does not matter.</summary>
    protected const string TestPath = "barn/eggs";

    protected const string TestAppId = "77";
    protected const long TestPlayerId = 5;
    protected const string TestToken = "abc";

    protected ServiceClientTestBase()
    {
        Settings = new ServicesSettings.Builder { QuenzaAppId = TestAppId, ThreadDispatcher = Dispatcher }.Build();
        Services = new ServiceClient(Client, Settings, new DeviceInfoDefault());
    }

    protected ServicesSettings Settings { get; }

    protected ServiceClient Services { get; }

    /// <summary>The decompressed body of the last request, or null if it had none.</summary>
    protected string? LastRequestBody
    {
        get
        {
            if (LastAttempt.SentBody is not { } body)
            {
                return null;
            }

            var isCompressed = LastAttempt.Headers.ContainsKey("Content-Encoding");
            Stream stream = new MemoryStream(body);
            using var reader = new StreamReader(isCompressed ? new GZipStream(stream, CompressionMode.Decompress) : stream);
            return reader.ReadToEnd();
        }
    }

    public override void Dispose()
    {
        Services.Dispose();
        base.Dispose();
    }

    /// <summary>Runs frames until a condition is true, while other threads continue to work.</summary>
    protected void RunUntil(Func<bool> isDone) => Assert.True(SpinWait.SpinUntil(
        () =>
        {
            Host.RunFrames();
            return isDone();
        },
        WaitTimeout));

    /// <summary>Waits until a request without a response has timed out, which takes ten seconds.</summary>
    protected void WaitForTimeout() => Host.Run(10.1);

    protected static ServiceSession CreateSession(string? token = TestToken, long player = TestPlayerId)
    {
        var session = new ServiceSession(password: null, new Qid(player), Snid.Anonymous, new Snuid("s"));
        if (token != null)
        {
            session.SetToken(token, DateTime.MaxValue);
        }

        return session;
    }
}
