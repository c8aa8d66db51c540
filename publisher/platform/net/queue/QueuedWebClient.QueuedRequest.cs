/*
 * Lets a web request wait in the queue of QueuedWebClient and gives its caller one task for the
 * outcome. Send hands a RequestQueueItem to the client, whose pump later calls DoActualSend; that
 * sends the wrapped request, copies its result into the completion source and reports back through
 * Complete, which disposes the request. Fail and Dispose complete the same task early, and
 * whichever outcome arrives first wins. A queue item can also hold a plain callback, which is told
 * whether its turn has come or the queue has discarded it.
 */
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

public partial class QueuedWebClient
{
    /// <summary>A request that waits in the queue before it is sent. The queue disposes it afterwards.</summary>
    public class QueuedRequest : WebRequestCommon
    {
        private readonly QueuedWebClient _webClient = null!;
        /// <summary>
        /// Completed from DoActualSend, Fail or Dispose with TrySetResult, so later outcomes are
        /// ignored instead of throwing. Continuations can run inside that call, so the flags must
        /// be up to date before it.
        /// </summary>
        private readonly TaskCompletionSource<WebResult> _completion = new();
        /// <summary>
        /// True from just before the request enters the queue. It goes back to false only if the
        /// queue was full.
        /// </summary>
        private bool _isScheduled;
        private bool _hasFailed;
        private bool _disposed;

        public QueuedRequest(QueuedWebClient webClient, WebRequestBase request)
        {
            // The & operator evaluates both conditions, so that each violation is logged.
            if (Preconditions.NotNull(request, "request") & Preconditions.NotNull(webClient, "webClient"))
            {
                // The fields and event handlers are set only when both arguments pass the check.
                _webClient = webClient;
                WrappedRequest = request;
                request.OnRequestStarted += OnStarted;
                request.OnSuccess += OnCompleted;
                request.OnError += OnCompleted;
            }
        }

        /// <summary>The underlying request, which the queue sends.</summary>
        public WebRequestBase WrappedRequest { get; } = null!;

        /// <summary>
        /// This property and those below keep no copy. They read and write the wrapped request, so
        /// a change made while the request waits applies to what is sent later.
        /// </summary>
        public override string Url
        {
            get => WrappedRequest.Url;
            set => WrappedRequest.Url = value;
        }

        public override WebMethod Method
        {
            get => WrappedRequest.Method;
            set => WrappedRequest.Method = value;
        }

        public override Dictionary<string, string> Headers => WrappedRequest.Headers;

        public override Dictionary<string, string>? Parameters
        {
            get => WrappedRequest.Parameters;
            set => WrappedRequest.Parameters = value;
        }

        public override TimeSpan AgeTimeSpan => WrappedRequest.AgeTimeSpan;

        public override TimeSpan TimeoutTimeSpan
        {
            get => WrappedRequest.TimeoutTimeSpan;
            set => WrappedRequest.TimeoutTimeSpan = value;
        }

        public override TimeSpan ProgressTimeoutTimeSpan
        {
            get => WrappedRequest.ProgressTimeoutTimeSpan;
            set => WrappedRequest.ProgressTimeoutTimeSpan = value;
        }

        public override bool TimeoutExcludesPreparationTasks
        {
            get => WrappedRequest.TimeoutExcludesPreparationTasks;
            set => WrappedRequest.TimeoutExcludesPreparationTasks = value;
        }

        public override byte[]? Bytes
        {
            get => WrappedRequest.Bytes;
            set => WrappedRequest.Bytes = value;
        }

        public override string? Text
        {
            get => WrappedRequest.Text;
            set => WrappedRequest.Text = value;
        }

        public override bool HoldCompletion
        {
            get => WrappedRequest.HoldCompletion;
            set => WrappedRequest.HoldCompletion = value;
        }

        public override float Progress => WrappedRequest.Progress;

        public override float UploadProgress => WrappedRequest.UploadProgress;

        /// <summary>
        /// Calling Send on this object does not change the answer by itself, because this class
        /// sends the wrapped request only in DoActualSend. Fail relies on this to recognise a
        /// request that is still waiting.
        /// </summary>
        public override bool HasSent() => WrappedRequest.HasSent();

        /// <summary>Adds the request to the queue.</summary>
        public override Task<WebResult> Send()
        {
            // Misuse is reported as a finished task with a failed result, so callers need no
            // exception handling here.
            if (_disposed)
            {
                return Task.FromResult(CreateFailure(WebError.UnknownError, "QueuedRequest is disposed"));
            }

            // Fail has already completed this task, so the caller gets the original reason. This
            // check comes before the one for a second attempt, which would hide that reason.
            if (_hasFailed)
            {
                return _completion.Task;
            }

            // A second attempt to send the request must not complete the first one.
            var unsentCheck = Preconditions.False(_isScheduled, "sent");
            if (!unsentCheck)
            {
                return Task.FromResult(CreateFailure(WebError.UnknownError, unsentCheck.ErrorMessage!));
            }

            Log<QueuedWebClient>.Info(
                "Scheduling request to: {0} with {1} items in the queue.", SecretMask.MaskUrl(Url), _webClient._requestQueue.Count);

            // Set the flag before the call, because scheduling can send the request immediately.
            _isScheduled = true;
            // With 256 items waiting, Schedule returns false, the flag is cleared and Send may be
            // tried again later. The completion source stays pending in that case, which is why
            // the failure is returned in a task of its own.
            _isScheduled = _webClient.Schedule(new RequestQueueItem(this));
            return _isScheduled ? _completion.Task : Task.FromResult(CreateFailure(WebError.UnknownError, "QueuedRequest is overflown"));
        }

        /// <summary>Makes the request fail if it has not been sent yet.</summary>
        public void Fail(string reason)
        {
            if (_disposed)
            {
                return;
            }

            Log<QueuedWebClient>.Info(
                "Marking request to {0} with a failure for reason: {1}", SecretMask.MaskUrl(Url), reason);
            // Once the wrapped request has been sent, its real result must complete the task, so
            // the call then only writes the log entry.
            if (!HasSent())
            {
                _hasFailed = true;
                _completion.TrySetResult(CreateFailure(WebError.UnknownError, reason));
            }
        }

        public override string? ToString() => WrappedRequest.ToString();

        /// <summary>
        /// The queue counts the request as active before this call. Every path must therefore lead
        /// to one Complete call, which lowers the count, or the request would occupy a slot for
        /// good.
        /// </summary>
        internal void DoActualSend()
        {
            if (_hasFailed)
            {
                Log<QueuedWebClient>.Info(
                    "Attempting to actually send a queued request after it was already marked as failed.  Completing and continuing.");
            }

            if (_disposed || _hasFailed)
            {
                // Nothing is sent, but the slot is released and the queue moves on to the next
                // item.
                _webClient.Complete(this);
                return;
            }

            // Complete has to come after the result is passed on, because it disposes this
            // request. Dispose would otherwise finish the pending task as cancelled and the real
            // result would be lost.
            WrappedRequest.Send()
                .CallbackOrForwardErrors(_completion, endedTask => ConvertResult(endedTask.Result))
                .ContinueWhenEnded(() => _webClient.Complete(this));
        }

        /// <summary>Completes the request as cancelled if it is still pending.</summary>
        protected override void Dispose(bool disposing)
        {
            if (_disposed)
            {
                return;
            }

            // Set first, so that a nested call during the steps below returns at once.
            _disposed = true;
            if (disposing)
            {
                // The handlers are removed before the wrapped request is disposed, so an event
                // raised by that disposal is not passed on.
                WrappedRequest.OnRequestStarted -= OnStarted;
                WrappedRequest.OnSuccess -= OnCompleted;
                WrappedRequest.OnError -= OnCompleted;
                WrappedRequest.Dispose();
                // Has no effect after a normal completion, when the task already holds its result.
                // Otherwise it releases callers that still wait.
                _completion.TrySetResult(CreateFailure(WebError.Canceled, "Request canceled."));
            }
        }

        private void OnStarted(object? sender, WebRequestEventArgs args) => Events.RaiseStarted(this);

        /// <summary>
        /// Handles both success and error of the wrapped request. Subscribers receive this request
        /// and a converted result, so they never have to deal with the wrapped one.
        /// </summary>
        private void OnCompleted(object? sender, WebRequestEventArgs args) =>
            Events.RaiseCompleted(this, ResultHelper.DropErrors(ConvertResult(args.Result!))!);

        /// <summary>
        /// Failures that originate here have no response and count as retryable, whereas
        /// ConvertResult keeps the retry flag of the wrapped result.
        /// </summary>
        private WebResult CreateFailure(WebError error, string message) => new(this, response: null, isRetryable: true, error, message);

        /// <summary>Returns a result that refers to this request instead of the wrapped one.</summary>
        private WebResult ConvertResult(WebResult result)
        {
            if (result is { PeekSuccessful: false, ErrorInfo: { } info })
            {
                // Copies every detail of the failure, so that only the request it refers to
                // changes.
                return new WebResult(
                    this, result.Response, result.IsRetryable, info.Error.ErrorType, info.ExplicitMessage, info.InnerError, info.Exception);
            }

            return new WebResult(this, result.Response);
        }
    }

    /// <summary>A request or a callback in the queue.</summary>
    public class RequestQueueItem
    {
        /// <summary>
        /// Each constructor sets either the callback or the request, so one of the two fields is
        /// null.
        /// </summary>
        private readonly DelayedWebRequest? _callback;
        private QueuedRequest? _request;

        public RequestQueueItem(QueuedRequest request) => _request = request;

        public RequestQueueItem(DelayedWebRequest requestFunc) => _callback = requestFunc;

        /// <summary>Returns the request to send. If the item is a callback, calls it and returns null.</summary>
        public QueuedRequest? GetRequestOrRun()
        {
            // Does nothing for an item that holds a request. For a callback the null returned
            // below tells the pump that no slot was taken.
            RunCallback(hasFailed: false);
            return _request;
        }

        public void FailRequest(string message)
        {
            RunCallback(hasFailed: true);
            // Fail must precede Dispose, so that the caller sees the given message and not the
            // general cancellation message.
            _request?.Fail(message);
            _request?.Dispose();
            _request = null;
        }

        /// <summary>Calls the callback, if there is one. Catches exceptions, so that they do not block the queue.</summary>
        private void RunCallback(bool hasFailed)
        {
            try
            {
                _callback?.Invoke(hasFailed);
            }
            catch (Exception e)
            {
                Log<QueuedWebClient>.Error(e, "Encountered exception in a delayed request.");
            }
        }
    }
}
