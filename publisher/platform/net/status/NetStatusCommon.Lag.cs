using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <content>Updates the status from the results of web requests. Measures the duration of one request at a time.</content>
public abstract partial class NetStatusCommon
{
    private float _lagTime;
    private bool _checkingRequest;
    private bool _lagging;

    public override bool IsLagging => !IsDisposed && (_lagging || (_checkingRequest && IsLate));

    private bool IsLate => TimeUtil.CurrentTime >= _lagTime;

    public override void NotifyRequestStarted(TimeSpan timeout)
    {
        if (IsDisposed)
        {
            return;
        }

        Log<NetStatusCommon>.Trace("Network request started at {0}.", TimeUtil.CurrentDateTime());
        if (!_checkingRequest)
        {
            _checkingRequest = true;
            _lagTime = TimeUtil.CurrentTime + (Settings.LagSignalThresholdFraction * (float)timeout.TotalSeconds);
        }
    }

    public override void NotifyRequestSuccess() => FinishRequest(null);

    public override void NotifyRequestSuccess(WebRequestEventArgs args) => FinishRequest(args.Request?.Url);

    public override void NotifyRequestError()
    {
        if (IsDisposed)
        {
            return;
        }

        Log<NetStatusCommon>.Trace("Network request unsuccessful, going offline.");
        IsOnline = false;
        _checkingRequest = _lagging = false;
    }

    private void FinishRequest(string? url)
    {
        if (IsDisposed)
        {
            return;
        }

        Log<NetStatusCommon>.Trace("Network request successful.");
        if (url?.StartsWith("file://", StringComparison.Ordinal) != true)
        {
            IsOnline = true;
        }

        _checkingRequest = false;
        _lagging = IsLate;
    }
}
