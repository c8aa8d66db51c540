/*
 * Keeps the online state current from two sources. The web client's events are sorted into
 * started, succeeded and failed requests and passed to the base class, while ActiveCheck sends a
 * test request of its own and sets the state directly. Disposal reports offline first and then
 * detaches from the web client, which stays open.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Determines whether the device is online, based on the results of a web client's requests.</summary>
public class NetStatus : NetStatusCommon
{
    private readonly WebClientBase? _webClient;
    private readonly string _testConnectUrl = "";

    public NetStatus(WebClientBase webClient, ThreadDispatcherBase threadDispatcher, NetSettings settings)
        : base(settings, threadDispatcher)
    {
        // Without a web client no events arrive, and CanConnect returns false because its
        // exception is caught.
        if (!Preconditions.NotNull(webClient, "webClient") || !Preconditions.NotNull(threadDispatcher, "threadDispatcher"))
        {
            return;
        }

        _webClient = webClient;
        webClient.OnError += OnError;
        webClient.OnSuccess += OnSuccess;
        webClient.OnRequestStarted += OnStarted;
        // Built once, so a later change of the host in the settings does not affect this object.
        _testConnectUrl = GetTestUrl(Settings);
    }

    /// <summary>Whether connection checks report the device as offline even if it is online.</summary>
    public bool ForceFailPeriodicCheck { get; set; }

    /// <summary>Checks whether the publisher's host can be reached, and updates <see cref="NetStatusBase.IsOnline"/>.</summary>
    public override async Task ActiveCheck()
    {
        Log<NetStatus>.Trace("Started active check");
        if (IsDisposed)
        {
            LogDisposed();
            return;
        }

        var isOnline = await CanConnect().ConfigureAwait(true);
        // The object can be disposed while the request is running, so the check is repeated and a
        // late result is dropped.
        if (IsDisposed)
        {
            LogDisposed();
            return;
        }

        // The test request is sent even when failure is forced. A reachable host then gives true
        // && !true, which is offline.
        IsOnline = isOnline && !ForceFailPeriodicCheck;
        Log<NetStatus>.Debug("Active check finished, IsOnline: {0}", IsOnline);
    }

    /// <summary>
    /// Host names are case-insensitive, so upper case reaches the same host. A null host leaves
    /// that part empty instead of throwing.
    /// </summary>
    internal static string GetTestUrl(NetSettings settings) => $"https://{settings.ActiveCheckUrl?.ToUpperInvariant()}/";

    protected override void Dispose(bool disposing)
    {
        if (IsDisposed)
        {
            return;
        }

        // Subscribers must be notified first, because the property no longer changes after the disposal.
        IsOnline = false;
        base.Dispose(disposing);
        if (disposing && _webClient != null)
        {
            // Otherwise the web client would keep this object alive and go on reporting to it.
            _webClient.OnError -= OnError;
            _webClient.OnSuccess -= OnSuccess;
            _webClient.OnRequestStarted -= OnStarted;
        }
    }

    /// <summary>
    /// Separates failures to reach a server from errors that a server returned. The message is
    /// needed because some cases are recognised only by IsServerUnreachable.
    /// </summary>
    private static bool IsConnectionError(WebError error, string? message) =>
        error is WebError.SslError or WebError.ProgressTimeout or WebError.Timeout or WebError.NoDns or WebError.NoInternet
        || error.IsServerUnreachable(message);

    private async Task<bool> CanConnect()
    {
        try
        {
            // CreateRequest can return null, for example from a disposed queue client. The next
            // line then throws, and the catch block reports offline.
            using var request = _webClient!.CreateRequest(_testConnectUrl, parameters: null)!;
            request.Method = WebMethod.Get;
            request.TimeoutTimeSpan = Settings.ActiveCheckTimeoutTimeSpan;
            var result = await request.Send().ConfigureAwait(true);
            // Both conditions must hold: a successful result and one of the two statuses. A
            // missing response matches neither status and counts as offline.
            return result.IsSuccessful && result.Response?.HtmlStatus is HtmlStatus.Ok or HtmlStatus.Empty;
        }
        catch (Exception e)
        {
            Log<NetStatus>.Debug(e, "TestConnect thrown an exception: ");
            return false;
        }
    }

    private void OnStarted(object? sender, WebRequestEventArgs args) => NotifyRequestStarted(args.Request.TimeoutTimeSpan);

    private void OnSuccess(object? sender, WebRequestEventArgs args) => NotifyRequestSuccess(args);

    private void OnError(object? sender, WebRequestEventArgs args)
    {
        // A timeout, for example, takes this branch. A result without error details takes the
        // other one.
        if (args.Result is { IsSuccessful: false, ErrorInfo: { } info } && IsConnectionError(info.Error.ErrorType, info.Message))
        {
            NotifyRequestError();
        }
        else
        {
            // A response with an error status proves that the device is online.
            NotifyRequestSuccess(args);
        }
    }

    private void LogDisposed() => Log<NetStatus>.Debug("NetStatus is disposed, IsOnline: {0}", IsOnline);
}
