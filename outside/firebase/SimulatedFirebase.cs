using Nexo;

namespace Outside.Firebase;

/// <summary>Simulates the Firebase SDK. It only records the calls that it receives.</summary>
public sealed class SimulatedFirebase : IFirebase
{
    private readonly List<string> _calls = [];

    public FirebaseApp DefaultInstance { get; } = new("[DEFAULT]");

    /// <summary>The simulated result of <see cref="CheckAndFixDependencies"/>.</summary>
    public FirebaseDependencyStatus DependencyStatus { get; set; }

    /// <summary>Descriptions of the calls that the program has made to the SDK, oldest first.</summary>
    public IReadOnlyList<string> Calls => _calls;

    public async Task<FirebaseDependencyStatus> CheckAndFixDependencies()
    {
        RecordCall("Checked the dependencies");
        await Task.Yield();
        return DependencyStatus;
    }

    public void SetConsent(IReadOnlyDictionary<FirebaseConsentType, FirebaseConsentStatus> consent) =>
        RecordCall("Consent: " + string.Join(", ", consent.Select(static type => $"{type.Key} {type.Value}")));

    private void RecordCall(string call)
    {
        _calls.Add(call);
        EngineConsole.Log($"Simulated Firebase: {call}");
    }
}
