namespace Outside.Consent;

/// <summary>The settings that a program passes to the consent platform at startup. The IDs are assigned by the platform.</summary>
/// <param name="RulesetId">Selects the settings by the player's location. Null if there is only one set of settings.</param>
/// <param name="StatusBarColor">The colour of the status bar, on phones that have one.</param>
public sealed record ConsentPlatformSettings(string SettingsId, string? RulesetId, string? StatusBarColor);

/// <summary>The player's decision about one company.</summary>
/// <param name="TemplateId">The platform's ID of the company.</param>
/// <param name="DataProcessor">The name of the company.</param>
/// <param name="IsEssential">Whether the platform itself needs the company, so that the player cannot refuse it.</param>
public sealed record ServiceConsent(string TemplateId, bool Status, string DataProcessor, bool IsEssential);

/// <summary>The player's decisions when the consent platform becomes ready.</summary>
/// <param name="ShouldCollectConsent">Whether the player must still be asked.</param>
public sealed record ConsentReadyStatus(bool ShouldCollectConsent, IReadOnlyList<ServiceConsent> Consents);

public enum ConsentInteraction
{
    AcceptAll,
    DenyAll,
    Granular,
}

/// <summary>The player's decisions after a consent dialog has closed.</summary>
/// <param name="Interaction">How the player decided, or null if they closed the dialog without changes.</param>
/// <param name="ControllerId">The platform's ID of the player.</param>
public sealed record ConsentResponse(IReadOnlyList<ServiceConsent> Consents, ConsentInteraction? Interaction, string ControllerId);

/// <summary>The player's decisions in the format of the Transparency and Consent Framework (TCF), which advertisers exchange.</summary>
/// <param name="Vendors">Whether each company may use the player's data, by the number of the company.</param>
/// <param name="TCString">The encoded decisions, or an empty string until the player has decided.</param>
public sealed record TCFData(IReadOnlyDictionary<int, bool> Vendors, string TCString)
{
    /// <summary>Whether each company may use the player's data. The keys are the names of the companies.</summary>
    public IReadOnlyDictionary<string, bool> VendorsByName { get; init; } = new Dictionary<string, bool>();
}

/// <summary>
/// A consent platform, which asks the player which companies may use their data and stores the decisions. The whole program shares one
/// instance.
/// </summary>
/// <remarks>Must be called on the main thread.</remarks>
public interface IConsentPlatform
{
    bool IsInitialized { get; }

    /// <summary>Initialises the platform. One of the callbacks is called in a later frame, unless the platform does not respond.</summary>
    void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError);

    /// <summary>
    /// Loads the decisions of a player who has used the platform before. The player is identified by the ID that the platform assigned.
    /// </summary>
    void RestoreUserSession(string controllerId, Action<ConsentReadyStatus> onReady, Action<string> onError);

    /// <summary>Deletes the player's ID and decisions. Can be called before the platform is initialised.</summary>
    void ClearUserSession(Action<ConsentReadyStatus> onReady, Action<string> onError);

    /// <summary>Shows a dialog with a single question: whether all companies may use the player's data.</summary>
    void ShowFirstLayer(Action<ConsentResponse> onDismiss);

    /// <summary>
    /// Shows a dialog with a switch for each company that would like to use the player's data. The player can close the dialog without
    /// deciding only if they have decided before.
    /// </summary>
    void ShowSecondLayer(Action<ConsentResponse> onDismiss);

    /// <summary>Shows a dialog with a switch for each company that would like to use the player's data.</summary>
    /// <param name="hasCloseButton">
    /// Whether the player can close the dialog without deciding. Ignored by platforms that do not support this.
    /// </param>
    void ShowSecondLayer(bool hasCloseButton, Action<ConsentResponse> onDismiss) => ShowSecondLayer(onDismiss);

    /// <summary>Returns the player's decisions, or null if the platform is not initialised.</summary>
    IReadOnlyList<ServiceConsent>? GetConsents();

    void GetTCFData(Action<TCFData> callback);
}
