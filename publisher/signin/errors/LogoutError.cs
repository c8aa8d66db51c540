namespace Quenza.Authentication;

/// <summary>Why nobody was signed out, for those who use the older interface.</summary>
public enum LogoutError
{
    Unknown = 0,
    Preconditions = 1,
    NotLoggedIn = 2,
}
