using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Says when this installation began, and tells the attribution providers of milestones. Main thread only.</summary>
public interface IKRVNAttributionService : IService
{
    /// <summary>For signals that were sent; no provider tells of any so far.</summary>
    event Action<string>? OnApplicationAttributionSignalSent;

    bool IsFirstInstallSession { get; }

    /// <summary>When the app was first installed, in seconds since 1970, or -1.</summary>
    long GetFirstInstallTimestamp();

    /// <summary>Gives a milestone its value at one provider. The first value stays.</summary>
    void RegisterAttributionEvent(string providerId, string? eventKey, object? defaultEventValue);

    void SendAttributionEvent(string eventKey, IDictionary<string, object>? parameters);
}
