using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Called when a delayed request can be sent, or when the queue has discarded it.</summary>
/// <param name="failure">Whether the queue has discarded the request.</param>
public delegate void DelayedWebRequest(bool failure);

/// <summary>Queues web requests. Limits how many run simultaneously, and sends none while the device is offline.</summary>
/// <remarks>Must be used on the main thread.</remarks>
public partial class QueuedWebClient : WebClientCommon
{
    public const int MaxRequestQueueSize = 256;

    /// <summary>How long to wait before sending the requests that were added while the queue was being cleared.</summary>
    /// <remarks>Without this delay, such a request could complete inside the call that sends it.</remarks>
    private static readonly TimeSpan ResumeDelay = TimeSpan.FromMilliseconds(1);

    private readonly WebClientBase _wrappedClient = null!;
    private readonly NetStatusBase _netStatus = null!;
    private readonly NetSettings _settings = null!;
    private readonly ThreadDispatcherBase? _threadDispatcher;
    private Queue<RequestQueueItem> _requestQueue = new();
    private int _activeRequestCount;
    private bool _isWaitingForInternet;
    private bool _isPumpingQueue;
    private bool _disposed;

    public QueuedWebClient(
        WebClientBase wrappedClient, NetStatusBase netStatus, NetSettings settings, ThreadDispatcherBase? threadDispatcher)
    {
        // The & operator evaluates all conditions, so that each violation is logged.
        if (!(Preconditions.NotNull(netStatus, "netStatus")
            & Preconditions.NotNull(settings, "settings")
            & Preconditions.NotNull(wrappedClient, "wrappedClient")))
        {
            return;
        }

        if (netStatus is NetStatus)
        {
            Log<QueuedWebClient>.Info(
                "QueuedWebClient configured with the default NetStatus.  "
                + "Requests will only be sent if some other process sets NetStatus.IsOnline.");
        }

        _wrappedClient = wrappedClient;
        _netStatus = netStatus;
        _settings = settings;
        _threadDispatcher = threadDispatcher;
    }

    /// <summary>Whether a new request would be sent immediately.</summary>
    public bool IsClearAndOnline => _activeRequestCount < _settings.MaxConcurrentRequests && _netStatus.IsOnline;

    public override Action<WebRequestBase>? RewriteHook
    {
        get => _wrappedClient.RewriteHook;
        set => _wrappedClient.RewriteHook = value;
    }

    public override bool HoldCompletion { get; set; }

    public override WebRequestBase? CreateRequest(string url, Dictionary<string, string>? parameters) =>
        Preconditions.False(_disposed, "disposed") ? CreateQueuedRequest(_wrappedClient.CreateRequest(url, parameters)) : null;

    public override WebRequestBase? CreateRequest(WebMethod method, string url, byte[]? payload) =>
        Preconditions.False(_disposed, "disposed") ? CreateQueuedRequest(_wrappedClient.CreateRequest(method, url, payload)) : null;

    /// <summary>Adds a callback to the queue. When it is the callback's turn, the queue calls it instead of sending a request.</summary>
    public void QueueDelayedRequest(DelayedWebRequest requestFunc)
    {
        if (Preconditions.False(_disposed, "disposed") & Preconditions.NotNull(requestFunc, "requestFunc"))
        {
            var method = requestFunc.Method;
            Log<QueuedWebClient>.Info(
                "Scheduling delayed request: {0}.{1} with {2} in the queue",
                method.DeclaringType?.FullName,
                method.Name,
                _requestQueue.Count);
            Schedule(new RequestQueueItem(requestFunc));
        }
    }

    protected override void Dispose(bool disposing)
    {
        if (!_disposed)
        {
            _disposed = true;
            if (disposing)
            {
                PurgeRequests("The QueuedWebClient is being disposed.");
            }
        }
    }

    private QueuedRequest? CreateQueuedRequest(WebRequestBase? request)
    {
        if (request == null)
        {
            return null;
        }

        request.HoldCompletion = HoldCompletion;
        var queuedRequest = new QueuedRequest(this, request);
        Events.Forward(queuedRequest, this);
        return queuedRequest;
    }

    /// <summary>Adds an item to the queue. Returns false if the queue is full.</summary>
    private bool Schedule(RequestQueueItem item)
    {
        var hasSpace = _requestQueue.Count < MaxRequestQueueSize;
        if (hasSpace)
        {
            _requestQueue.Enqueue(item);
        }

        PumpQueue();
        return hasSpace;
    }

    private void PumpQueue()
    {
        if (_isPumpingQueue)
        {
            return;
        }

        Log<QueuedWebClient>.Trace("Pumping queued web requests.");
        if (_netStatus.IsOnline)
        {
            SendQueuedRequests();
        }
        else if (!_isWaitingForInternet)
        {
            WaitForInternet();
        }
    }

    private void SendQueuedRequests()
    {
        _isPumpingQueue = true;
        try
        {
            while (IsClearAndOnline && _requestQueue.TryDequeue(out var item))
            {
                // If the item is a callback, GetRequestOrRun calls it and returns null.
                if (item.GetRequestOrRun() is { } request)
                {
                    _activeRequestCount++;
                    request.DoActualSend();
                }
            }
        }
        finally
        {
            _isPumpingQueue = false;
        }
    }

    private void WaitForInternet()
    {
        var timeout = _settings.WebQueueWaitForInternetTimeoutTimeSpan;
        if (timeout == TimeSpan.Zero)
        {
            Log<QueuedWebClient>.Warn("No Internet connection.  Purging all pending requests.");
            PurgeRequests("No Internet connection, failing immediately.");
            return;
        }

        _isWaitingForInternet = true;
        _netStatus.WaitUntilOnline().CallbackWithTimeout((_, _) => OnWaitForInternetEnded(timeout), timeout, _threadDispatcher);
    }

    private void OnWaitForInternetEnded(TimeSpan timeout)
    {
        _isWaitingForInternet = false;
        if (_netStatus.IsOnline)
        {
            PumpQueue();
            return;
        }

        Log<QueuedWebClient>.Warn(
            "No Internet connection available after {0} seconds.  Purging all pending requests.", timeout.TotalSeconds);
        PurgeRequests($"No Internet connection after {timeout}");
    }

    /// <summary>Fails all queued requests. Requests added in the meantime are sent in a later frame.</summary>
    private void PurgeRequests(string reason)
    {
        Log<QueuedWebClient>.Info("Purging all request for reason: {0}", reason);
        var purgedRequests = _requestQueue;
        _requestQueue = new Queue<RequestQueueItem>();

        // Callbacks of the purged requests can add new requests, which must not be sent before all old ones have been removed.
        _isPumpingQueue = true;
        try
        {
            while (purgedRequests.TryDequeue(out var item))
            {
                item.FailRequest($"Purging all web requests: {reason}");
            }
        }
        finally
        {
            _isPumpingQueue = false;
        }

        if (_requestQueue.Count > 0)
        {
            _threadDispatcher?.StartTimer(ResumeDelay, PumpQueue);
        }
    }

    private void Complete(QueuedRequest request)
    {
        Log<QueuedWebClient>.Trace("Request completed, {0} still queued.", _requestQueue.Count);
        _activeRequestCount--;
        request.Dispose();
        PumpQueue();
    }
}
