namespace Quenza.Authentication;

/// <summary>The reasons why the verification of an e-mail address can fail. Used by the legacy API.</summary>
public enum VerifyError
{
    Unknown = 0,
    Preconditions = 1,
    AlreadyVerified = 2,
    NotVerifiable = 3,
    ServiceError = 4,
    UndeliverableEmailAddress = 5,
    Cancelled = 6,
}
