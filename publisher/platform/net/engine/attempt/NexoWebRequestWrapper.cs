using System.Collections;
using System.Text;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Net.Profiling;
using Quenza.Core.Tasks;

namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <summary>One attempt to send a request, polled once per frame. Responses can be faked. Must be used on the main thread.</summary>
public sealed class NexoWebRequestWrapper : IDisposable
{
    private readonly INexoWebRequestProxy _webRequest;
    private TaskCompletionSource<bool>? _earlyCompletion;
    private string? _fakeText;
    private string? _fakeError;
    private bool _isTimeoutFaked;
    private IReadOnlyDictionary<string, string>? _fakeResponseHeaders;
    private float _lastProgressChangeTime = Time.RealTime;
    private float _lastProgress;
    private bool _disposed;

    public NexoWebRequestWrapper(
        string url,
        WebMethod method,
        IReadOnlyDictionary<string, string> headers,
        byte[]? bytesToUpload,
        Func<INexoWebRequestProxy>? createProxy)
    {
        Url = url;
        _webRequest = createProxy?.Invoke() ?? NexoWebRequestProxy.CreateProxy();
        _webRequest.InitializeNexoWebRequestProxy(url, method.ToString().ToUpperInvariant());
        if (bytesToUpload is { Length: > 0 })
        {
            _webRequest.uploadHandler = new UploadBuffer(bytesToUpload);
        }

        _webRequest.downloadHandler = new DownloadBuffer();
        foreach (var (name, value) in headers)
        {
            _webRequest.SetRequestHeader(name, value);
        }
    }

    public string Url { get; }

    /// <summary>Whether to treat a finished request as still running, to test slow servers.</summary>
    public bool HoldCompletion { get; set; }

    /// <summary>The number of seconds without progress after which the request is aborted, or 0 for no limit.</summary>
    public float ProgressTimeout { get; set; }

    /// <summary>Replaces the measured progress in tests. If null, the measured progress is reported.</summary>
    public float? FakeProgress { get; set; }

    public int ResponseCode => IsUsable() ? (int)_webRequest.responseCode : 0;

    public IReadOnlyDictionary<string, string>? ResponseHeaders =>
        IsUsable() ? _fakeResponseHeaders ?? _webRequest.GetResponseHeaders() : null;

    public string? Error => IsUsable() ? _fakeError ?? _webRequest.error : null;

    public string? DownloadedText => IsUsable() ? _fakeText ?? _webRequest.downloadHandler?.Text : null;

    public byte[]? DownloadedBytes
    {
        get
        {
            if (!IsUsable())
            {
                return null;
            }

            return _fakeText != null ? Encoding.UTF8.GetBytes(_fakeText) : _webRequest.downloadHandler?.Bytes;
        }
    }

    public NexoWebRequestError RequestError => IsUsable() ? _webRequest.requestError : NexoWebRequestError.Unknown;

    public float DownloadProgress => IsUsable() ? _webRequest.downloadProgress : 0;

    public float UploadProgress => IsUsable() ? _webRequest.uploadProgress : 0;

    /// <summary>The engine's timeout in whole seconds, or 0 for no timeout.</summary>
    public int RequestTimeout
    {
        get => IsUsable() ? _webRequest.timeout : 0;
        set
        {
            if (IsUsable())
            {
                _webRequest.timeout = value;
            }
        }
    }

    /// <summary>Returns the sum of the upload and download progress, from 0 to 2.</summary>
    public float GetProgress() => FakeProgress ?? (_webRequest.downloadProgress + _webRequest.uploadProgress);

    public bool IsWebRequestTimedOut() => _isTimeoutFaked || (!_disposed && _webRequest.IsTimedOut);

    public bool IsWebRequestProgressTimedOut() => ProgressTimeout != 0 && Time.RealTime - _lastProgressChangeTime > ProgressTimeout;

    /// <summary>Sends the request. Returns true if it was completed, or false if it was aborted.</summary>
    /// <remarks>The task is cancelled if this object is disposed while the request is running.</remarks>
    public async Task<bool> Run()
    {
        if (!IsUsable())
        {
            return false;
        }

        _earlyCompletion = new TaskCompletionSource<bool>();
        var polling = NexoTaskUtil.RunNexoCoroutine(SendAndPoll());
        await TaskUtil.WhenAny(_earlyCompletion.Task, polling).SuppressThrowing();
        if (_earlyCompletion.Task.IsCompleted)
        {
            // This object has been disposed, or the response has been faked.
            return await _earlyCompletion.Task.ConfigureAwait(true);
        }

        await polling.ConfigureAwait(true);
        return _webRequest.isDone && !HoldCompletion;
    }

    /// <summary>Completes the request as if the server had sent this response.</summary>
    public void FakeResponse(string? error, IReadOnlyDictionary<string, string>? responseHeaders, string? text)
    {
        if (!_disposed)
        {
            _fakeError = error;
            _fakeResponseHeaders = responseHeaders;
            _fakeText = text;
            _earlyCompletion?.TrySetResult(true);
        }
    }

    /// <summary>Aborts the request as if its timeout had elapsed.</summary>
    public void FakeTimeout() => _isTimeoutFaked = true;

    public void Dispose()
    {
        if (!_disposed)
        {
            _disposed = true;
            _webRequest.Dispose();
            _earlyCompletion?.TrySetCanceled();
        }
    }

    private PreconditionsResult IsUsable() => Preconditions.False(_disposed, "disposed");

    private IEnumerator SendAndPoll()
    {
        NetworkProfiler.RegisterNetworkOutgoingTransfer(Url, (ulong)(_webRequest.uploadHandler?.Bytes.Length ?? 0));
        _webRequest.Send();
        do
        {
            // Even a fast response is not reported until a later frame, so that the caller can continue first.
            yield return null;
            if (_disposed)
            {
                yield break;
            }

            UpdateProgress();
        }
        while (!IsComplete());
    }

    private bool IsComplete() =>
        IsWebRequestTimedOut() || IsWebRequestProgressTimedOut() || (_webRequest.isDone && !HoldCompletion);

    private void UpdateProgress()
    {
        var progress = GetProgress();
        if (progress != _lastProgress)
        {
            _lastProgress = progress;
            _lastProgressChangeTime = Time.RealTime;
        }
    }
}
