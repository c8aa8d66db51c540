namespace Quenza.Authentication;

/// <summary>Why an e-mail address was not verified, for those who use the older interface.</summary>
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
