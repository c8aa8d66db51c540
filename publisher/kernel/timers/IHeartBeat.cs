namespace Quenza.Core.Util;

/// <summary>Raises an event again and again. Subscribers may come and go on any thread, also during a beat.</summary>
public interface IHeartBeat : IDisposable
{
    event Action HeartBeat;
}

public interface IHeartBeatFactory
{
    /// <summary>Makes a beat that has already begun; its subscribers run through the dispatcher.</summary>
    IHeartBeat CreateTimerHeartBeat(ThreadDispatcherBase threadDispatcher, TimeSpan delay);
}
