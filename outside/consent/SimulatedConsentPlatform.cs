using Nexo;

namespace Outside.Consent;

/// <summary>How the simulated consent platform responds when it is initialised.</summary>
public enum ConsentPlatformOutcome
{
    Ready,
    Failed,
    NoResponse,
}

/// <summary>
/// Simulates a consent platform. It asks the player and stores their decisions on this device, but does not send them to any company.
/// </summary>
public sealed class SimulatedConsentPlatform : IConsentPlatform
{
    private const string OutcomeKey = "consent_platform_outcome";

    /// <summary>The simulated response, which developers can choose. Takes effect when the platform is next initialised.</summary>
    public ConsentPlatformOutcome Outcome
    {
        get => (ConsentPlatformOutcome)Preferences.GetInt(OutcomeKey);
        set
        {
            Preferences.SetInt(OutcomeKey, (int)value);
            Preferences.SaveSoon();
        }
    }

    public bool IsInitialized { get; private set; }

    private static ConsentReadyStatus CurrentStatus
    {
        get
        {
            var record = ConsentRecord.Load();
            return new ConsentReadyStatus(record.Decisions == null, record.ToConsents());
        }
    }

    /// <inheritdoc/>
    /// <remarks>With <see cref="ConsentPlatformOutcome.NoResponse"/>, neither callback is called.</remarks>
    public void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError)
    {
        switch (Outcome)
        {
            case ConsentPlatformOutcome.Ready when settings.SettingsId.Length > 0:
                MainThread.Post(() =>
                {
                    IsInitialized = true;
                    onSuccess(CurrentStatus);
                });
                break;
            case ConsentPlatformOutcome.Ready or ConsentPlatformOutcome.Failed:
                MainThread.Post(() => onError($"The consent platform does not provide the settings '{settings.SettingsId}'."));
                break;
        }
    }

    public void RestoreUserSession(string controllerId, Action<ConsentReadyStatus> onReady, Action<string> onError) => MainThread.Post(() =>
    {
        if (ConsentRecord.Load().ControllerId == controllerId)
        {
            onReady(CurrentStatus);
        }
        else
        {
            onError("The consent platform does not know the player.");
        }
    });

    public void ClearUserSession(Action<ConsentReadyStatus> onReady, Action<string> onError)
    {
        ConsentRecord.Delete();
        MainThread.Post(() => onReady(CurrentStatus));
    }

    public void ShowFirstLayer(Action<ConsentResponse> onDismiss) => CreateDialogs(hasCloseButton: null, onDismiss).ShowFirstLayer();

    public void ShowSecondLayer(Action<ConsentResponse> onDismiss) => CreateDialogs(hasCloseButton: null, onDismiss).ShowSecondLayer();

    public void ShowSecondLayer(bool hasCloseButton, Action<ConsentResponse> onDismiss) =>
        CreateDialogs(hasCloseButton, onDismiss).ShowSecondLayer();

    public IReadOnlyList<ServiceConsent>? GetConsents() => IsInitialized ? CurrentStatus.Consents : null;

    public void GetTCFData(Action<TCFData> callback) => MainThread.Post(() =>
    {
        var record = ConsentRecord.Load();

        // Advertisers number the companies from 1.
        var vendors = ConsentCompanies.All.Index().ToDictionary(static entry => entry.Index + 1, entry => record.IsAllowed(entry.Item));
        callback(new TCFData(vendors, record.TCString)
        {
            VendorsByName = ConsentCompanies.All.ToDictionary(static company => company.Name, record.IsAllowed),
        });
    });

    /// <param name="hasCloseButton">
    /// Whether the player can close the dialogs without deciding, or null to allow this only if they have decided before.
    /// </param>
    private static ConsentDialogs CreateDialogs(bool? hasCloseButton, Action<ConsentResponse> onDismiss)
    {
        var record = ConsentRecord.Load();
        var canClose = hasCloseButton ?? (record.Decisions != null);
        return new ConsentDialogs(record, OnDecided, canClose ? OnUnchanged : null);

        void OnDecided(ConsentInteraction interaction, Func<ConsentCompany, bool> isAllowed) =>
            onDismiss(SaveDecisions(record.ControllerId, interaction, isAllowed));

        void OnUnchanged() => onDismiss(new ConsentResponse(record.ToConsents(), Interaction: null, record.ControllerId));
    }

    /// <summary>Stores the player's decisions before any caller receives them, so that a crash cannot lose them.</summary>
    private static ConsentResponse SaveDecisions(string controllerId, ConsentInteraction interaction, Func<ConsentCompany, bool> isAllowed)
    {
        var decisions = ConsentCompanies.All.ToDictionary(
            static company => company.TemplateId,
            company => company.Purpose == ConsentPurpose.Essential || isAllowed(company));

        // Essential companies need no consent, so they do not count as allowed in the encoded decisions.
        var encodedDecisions = ConsentString.Encode(
            Clock.UtcNow,
            ConsentTexts.Load().Language,
            [.. ConsentCompanies.All.Select(company => company.Purpose != ConsentPurpose.Essential && decisions[company.TemplateId])]);
        var record = new ConsentRecord(controllerId, decisions, encodedDecisions);
        record.Save();
        return new ConsentResponse(record.ToConsents(), interaction, controllerId);
    }
}
