namespace Quenza.Authentication;

/// <summary>What a player said to marketing e-mail.</summary>
public enum OptInChoice
{
    No = 0,
    Yes = 1,

    /// <summary>The player was not asked, or has not answered.</summary>
    NoChoice = 2,
}
