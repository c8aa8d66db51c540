namespace Quenza.Authentication;

/// <summary>The reasons why signing out can fail. Used by the legacy API.</summary>
public enum LogoutError
{
    Unknown = 0,
    Preconditions = 1,
    NotLoggedIn = 2,
}
