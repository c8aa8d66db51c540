using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>Whether to ask a player about marketing e-mail, and whether to ask them to confirm the choice ("double opt-in").</summary>
public sealed class ConsentSettings(ShowOptInConsentResult consent)
{
    public bool DisplayOptIn { get; } = consent.ShowConsent;

    public bool DisplayDoubleOptIn { get; } = consent.ShowDoubleOptInDialog;
}
