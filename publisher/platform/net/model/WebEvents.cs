using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>The events of a web request or web client. Exceptions in subscribers are logged and have no other effect.</summary>
internal sealed class WebEvents
{
    public event EventHandler<WebRequestEventArgs>? Started;

    public event EventHandler<WebRequestEventArgs>? Failed;

    public event EventHandler<WebRequestEventArgs>? Succeeded;

    private static LoggerBase Log => Log<WebClientBase>.Instance;

    public void RaiseStarted(WebRequestBase request) => Started.SafeInvoke(Log, request, new WebRequestEventArgs(result: null, request));

    /// <summary>Raises <see cref="Succeeded"/> or <see cref="Failed"/>, depending on the result.</summary>
    public void RaiseCompleted(WebRequestBase request, WebResult result) =>
        (result.PeekSuccessful ? Succeeded : Failed).SafeInvoke(Log, request, new WebRequestEventArgs(result, request));

    /// <summary>Makes the client raise its own event for each event of the request. Each event is forwarded only once.</summary>
    public void Forward(WebRequestBase request, WebClientBase client)
    {
        request.OnError += OnError;
        request.OnSuccess += OnSuccess;
        request.OnRequestStarted += OnStarted;

        void OnError(object? sender, WebRequestEventArgs args)
        {
            request.OnError -= OnError;
            Failed.SafeInvoke(Log, client, args);
        }

        void OnSuccess(object? sender, WebRequestEventArgs args)
        {
            request.OnSuccess -= OnSuccess;
            Succeeded.SafeInvoke(Log, client, args);
        }

        void OnStarted(object? sender, WebRequestEventArgs args)
        {
            request.OnRequestStarted -= OnStarted;
            Started.SafeInvoke(Log, client, args);
        }
    }

    public void Clear()
    {
        Started = null;
        Failed = null;
        Succeeded = null;
    }
}
