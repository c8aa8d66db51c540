namespace Quenza.Authentication;

/// <summary>Whether a player wants a new account, and marketing e-mail with it.</summary>
public sealed class ConfirmCreateResult
{
    public ConfirmCreateResult(bool confirmed, bool? optIn) =>
        (Confirmed, OptIn, OptInChoice) = (confirmed, optIn, ConvertToOptInEnum(optIn));

    public ConfirmCreateResult(bool confirmed, OptInChoice optInChoice) =>
        (Confirmed, OptIn, OptInChoice) = (confirmed, AuthenticationFlowUtils.ToNullableBool(optInChoice), optInChoice);

    public bool Confirmed { get; }

    /// <summary>The same choice as <see cref="OptInChoice"/>.</summary>
    public bool? OptIn { get; }

    public OptInChoice OptInChoice { get; }

    public static OptInChoice ConvertToOptInEnum(bool? optIn) => optIn switch
    {
        null => OptInChoice.NoChoice,
        true => OptInChoice.Yes,
        false => OptInChoice.No,
    };
}
