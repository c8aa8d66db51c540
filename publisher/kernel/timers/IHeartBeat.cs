namespace Quenza.Core.Util;

/// <summary>
/// Raises an event periodically. Subscribers can be added and removed on any thread, even while the event is being raised.
/// </summary>
public interface IHeartBeat : IDisposable
{
    event Action HeartBeat;
}

public interface IHeartBeatFactory
{
    /// <summary>Creates and starts a heartbeat whose subscribers are called through the dispatcher.</summary>
    /// <param name="delay">The time between two heartbeats.</param>
    IHeartBeat CreateTimerHeartBeat(ThreadDispatcherBase threadDispatcher, TimeSpan delay);
}
