using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Determines whether the device is online, based on the network status that the device reports.</summary>
public class ReachabilityNetStatus : NetStatusCommon
{
    private const int NotReachable = 0;
    private const int CarrierNetwork = 1;

    private readonly Func<int> _getReachability = static () => NotReachable;
    private int _reachability;
    private bool _isMonitoring;

    /// <param name="internetReachabilityFunc">Returns 0 for no network, 1 for the mobile network or 2 for a local network.</param>
    public ReachabilityNetStatus(Func<int> internetReachabilityFunc, NetSettings settings, ThreadDispatcherBase threadDispatcher)
        : base(settings, threadDispatcher)
    {
        if (Preconditions.NotNull(internetReachabilityFunc, "internetReachabilityFunc"))
        {
            _getReachability = internetReachabilityFunc;
        }
    }

    public event EventHandler? LostReachability;

    public event EventHandler? GainedCarrierDataNet;

    public event EventHandler? GainedLocalAreaNet;

    public int Reachability
    {
        get => IsDisposed ? NotReachable : _reachability;
        set
        {
            if (IsDisposed)
            {
                return;
            }

            Log<ReachabilityNetStatus>.Trace("Set reachability: {0}", value);
            var previousReachability = _reachability;
            _reachability = value;
            IsOnline = value != NotReachable;
            if (value != previousReachability)
            {
                RaiseReachabilityEvent(value);
            }
        }
    }

    public override Task ActiveCheck()
    {
        Reachability = _getReachability();
        return Task.CompletedTask;
    }

    /// <summary>
    /// Returns whether the device is online. Checks the connection now, unless periodic checks already keep the status up to date.
    /// </summary>
    public bool GetLatestOnlineStatus()
    {
        if (!IsDisposed && !_isMonitoring)
        {
            IsOnline = _getReachability() != NotReachable;
        }

        return IsOnline;
    }

    public override void StartPeriodicCheck()
    {
        if (!IsDisposed && !_isMonitoring)
        {
            _isMonitoring = true;
            base.StartPeriodicCheck();
        }
    }

    public override void StopPeriodicCheck()
    {
        if (_isMonitoring)
        {
            _isMonitoring = false;
            base.StopPeriodicCheck();
        }
    }

    private void RaiseReachabilityEvent(int reachability)
    {
        var (changeDescription, subscribers) = reachability switch
        {
            NotReachable => ("Lost reachability", LostReachability),
            CarrierNetwork => ("Gained carrier data net", GainedCarrierDataNet),
            _ => ("Gained local area net", GainedLocalAreaNet),
        };
        if (subscribers != null)
        {
            Log<ReachabilityNetStatus>.Trace($"Firing event=({changeDescription})");
            subscribers.SafeInvoke(Log<ReachabilityNetStatus>.Instance, this, EventArgs.Empty);
        }
    }
}
