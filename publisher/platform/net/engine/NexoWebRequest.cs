using System.Globalization;
using System.Text;
using Nexo;
using Quenza.Core.Util;

namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <summary>A web request sent by the engine. It is retried if the connection fails.</summary>
public partial class NexoWebRequest : WebRequestCommon
{
    private const string FormContentType = "application/x-www-form-urlencoded";

    private readonly Action<WebRequestBase>? _rewriteHook;
    private readonly ThreadDispatcherBase? _threadDispatcher;
    private readonly Func<INexoWebRequestProxy>? _createNexoWebRequestProxy;
    private readonly int _maxRetries;
    private NexoWebRequestWrapper? _currentAttempt;
    private float _sentTime;
    private bool _holdCompletion;
    private bool _isSent;
    private bool _disposed;

    public NexoWebRequest(
        Action<WebRequestBase>? rewriteHook,
        NetSettings settings,
        ThreadDispatcherBase? threadDispatcher,
        Func<INexoWebRequestProxy>? createProxy)
    {
        _rewriteHook = rewriteHook;
        _threadDispatcher = threadDispatcher;
        _createNexoWebRequestProxy = createProxy;
        _maxRetries = settings.MaxInternalErrorRetries;
        TimeoutTimeSpan = settings.DefaultTimeoutTimeSpan;
        ProgressTimeoutTimeSpan = settings.DefaultProgressTimeoutTimeSpan;
    }

    /// <summary>Raised for each failed connection.</summary>
    public event EventHandler<InternalWebErrorEventArgs>? OnInternalWebError;

    public override string Url { get; set; } = "";

    public override WebMethod Method { get; set; }

    public override Dictionary<string, string> Headers { get; } = [];

    public override TimeSpan AgeTimeSpan => TimeSpan.FromSeconds(TimeUtil.CurrentTime - _sentTime);

    public override TimeSpan TimeoutTimeSpan { get; set; }

    public override TimeSpan ProgressTimeoutTimeSpan { get; set; }

    public override bool TimeoutExcludesPreparationTasks { get; set; }

    public override byte[]? Bytes { get; set; }

    public override string? Text
    {
        get => _disposed || Bytes == null ? null : Encoding.UTF8.GetString(Bytes);
        set
        {
            if (!_disposed)
            {
                Bytes = value == null ? null : Encoding.UTF8.GetBytes(value);
            }
        }
    }

    public override bool HoldCompletion
    {
        get => !_disposed && _holdCompletion;
        set
        {
            if (_disposed)
            {
                return;
            }

            _holdCompletion = value;
            if (_currentAttempt != null)
            {
                _currentAttempt.HoldCompletion = value;
            }
        }
    }

    public override float Progress => WrappedRequest?.DownloadProgress ?? 0;

    public override float UploadProgress => WrappedRequest?.UploadProgress ?? 0;

    /// <summary>The current attempt, or null if there is none.</summary>
    /// <remarks>
    /// Normally, this property is null again after an attempt has ended. If the connection failed and no retry was left, or if the request
    /// timed out before the attempt was sent, the last attempt remains until the request is disposed.
    /// </remarks>
    public NexoWebRequestWrapper? WrappedRequest => _disposed ? null : _currentAttempt;

    /// <inheritdoc cref="WrappedRequest"/>
    public NexoWebRequestWrapper? WebRequest => WrappedRequest;

    private string MaskedUrl => SecretMask.MaskUrl(Url);

    public override bool HasSent() => !_disposed && _isSent;

    /// <summary>Returns a description for the log. Secrets are masked, and only the length of an encoded body is included.</summary>
    public override string ToString()
    {
        var text = new StringBuilder();
        text.Append(CultureInfo.InvariantCulture, $"{Method} {MaskedUrl}{DescribeBody()}\n");
        foreach (var (name, value) in Headers)
        {
            text.Append(CultureInfo.InvariantCulture, $"request.header: {name} = {SecretMask.MaskValue(name, value)}\n");
        }

        return text.ToString();
    }

    /// <summary>Cancels the request if it is being sent.</summary>
    protected override void Dispose(bool disposing)
    {
        if (disposing && !_disposed)
        {
            _disposed = true;
            _currentAttempt?.Dispose();
            Events.Clear();
            OnInternalWebError = null;
        }
    }

    private string DescribeBody()
    {
        if (Bytes == null)
        {
            return "";
        }

        if (Headers.ContainsKey("Content-Encoding"))
        {
            return $"  Encoded Payload: {Bytes.Length} bytes";
        }

        var text = Encoding.UTF8.GetString(Bytes);
        var isForm = Headers.GetValueOrDefault("Content-Type")?.StartsWith(FormContentType, StringComparison.OrdinalIgnoreCase) == true;
        var loggedText = isForm ? SecretMask.MaskForm(text) : BodyMasker.MaskSecrets(text);
        return $"  Payload: {loggedText}";
    }
}
