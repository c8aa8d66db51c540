namespace Quenza.Authentication;

/// <summary>Why somebody cannot act as another player, for those who use the older interface.</summary>
public enum ImpersonateError
{
    Unknown = 0,
    InvalidEmailAddress = 1,
    Preconditions = 2,
}
