namespace Quenza.Core.Net;

/// <summary>Base class that implements the events of web requests.</summary>
public abstract class WebRequestCommon : WebRequestBase
{
    public override event EventHandler<WebRequestEventArgs>? OnRequestStarted
    {
        add => Events.Started += value;
        remove => Events.Started -= value;
    }

    public override event EventHandler<WebRequestEventArgs>? OnError
    {
        add => Events.Failed += value;
        remove => Events.Failed -= value;
    }

    public override event EventHandler<WebRequestEventArgs>? OnSuccess
    {
        add => Events.Succeeded += value;
        remove => Events.Succeeded -= value;
    }

    private protected WebEvents Events { get; } = new();
}
