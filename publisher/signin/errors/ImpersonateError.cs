namespace Quenza.Authentication;

/// <summary>The reasons why signing in as another player can fail. Used by the legacy API.</summary>
public enum ImpersonateError
{
    Unknown = 0,
    InvalidEmailAddress = 1,
    Preconditions = 2,
}
