namespace Quenza.Qdk.Services.Messaging;

/// <summary>Whether to ask a player for consent to marketing e-mail.</summary>
public class ShowOptInConsentResult(bool showConsent, string reason, bool showDoubleOptInDialog = false)
{
    public bool ShowConsent { get; } = showConsent;

    /// <summary>Whether the player must confirm their consent a second time.</summary>
    public bool ShowDoubleOptInDialog { get; } = showDoubleOptInDialog;

    public string Reason { get; } = reason;
}

/// <summary>Whether a player wants marketing e-mail.</summary>
public class OptInStatusResult(bool optIn)
{
    public bool OptIn { get; } = optIn;
}

/// <summary>Whether a player wants marketing e-mail, and in which categories.</summary>
public class OptInStatusV2Result(bool optIn, CategoryOptouts? category)
{
    public bool OptIn { get; } = optIn;

    public CategoryOptouts? Category { get; } = category;
}
