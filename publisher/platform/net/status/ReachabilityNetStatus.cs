using System.Globalization;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Determines whether the device is online from the device's own report.</summary>
public class ReachabilityNetStatus : NetStatusCommon
{
    private const int NotReachable = 0;
    private const int ThroughCarrier = 1;

    private readonly Func<int> _internetReachabilityFunc = static () => NotReachable;
    private int _reachability;
    private bool _monitoring;

    /// <param name="internetReachabilityFunc">Returns 0 for no network, 1 for the mobile network or 2 for a local network.</param>
    public ReachabilityNetStatus(Func<int> internetReachabilityFunc, NetSettings settings, ThreadDispatcherBase threadDispatcher)
        : base(settings, threadDispatcher)
    {
        if (Preconditions.NotNull(internetReachabilityFunc, "internetReachabilityFunc"))
        {
            _internetReachabilityFunc = internetReachabilityFunc;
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
            var before = _reachability;
            _reachability = value;
            IsOnline = value != NotReachable;
            if (value != before)
            {
                RaiseChange(value);
            }
        }
    }

    public override Task ActiveCheck()
    {
        Reachability = _internetReachabilityFunc();
        return Task.CompletedTask;
    }

    /// <summary>Returns whether the device is online. Checks the device first, unless periodic checks are running.</summary>
    public bool GetLatestOnlineStatus()
    {
        if (!IsDisposed && !_monitoring)
        {
            IsOnline = _internetReachabilityFunc() != NotReachable;
        }

        return IsOnline;
    }

    public override void StartPeriodicCheck()
    {
        if (!IsDisposed && !_monitoring)
        {
            _monitoring = true;
            base.StartPeriodicCheck();
        }
    }

    public override void StopPeriodicCheck()
    {
        if (_monitoring)
        {
            _monitoring = false;
            base.StopPeriodicCheck();
        }
    }

    private void RaiseChange(int reachability)
    {
        var (change, subscribers) = reachability switch
        {
            NotReachable => ("Lost reachability", LostReachability),
            ThroughCarrier => ("Gained carrier data net", GainedCarrierDataNet),
            _ => ("Gained local area net", GainedLocalAreaNet),
        };
        if (subscribers != null)
        {
            Log<ReachabilityNetStatus>.Trace(string.Create(CultureInfo.InvariantCulture, $"Firing event=({change})"));
            subscribers.SafeInvoke(Log<ReachabilityNetStatus>.Instance, this, EventArgs.Empty);
        }
    }
}
