using Publisher.Tests.Kernel;
using Quenza.Core.Net;
using Quenza.Core.NexoUtil;

namespace Publisher.Tests.Net;

/// <summary>A web client whose requests the test answers.</summary>
public abstract class WebClientTestBase : PublisherTestBase
{
    protected const string TestUrl = "https://farm.example/barn";

    protected WebClientTestBase()
    {
        Dispatcher = new NexoThreadDispatcher();
        Client = CreateClient(new NetSettings.Builder().Build());
        Client.OnRequestStarted += (sender, args) => RecordEvent("started", sender, args);
        Client.OnSuccess += (sender, args) => RecordEvent("success", sender, args);
        Client.OnError += (sender, args) => RecordEvent("error", sender, args);
    }

    protected NexoThreadDispatcher Dispatcher { get; }

    protected NexoWebClient Client { get; }

    /// <summary>All attempts so far.</summary>
    protected List<FakeWebRequestProxy> Attempts { get; } = [];

    protected FakeWebRequestProxy LastAttempt => Attempts[^1];

    /// <summary>What the client told its subscribers.</summary>
    protected List<string> Events { get; } = [];

    protected NexoWebClient CreateClient(NetSettings settings) => new(settings, Dispatcher)
    {
        CreateNexoWebRequestProxy = () =>
        {
            Attempts.Add(new FakeWebRequestProxy());
            return LastAttempt;
        },
    };

    protected WebRequestBase CreateGetRequest(string url = TestUrl) => Client.CreateRequest(WebMethod.Get, url, null)!;

    /// <summary>Lets the frame come in which the answer is seen.</summary>
    protected void Respond(int status, string? text = null, string? failure = null)
    {
        LastAttempt.Complete(status, text, failure);
        Host.RunFrames();
    }

    private void RecordEvent(string name, object? sender, WebRequestEventArgs args)
    {
        if (sender == Client && (args.Result == null) == (name == "started"))
        {
            Events.Add(name);
        }
    }
}
