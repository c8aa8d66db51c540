using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <content>Updates the status from the results of web requests. Measures the duration of one request at a time.</content>
public abstract partial class NetStatusCommon
{
    private float _slowRequestTime;
    private bool _isTimingRequest;
    private bool _wasLastRequestSlow;

    public override bool IsLagging => !IsDisposed && (_wasLastRequestSlow || (_isTimingRequest && IsRequestSlow));

    private bool IsRequestSlow => TimeUtil.CurrentTime >= _slowRequestTime;

    public override void NotifyRequestStarted(TimeSpan timeout)
    {
        if (IsDisposed)
        {
            return;
        }

        Log<NetStatusCommon>.Trace("Network request started at {0}.", TimeUtil.CurrentDateTime());
        if (!_isTimingRequest)
        {
            _isTimingRequest = true;
            _slowRequestTime = TimeUtil.CurrentTime + (Settings.LagSignalThresholdFraction * (float)timeout.TotalSeconds);
        }
    }

    public override void NotifyRequestSuccess() => HandleRequestSuccess(null);

    public override void NotifyRequestSuccess(WebRequestEventArgs args) => HandleRequestSuccess(args.Request?.Url);

    public override void NotifyRequestError()
    {
        if (IsDisposed)
        {
            return;
        }

        Log<NetStatusCommon>.Trace("Network request unsuccessful, going offline.");
        IsOnline = false;
        _isTimingRequest = false;
        _wasLastRequestSlow = false;
    }

    private void HandleRequestSuccess(string? url)
    {
        if (IsDisposed)
        {
            return;
        }

        Log<NetStatusCommon>.Trace("Network request successful.");

        // Requests for local files say nothing about the connection.
        if (url?.StartsWith("file://", StringComparison.Ordinal) != true)
        {
            IsOnline = true;
        }

        _wasLastRequestSlow = IsRequestSlow;
        _isTimingRequest = false;
    }
}
