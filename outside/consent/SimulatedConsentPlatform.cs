using Nexo;

namespace Outside.Consent;

/// <summary>How the practice platform treats a program that wants to work with it.</summary>
public enum ConsentPlatformOutcome
{
    Ready,
    Failed,
    Never,
}

/// <summary>Really asks the player and keeps his decisions on this device, but tells no company.</summary>
public sealed class SimulatedConsentPlatform : IConsentPlatform
{
    private const string OutcomeKey = "consent_platform_outcome";

    /// <summary>Set by developers; programs ask once, at their start.</summary>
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

    private static ConsentReadyStatus Status
    {
        get
        {
            var record = ConsentRecord.Read();
            return new ConsentReadyStatus(record.Decisions == null, record.ToConsents());
        }
    }

    public void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError)
    {
        switch (Outcome)
        {
            case ConsentPlatformOutcome.Ready when settings.SettingsId.Length > 0:
                MainThread.Post(() =>
                {
                    IsInitialized = true;
                    onSuccess(Status);
                });
                break;
            case ConsentPlatformOutcome.Ready or ConsentPlatformOutcome.Failed:
                MainThread.Post(() => onError($"The platform has no settings '{settings.SettingsId}' now."));
                break;
        }
    }

    public void RestoreUserSession(string controllerId, Action<ConsentReadyStatus> onReady, Action<string> onError) => MainThread.Post(() =>
    {
        if (ConsentRecord.Read().ControllerId == controllerId)
        {
            onReady(Status);
        }
        else
        {
            onError("The platform knows nobody of that id.");
        }
    });

    public void ClearUserSession(Action<ConsentReadyStatus> onReady, Action<string> onError)
    {
        ConsentRecord.Erase();
        MainThread.Post(() => onReady(Status));
    }

    public void ShowFirstLayer(Action<ConsentResponse> onDismiss) => Open(hasCross: null, onDismiss).Ask();

    public void ShowSecondLayer(Action<ConsentResponse> onDismiss) => Open(hasCross: null, onDismiss).Choose();

    public void ShowSecondLayer(bool hasCross, Action<ConsentResponse> onDismiss) => Open(hasCross, onDismiss).Choose();

    public IReadOnlyList<ServiceConsent>? GetConsents() => IsInitialized ? Status.Consents : null;

    public void GetTCFData(Action<TCFData> callback) => MainThread.Post(() =>
    {
        var record = ConsentRecord.Read();
        callback(new TCFData(ConsentCompanies.All.Index().ToDictionary(static entry => entry.Index + 1, entry => record.Allows(entry.Item)), record.TCString)
        {
            Names = ConsentCompanies.All.ToDictionary(static company => company.Name, record.Allows),
        });
    });

    /// <param name="hasCross">Whoever has answered before gets one if nobody says.</param>
    private static ConsentLayers Open(bool? hasCross, Action<ConsentResponse> onDismiss)
    {
        var record = ConsentRecord.Read();
        return new ConsentLayers(
            record,
            (interaction, isAllowed) => onDismiss(Keep(record.ControllerId, interaction, isAllowed)),
            hasCross ?? (record.Decisions != null) ? () => onDismiss(new ConsentResponse(record.ToConsents(), null, record.ControllerId)) : null);
    }

    /// <summary>The decisions are on the disk before anybody hears of them.</summary>
    private static ConsentResponse Keep(string controllerId, ConsentInteraction interaction, Func<ConsentCompany, bool> isAllowed)
    {
        var record = new ConsentRecord(
            controllerId,
            ConsentCompanies.All.ToDictionary(static company => company.TemplateId, company => company.Purpose == ConsentPurpose.Essential || isAllowed(company)));
        record = record with
        {
            TCString = ConsentString.Write(
                Clock.UtcNow,
                ConsentTexts.Read().Language,
                [.. ConsentCompanies.All.Select(company => company.Purpose != ConsentPurpose.Essential && record.Allows(company))]),
        };
        record.Write();
        return new ConsentResponse(record.ToConsents(), interaction, controllerId);
    }
}
