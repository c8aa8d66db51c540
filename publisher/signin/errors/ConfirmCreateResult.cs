namespace Quenza.Authentication;

/// <summary>Whether a player wants to create an account, and whether they want marketing e-mail.</summary>
public sealed class ConfirmCreateResult
{
    public ConfirmCreateResult(bool confirmed, bool? optIn) =>
        (Confirmed, OptIn, OptInChoice) = (confirmed, optIn, ConvertToOptInEnum(optIn));

    public ConfirmCreateResult(bool confirmed, OptInChoice optInChoice) =>
        (Confirmed, OptIn, OptInChoice) = (confirmed, AuthenticationFlowUtils.ToNullableBool(optInChoice), optInChoice);

    public bool Confirmed { get; }

    /// <summary>The value of <see cref="OptInChoice"/> as a nullable boolean.</summary>
    public bool? OptIn { get; }

    public OptInChoice OptInChoice { get; }

    public static OptInChoice ConvertToOptInEnum(bool? optIn) => optIn switch
    {
        null => OptInChoice.NoChoice,
        true => OptInChoice.Yes,
        false => OptInChoice.No,
    };
}
