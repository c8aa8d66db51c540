namespace Quenza.Authentication;

/// <summary>A player's choice about marketing e-mail.</summary>
public enum OptInChoice
{
    No = 0,
    Yes = 1,

    /// <summary>The player was not asked or did not respond.</summary>
    NoChoice = 2,
}
