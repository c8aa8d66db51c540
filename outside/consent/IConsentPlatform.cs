namespace Outside.Consent;

/// <summary>With which account of the platform a program works.</summary>
/// <param name="RulesetId">Chooses among several settings by where the player is; none where there are no others.</param>
/// <param name="StatusBarColor">Of phones that have a status bar.</param>
public sealed record ConsentPlatformSettings(string SettingsId, string? RulesetId, string? StatusBarColor);

/// <summary>What the player has decided about one company.</summary>
/// <param name="TemplateId">By which the platform knows it.</param>
/// <param name="DataProcessor">Its name.</param>
/// <param name="IsEssential">Whether it works for the platform itself, so that nobody can refuse it.</param>
public sealed record ServiceConsent(string TemplateId, bool Status, string DataProcessor, bool IsEssential);

/// <param name="ShouldCollectConsent">Whether the player must be asked.</param>
public sealed record ConsentReadyStatus(bool ShouldCollectConsent, IReadOnlyList<ServiceConsent> Consents);

public enum ConsentInteraction
{
    AcceptAll,
    DenyAll,
    Granular,
}

/// <param name="Interaction">None when the player has left everything as it was.</param>
/// <param name="ControllerId">By which the platform knows the player.</param>
public sealed record ConsentResponse(IReadOnlyList<ServiceConsent> Consents, ConsentInteraction? Interaction, string ControllerId);

/// <summary>The decisions in the form that advertisers share.</summary>
/// <param name="Vendors">By the numbers of the companies.</param>
/// <param name="TCString">Empty until the player has decided.</param>
public sealed record TCFData(IReadOnlyDictionary<int, bool> Vendors, string TCString)
{
    /// <summary>Whether each company may use the player's data, by its name.</summary>
    public IReadOnlyDictionary<string, bool> Names { get; init; } = new Dictionary<string, bool>();
}

/// <summary>
/// Another company's platform that asks the player which companies may use his data, and keeps his decisions. All of the program
/// shares one. Main thread only.
/// </summary>
public interface IConsentPlatform
{
    bool IsInitialized { get; }

    /// <summary>Gets the platform ready. One of the two hears of it in a later frame, if the platform answers at all.</summary>
    void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError);

    /// <summary>Takes over the decisions of a player who is known already.</summary>
    void RestoreUserSession(string controllerId, Action<ConsentReadyStatus> onReady, Action<string> onError);

    /// <summary>Forgets the player and all that he has decided, also while the platform is not ready.</summary>
    void ClearUserSession(Action<ConsentReadyStatus> onReady, Action<string> onError);

    /// <summary>Asks the player in one question.</summary>
    void ShowFirstLayer(Action<ConsentResponse> onDismiss);

    /// <summary>Lets the player decide about each company. Only who has answered before can leave without an answer.</summary>
    void ShowSecondLayer(Action<ConsentResponse> onDismiss);

    /// <summary>Lets the player decide about each company.</summary>
    /// <param name="hasCross">Whether he can leave without an answer, where the platform can be told.</param>
    void ShowSecondLayer(bool hasCross, Action<ConsentResponse> onDismiss) => ShowSecondLayer(onDismiss);

    /// <summary>None while the platform is not ready.</summary>
    IReadOnlyList<ServiceConsent>? GetConsents();

    void GetTCFData(Action<TCFData> callback);
}
