using System.Text;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>A request that is not sent. Its owner sets the result.</summary>
public class WebRequestManual : WebRequestCommon
{
    private TaskCompletionSource<WebResult>? _completion;
    private WebResult? _result;
    private float _sentTime;
    private bool _disposed;

    public WebRequestManual(WebMethod method, string url, byte[]? bytes)
    {
        Method = method;
        Url = url;
        Bytes = bytes;
        Text = bytes == null ? null : Encoding.UTF8.GetString(bytes);
    }

    public override string Url { get; set; }

    public override WebMethod Method { get; set; }

    public override Dictionary<string, string> Headers { get; } = [];

    public override TimeSpan AgeTimeSpan => TimeSpan.FromSeconds(TimeUtil.CurrentTime - _sentTime);

    public override TimeSpan TimeoutTimeSpan { get; set; }

    public override TimeSpan ProgressTimeoutTimeSpan { get; set; }

    public override bool TimeoutExcludesPreparationTasks { get; set; }

    public override byte[]? Bytes { get; set; }

    /// <summary>The body as text. Changing it does not change <see cref="Bytes"/>.</summary>
    public override string? Text { get; set; }

    public override bool HoldCompletion { get; set; }

    public override float Progress => _completion?.Task.IsCompleted == true ? 1 : 0;

    public override float UploadProgress => HasSent() ? 1 : 0;

    public override bool HasSent() => _completion != null;

    public override Task<WebResult> Send()
    {
        _completion = new TaskCompletionSource<WebResult>();
        var completionTask = _completion.Task;
        completionTask.ContinueWhenEnded(() => Events.RaiseCompleted(this, completionTask.Result));
        Events.RaiseStarted(this);
        _sentTime = TimeUtil.CurrentTime;

        // The result may have been set before the request was sent.
        Complete(_result);
        return completionTask;
    }

    public void SetSuccess(IWebResponse response)
    {
        _result = new WebResult(this, response);
        Complete(_result);
    }

    public void SetError(bool isRetryable, WebError error, string message)
    {
        _result = new WebResult(this, response: null, isRetryable, error, message);
        Complete(_result);
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing && !_disposed)
        {
            _disposed = true;
            SetError(isRetryable: false, WebError.Canceled, "disposing");
        }
    }

    private void Complete(WebResult? result)
    {
        if (result != null)
        {
            _completion?.TrySetResult(result);
        }
    }
}
