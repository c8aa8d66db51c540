namespace Quenza.Qdk.Services.Messaging;

/// <summary>Specifies whether to ask a player for consent to marketing e-mail.</summary>
public class ShowOptInConsentResult(bool showConsent, string reason, bool showDoubleOptInDialog = false)
{
    public bool ShowConsent { get; } = showConsent;

    /// <summary>Whether the player must confirm their consent a second time.</summary>
    public bool ShowDoubleOptInDialog { get; } = showDoubleOptInDialog;

    public string Reason { get; } = reason;
}

/// <summary>A player's choice about marketing e-mail.</summary>
public class OptInStatusResult(bool optIn)
{
    public bool OptIn { get; } = optIn;
}

/// <summary>A player's choices about marketing e-mail, in general and for each category.</summary>
public class OptInStatusV2Result(bool optIn, CategoryOptouts? category)
{
    public bool OptIn { get; } = optIn;

    public CategoryOptouts? Category { get; } = category;
}
