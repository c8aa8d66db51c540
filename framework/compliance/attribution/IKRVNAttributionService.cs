using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Reports game events to the attribution providers. Must be used on the main thread.</summary>
public interface IKRVNAttributionService : IService
{
    /// <summary>Intended to be raised after a game event has been reported to an attribution provider. Currently never raised.</summary>
    event Action<string>? OnApplicationAttributionSignalSent;

    bool IsFirstInstallSession { get; }

    /// <summary>Returns the time at which the game was first installed, in seconds since 1970, or -1 if it is unknown.</summary>
    long GetFirstInstallTimestamp();

    /// <summary>Sets the value that a provider reports for an event. Does nothing if the event already has a value.</summary>
    void RegisterAttributionEvent(string providerId, string? eventKey, object? defaultEventValue);

    void SendAttributionEvent(string eventKey, IDictionary<string, object>? parameters);
}
