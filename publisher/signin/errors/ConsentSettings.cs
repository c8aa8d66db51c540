using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>Specifies whether to ask a player about marketing e-mail, and whether they must confirm the choice ("double opt-in").</summary>
public sealed class ConsentSettings(ShowOptInConsentResult consent)
{
    public bool DisplayOptIn { get; } = consent.ShowConsent;

    public bool DisplayDoubleOptIn { get; } = consent.ShowDoubleOptInDialog;
}
