using Publisher.Tests.Kernel;
using Quenza.Core.Net;
using Quenza.Core.NexoUtil;

namespace Publisher.Tests.Net;

/// <summary>Provides a web client whose responses the test controls.</summary>
public abstract class WebClientTestBase : PublisherTestBase
{
    protected const string TestUrl = "https://farm.example/barn";
    protected const int DefaultTimeoutSeconds = 15;

    /// <summary>The value by which the engine reports that the device uses a mobile network.</summary>
    protected const int MobileNetwork = 1;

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

    /// <summary>All requests that were sent, including retries.</summary>
    protected List<FakeWebRequestProxy> Attempts { get; } = [];

    protected FakeWebRequestProxy LastAttempt => Attempts[^1];

    /// <summary>The names of the events that the client has raised.</summary>
    protected List<string> Events { get; } = [];

    protected NexoWebClient CreateClient(NetSettings settings) => new(settings, Dispatcher)
    {
        CreateNexoWebRequestProxy = () =>
        {
            Attempts.Add(new FakeWebRequestProxy());
            return LastAttempt;
        },
    };

    protected WebRequestBase CreateGetRequest(string url = TestUrl) => Client.CreateRequest(WebMethod.Get, url, payload: null)!;

    /// <summary>Completes the last request, and runs the frame in which the client processes the response.</summary>
    protected void Respond(int status, string? text = null, string? errorMessage = null)
    {
        LastAttempt.Complete(status, text, errorMessage);
        Host.RunFrames();
    }

    private void RecordEvent(string name, object? sender, WebRequestEventArgs args)
    {
        // Only a started request has no result yet.
        var hasExpectedResult = (args.Result == null) == (name == "started");
        if (sender == Client && hasExpectedResult)
        {
            Events.Add(name);
        }
    }
}
