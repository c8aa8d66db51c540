/*
 * Gives derived tests a client whose attempts are FakeProxy objects. A test creates a request with
 * Get, sends it and then calls Answer, which completes the latest attempt and runs a frame.
 * Attempts grows by one for each retry, so repeated calls answer successive attempts.
 */
using Publisher.Tests.Kernel;
using Quenza.Core.Net;
using Quenza.Core.NexoUtil;

namespace Publisher.Tests.Net;

/// <summary>A web client whose requests the test answers.</summary>
public abstract class NetTest : KernelTest
{
    protected const string Address = "https://farm.example/barn";

    protected NetTest()
    {
        // Must come before the client, because CreateClient passes the dispatcher on.
        Dispatcher = new NexoThreadDispatcher();
        Client = CreateClient(new NetSettings.Builder().Build());
        Client.OnRequestStarted += (sender, args) => Note("started", sender, args);
        Client.OnSuccess += (sender, args) => Note("success", sender, args);
        Client.OnError += (sender, args) => Note("error", sender, args);
    }

    protected NexoThreadDispatcher Dispatcher { get; }

    protected NexoWebClient Client { get; }

    /// <summary>All attempts so far.</summary>
    protected List<FakeProxy> Attempts { get; } = [];

    /// <summary>
    /// Throws while there is no attempt yet.
    /// </summary>
    protected FakeProxy Last => Attempts[^1];

    /// <summary>What the client told its subscribers.</summary>
    protected List<string> Events { get; } = [];

    /// <summary>
    /// Clients made here share Attempts, but only Client reports to Events.
    /// </summary>
    protected NexoWebClient CreateClient(NetSettings settings) => new(settings, Dispatcher)
    {
        CreateNexoWebRequestProxy = () =>
        {
            Attempts.Add(new FakeProxy());
            return Last;
        },
    };

    protected WebRequestBase Get(string url = Address) => Client.CreateRequest(WebMethod.Get, url, null)!;

    /// <summary>Lets the frame come in which the answer is seen.</summary>
    protected void Answer(int status, string? text = null, string? failure = null)
    {
        Last.Answer(status, text, failure);
        Host.RunFrames();
    }

    private void Note(string name, object? sender, WebRequestEventArgs args)
    {
        // A started event must carry no result and the others must carry one. An event that breaks
        // this, or has another sender, is left out, so a test that compares Events fails.
        if (sender == Client && (args.Result == null) == (name == "started"))
        {
            Events.Add(name);
        }
    }
}
