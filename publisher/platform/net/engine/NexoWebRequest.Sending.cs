/*
 * Carries a request from Send to its WebResult. Send moves the work to the main thread, where
 * SendOnMainThread validates the request, runs the rewrite hook and starts the clock for the time
 * limit. SendWithRetries then creates one wrapper per attempt and repeats it while the connection
 * fails for a temporary reason and retries are left. The running attempt is kept in
 * _currentAttempt, through which progress is read and Dispose can stop it, and _disposed ends the
 * loop. Failures detected here are returned as results rather than thrown.
 */
using System.Globalization;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <content>Validates and sends the request, retries failed attempts, and reports the result.</content>
public partial class NexoWebRequest
{
    /// <summary>Sends the request. Can be called from any thread, but the request itself runs on the main thread.</summary>
    public override Task<WebResult> Send()
    {
        if (MainThread.IsCurrent || _threadDispatcher == null)
        {
            return SendOnMainThread();
        }

        // The outer task completes as soon as the main thread has started the request, and its
        // result is the task of the request itself. TrySetResult lets the first outcome win if
        // Cancel is called as well.
        var startedRequest = new TaskCompletionSource<Task<WebResult>>();
        if (!_threadDispatcher.TryInvoke(() => startedRequest.TrySetResult(SendOnMainThread()), onDropped: Cancel))
        {
            Cancel();
        }

        return startedRequest.Task.SynchronousUnwrap();

        void Cancel() => startedRequest.TrySetResult(Task.FromResult(CreateCancellationFailure()));
    }

    /// <summary>
    /// The invariant culture gives 2.5 seconds as "2.5" in every locale.
    /// </summary>
    private static string FormatSeconds(TimeSpan time) => time.TotalSeconds.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// A request can be sent only once, and a second call returns a failure. Failures returned
    /// before RaiseStarted raise neither the started nor the completed event.
    /// </summary>
    private async Task<WebResult> SendOnMainThread()
    {
        var preconditions = new MultiPreconditions();
        preconditions.False(_disposed, "disposed");
        preconditions.False(_isSent, "sent");
        preconditions.NotNullOrEmpty(Url, "No URL specified for web request.");
        if (!preconditions.IsSuccessful)
        {
            return CreateFailure(WebError.UnknownError, preconditions.ErrorMessage);
        }

        Log<NexoWebRequest>.Trace("Sending HTTP request.");
        _isSent = true;
        // The hook runs before the URL is parsed, so it can still change it, and before the clock
        // starts, so its duration does not count towards the time limit.
        _rewriteHook?.Invoke(this);
        _sentTime = TimeUtil.CurrentTime;
        string absoluteUrl;
        try
        {
            absoluteUrl = new Uri(Url, UriKind.Absolute).AbsoluteUri;
        }
        catch (Exception e) when (e is UriFormatException or ArgumentNullException)
        {
            return CreateFailure(WebError.UnknownError, $"The URL given was not valid: {Url}.  Exception: {e}");
        }

        Events.RaiseStarted(this);
        return await SendWithRetries(absoluteUrl).ConfigureAwait(true);
    }

    private async Task<WebResult> SendWithRetries(string url)
    {
        // With two retries, the counter runs through 2, 1 and 0, which allows three attempts. Zero
        // retries still allow one.
        for (var remainingRetries = _maxRetries; !_disposed; remainingRetries--)
        {
            var attempt = CreateAttempt(url);
            _currentAttempt = attempt;
            if (IsTimeoutReached(out var remainingTime))
            {
                // Unlike the results of sent attempts, this one raises no event. The attempt is released when the request is disposed.
                Log<NexoWebRequest>.Info("Request timed out before it could be sent: {0}", MaskedUrl);
                return CreateTimeoutFailure();
            }

            // Rounding up matters because the engine takes whole seconds and treats 0 as no
            // timeout: 0.4 remaining seconds become 1. Without a limit, the remaining time is zero
            // and stays 0.
            attempt.RequestTimeout = (int)Math.Ceiling(remainingTime.TotalSeconds);
            attempt.ProgressTimeout = (float)ProgressTimeoutTimeSpan.TotalSeconds;
            var completion = attempt.Run();
            // The outcome is read from the state of the task afterwards, so a canceled or faulted
            // attempt must not throw here.
            await completion.SuppressThrowing();
            if (!HasRetryableNetworkError(attempt, completion))
            {
                // The result must be created before the attempt is disposed, because it is read
                // from the attempt.
                var result = GetAttemptResult(attempt, completion);
                attempt.Dispose();
                _currentAttempt = null;
                return Complete(result);
            }

            ReportNetworkError(attempt, remainingRetries);
            // A handler of OnInternalWebError may have disposed the request. The loop condition
            // then ends the request as canceled.
            if (remainingRetries <= 0 && !_disposed)
            {
                // The last attempt is released when the request is disposed.
                return Complete(FailAfterRetries(attempt));
            }

            attempt.Dispose();
            _currentAttempt = null;
        }

        return CreateCancellationFailure();
    }

    /// <summary>
    /// Method, headers and body are read again for each attempt, but the URL stays the one parsed
    /// at the start.
    /// </summary>
    private NexoWebRequestWrapper CreateAttempt(string url) =>
        new(url, Method, Headers, Bytes, _createNexoWebRequestProxy) { HoldCompletion = _holdCompletion };

    /// <summary>Returns whether the time limit for the whole request has been reached.</summary>
    /// <param name="remainingTime">The remaining time, or zero if there is no limit.</param>
    private bool IsTimeoutReached(out TimeSpan remainingTime)
    {
        remainingTime = TimeoutTimeSpan;
        // If preparation is excluded, the remaining time stays the full limit, so each attempt
        // gets all of it.
        if (TimeoutExcludesPreparationTasks || TimeoutTimeSpan == TimeSpan.Zero)
        {
            return false;
        }

        // The age is negative if the clock was set back, which must not extend the time limit.
        var elapsedTime = TimeSpan.FromTicks(Math.Max(0, AgeTimeSpan.Ticks));
        // Retries share one limit: after 12 of 30 seconds, the next attempt gets 18. Exactly zero
        // counts as reached, since it would otherwise be passed on as no timeout.
        remainingTime -= elapsedTime;
        return remainingTime <= TimeSpan.Zero;
    }

    /// <summary>Returns whether an attempt failed because of a potentially temporary network error.</summary>
    private static bool HasRetryableNetworkError(NexoWebRequestWrapper attempt, Task<bool> completion) =>
        completion.IsCompletedSuccessfully
        && completion.Result
        && !attempt.IsWebRequestTimedOut()
        && IsRetryableLowLevelNetworkError(attempt.Error, attempt.RequestError);

    /// <summary>
    /// WillRetry reflects only the retries left. The time limit or a disposal can still prevent the
    /// next attempt.
    /// </summary>
    private void ReportNetworkError(NexoWebRequestWrapper attempt, int remainingRetries)
    {
        Log<NexoWebRequest>.Info("Detected low-level network error, retries left: {0}", remainingRetries);
        OnInternalWebError.SafeInvoke(
            Log<NexoWebRequest>.Instance, this, new InternalWebErrorEventArgs(this, attempt.Error, remainingRetries > 0));
    }

    /// <summary>
    /// Cancellation and faults must be ruled out before completion.Result is read, because it would
    /// throw. The timeout is checked before the fault, so an attempt with both is reported as timed
    /// out.
    /// </summary>
    private WebResult GetAttemptResult(NexoWebRequestWrapper attempt, Task<bool> completion)
    {
        if (completion.IsCanceled)
        {
            return CreateCancellationFailure();
        }

        if (attempt.IsWebRequestTimedOut())
        {
            Log<NexoWebRequest>.Info("Request timed out: {0}", MaskedUrl);
            return CreateTimeoutFailure();
        }

        if (completion.IsFaulted)
        {
            Log<NexoWebRequest>.Warn(completion.GetFirstException(), "Request could not be polled: {0}", MaskedUrl);
            return CreateFailure(WebError.UnknownError, completion.GetFirstException().Message);
        }

        // False means that the attempt was aborted because it made no progress.
        if (completion.Result)
        {
            var result = GetResult(attempt);
            Log<NexoWebRequest>.Trace("Request to {0} finished, result: {1}", MaskedUrl, result);
            return result;
        }

        var timeoutSeconds = FormatSeconds(ProgressTimeoutTimeSpan);
        Log<NexoWebRequest>.Info("Request made no progress for {0} seconds and timed out: {1}", timeoutSeconds, MaskedUrl);
        return CreateFailure(WebError.ProgressTimeout, $"Request made no progress for {timeoutSeconds} seconds and timed out.");
    }

    /// <summary>
    /// Only the error text is evaluated, so this result has no response.
    /// </summary>
    private WebResult FailAfterRetries(NexoWebRequestWrapper attempt)
    {
        var message = $"Gave up retrying after low-level network error: {attempt.Error}";
        Log<NexoWebRequest>.Warn("{0}", message);
        return CreateFailure(GetWebError(attempt), message);
    }

    private WebResult CreateTimeoutFailure() =>
        CreateFailure(WebError.Timeout, $"Request timed out after {FormatSeconds(TimeoutTimeSpan)} seconds.");

    private WebResult CreateCancellationFailure()
    {
        Log<NexoWebRequest>.Info("Request canceled for: {0}", MaskedUrl);
        return CreateFailure(WebError.Canceled, "Request canceled.");
    }

    /// <summary>
    /// These failures are marked as retryable, but the caller needs a new request for that, because
    /// each one can be sent only once.
    /// </summary>
    private WebResult CreateFailure(WebError error, string message) => new(this, response: null, isRetryable: true, error, message);

    /// <summary>Raises the event for a successful or failed request, and returns the result.</summary>
    private WebResult Complete(WebResult result)
    {
        Events.RaiseCompleted(this, result);
        return result;
    }
}
