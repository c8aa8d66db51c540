using Nexo;

namespace Outside.Firebase;

/// <summary>Measures nothing. It remembers what it was told, and in which order.</summary>
public sealed class SimulatedFirebase : IFirebase
{
    private readonly List<string> _calls = [];

    public FirebaseApp DefaultInstance { get; } = new("[DEFAULT]");

    /// <summary>What the device is found to have.</summary>
    public FirebaseDependencyStatus Status { get; set; }

    /// <summary>What was asked of it, the first call first.</summary>
    public IReadOnlyList<string> Calls => _calls;

    public async Task<FirebaseDependencyStatus> CheckAndFixDependencies()
    {
        Note("Looked for its dependencies");
        await Task.Yield();
        return Status;
    }

    public void SetConsent(IReadOnlyDictionary<FirebaseConsentType, FirebaseConsentStatus> consent) =>
        Note("Consent: " + string.Join(", ", consent.Select(static type => $"{type.Key} {type.Value}")));

    private void Note(string call)
    {
        _calls.Add(call);
        EngineConsole.Log($"Practice Firebase: {call}");
    }
}
