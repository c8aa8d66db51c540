using System.Globalization;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <content>Validates and sends the request, repeats failed attempts, and reports the result.</content>
public partial class NexoWebRequest
{
    /// <summary>Sends the request. Can be called from any thread. The request itself runs on the main thread.</summary>
    public override Task<WebResult> Send()
    {
        if (MainThread.IsCurrent || _threadDispatcher == null)
        {
            return SendOnMainThread();
        }

        var turn = new TaskCompletionSource<Task<WebResult>>();
        void Refuse() => turn.TrySetResult(Task.FromResult(CreateCancellation()));
        if (!_threadDispatcher.TryInvoke(() => turn.TrySetResult(SendOnMainThread()), Refuse))
        {
            Refuse();
        }

        return turn.Task.SynchronousUnwrap();
    }

    private static string FormatSeconds(TimeSpan time) => time.TotalSeconds.ToString(CultureInfo.InvariantCulture);

    private async Task<WebResult> SendOnMainThread()
    {
        var checks = new MultiPreconditions();
        checks.False(_disposed, "disposed");
        checks.False(_isSent, "sent");
        checks.NotNullOrEmpty(Url, "No URL specified for web request.");
        if (!checks.IsSuccessful)
        {
            return CreateFailure(WebError.UnknownError, checks.ErrorMessage);
        }

        Log<NexoWebRequest>.Trace("Sending HTTP request.");
        _isSent = true;
        _rewriteHook?.Invoke(this);
        _sentTime = TimeUtil.CurrentTime;
        string address;
        try
        {
            address = new Uri(Url, UriKind.Absolute).AbsoluteUri;
        }
        catch (Exception e) when (e is UriFormatException or ArgumentNullException)
        {
            return CreateFailure(WebError.UnknownError, $"The URL given was not valid: {Url}.  Exception: {e}");
        }

        Events.RaiseStarted(this);
        return await SendWithRetries(address).ConfigureAwait(true);
    }

    private async Task<WebResult> SendWithRetries(string address)
    {
        for (var retries = _maxRetries; !_disposed; retries--)
        {
            var attempt = _currentAttempt = CreateAttempt(address);
            if (IsTimeoutReached(out var left))
            {
                Log<NexoWebRequest>.Info("Request timed out before it could be sent: {0}", LoggedUrl);
                return CreateTimeoutFailure();
            }

            attempt.RequestTimeout = (int)Math.Ceiling(left.TotalSeconds);
            attempt.ProgressTimeout = (float)ProgressTimeoutTimeSpan.TotalSeconds;
            var run = attempt.Run();
            await run.End();
            if (!HasRetryableNetworkError(attempt, run))
            {
                return Complete(GetAttemptResult(attempt, run), attempt);
            }

            ReportNetworkError(attempt, retries);
            if (retries <= 0 && !_disposed)
            {
                return Complete(FailAfterRetries(attempt), null);
            }

            attempt.Dispose();
            _currentAttempt = null;
        }

        return CreateCancellation();
    }

    private NexoWebRequestWrapper CreateAttempt(string address) =>
        new(address, Method, Headers, Bytes, _createNexoWebRequestProxy) { HoldCompletion = _holdCompletion };

    /// <summary>Whether the time of the whole request is over, and what is left of it; zero where there is no limit.</summary>
    private bool IsTimeoutReached(out TimeSpan left)
    {
        left = TimeoutTimeSpan;
        if (TimeoutExcludesPreparationTasks || TimeoutTimeSpan == TimeSpan.Zero)
        {
            return false;
        }

        // A clock that was set back must not give a request more time than it had.
        left -= TimeSpan.FromTicks(Math.Max(0, AgeTimeSpan.Ticks));
        return left <= TimeSpan.Zero;
    }

    /// <summary>Returns whether an attempt failed because of a network error that may be temporary.</summary>
    private static bool HasRetryableNetworkError(NexoWebRequestWrapper attempt, Task<bool> run) =>
        run.IsCompletedSuccessfully
        && run.Result
        && !attempt.IsWebRequestTimedOut()
        && IsRetryableLowLevelNetworkError(attempt.Error, attempt.RequestError);

    private void ReportNetworkError(NexoWebRequestWrapper attempt, int retries)
    {
        Log<NexoWebRequest>.Info("Detected low-level network error, retries left: {0}", retries);
        OnInternalWebError.SafeInvoke(
            Log<NexoWebRequest>.Instance, this, new InternalWebErrorEventArgs(this, attempt.Error, retries > 0));
    }

    private WebResult GetAttemptResult(NexoWebRequestWrapper attempt, Task<bool> run)
    {
        if (run.IsCanceled)
        {
            return CreateCancellation();
        }

        if (attempt.IsWebRequestTimedOut())
        {
            Log<NexoWebRequest>.Info("Request timed out: {0}", LoggedUrl);
            return CreateTimeoutFailure();
        }

        if (run.IsFaulted)
        {
            Log<NexoWebRequest>.Warn(run.FirstError(), "Request could not be watched: {0}", LoggedUrl);
            return CreateFailure(WebError.UnknownError, run.FirstError().Message);
        }

        if (run.Result)
        {
            var result = GetResult(attempt);
            Log<NexoWebRequest>.Trace("Request to {0} finished, result: {1}", LoggedUrl, result);
            return result;
        }

        var limit = FormatSeconds(ProgressTimeoutTimeSpan);
        Log<NexoWebRequest>.Info("Request made no progress for {0} seconds and timed out: {1}", limit, LoggedUrl);
        return CreateFailure(WebError.ProgressTimeout, $"Request made no progress for {limit} seconds and timed out.");
    }

    private WebResult FailAfterRetries(NexoWebRequestWrapper attempt)
    {
        var message = $"Gave up retrying after low-level network error: {attempt.Error}";
        Log<NexoWebRequest>.Warn("{0}", message);
        return CreateFailure(GetWebError(attempt), message);
    }

    private WebResult CreateTimeoutFailure() => CreateFailure(WebError.Timeout, $"Request timed out after {FormatSeconds(TimeoutTimeSpan)} seconds.");

    private WebResult CreateCancellation()
    {
        Log<NexoWebRequest>.Info("Request canceled for: {0}", LoggedUrl);
        return CreateFailure(WebError.Canceled, "Request canceled.");
    }

    private WebResult CreateFailure(WebError error, string message) => new(this, null, true, error, message);

    /// <summary>Disposes the attempt, raises the event for the result, and returns the result.</summary>
    private WebResult Complete(WebResult result, NexoWebRequestWrapper? attempt)
    {
        if (attempt != null)
        {
            attempt.Dispose();
            _currentAttempt = null;
        }

        Events.RaiseCompleted(this, result);
        return result;
    }
}
