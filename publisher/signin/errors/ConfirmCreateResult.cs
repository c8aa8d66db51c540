namespace Quenza.Authentication;

/// <summary>The player's decisions about creating an account and receiving marketing e-mail.</summary>
public sealed class ConfirmCreateResult
{
    public ConfirmCreateResult(bool confirmed, bool? optIn)
    {
        Confirmed = confirmed;
        OptIn = optIn;
        OptInChoice = ConvertToOptInEnum(optIn);
    }

    public ConfirmCreateResult(bool confirmed, OptInChoice optInChoice)
    {
        Confirmed = confirmed;
        OptIn = AuthenticationFlowUtils.ToNullableBool(optInChoice);
        OptInChoice = optInChoice;
    }

    public bool Confirmed { get; }

    /// <summary>Whether the player wants to receive marketing e-mail, or null if they have not decided.</summary>
    public bool? OptIn { get; }

    public OptInChoice OptInChoice { get; }

    public static OptInChoice ConvertToOptInEnum(bool? optIn) => optIn switch
    {
        null => OptInChoice.NoChoice,
        true => OptInChoice.Yes,
        false => OptInChoice.No,
    };
}
