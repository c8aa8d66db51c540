namespace Quenza.Core.Net;

/// <summary>Base class that implements the events of web clients.</summary>
public abstract class WebClientCommon : WebClientBase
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
