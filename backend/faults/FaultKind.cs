namespace Backend;

/// <summary>What can go wrong on purpose.</summary>
public enum FaultKind
{
    /// <summary>No answer ever comes.</summary>
    Silent,

    /// <summary>The answer comes late.</summary>
    Slow,

    /// <summary>The request is refused with the status, headers and body of the fault; nothing is done.</summary>
    Refusing,

    /// <summary>The work is done, but half of the answer is missing.</summary>
    Broken,

    /// <summary>The request is refused as one with an expired session.</summary>
    Expired,

    /// <summary>The work is done, but the connection ends without an answer.</summary>
    Lost,

    // From here on a service does something of its own.

    /// <summary>The identity service wants another proof before it goes on.</summary>
    Challenge,

    /// <summary>The identity service wants a captcha solved before it sends a letter.</summary>
    Captcha,

    /// <summary>The identity service finds that the login belongs to somebody else, who exists from then on.</summary>
    Taken,

    /// <summary>The identity service does not find the account.</summary>
    Gone,

    /// <summary>The identity service exchanges the old token for no new one.</summary>
    TokenRefused,

    /// <summary>The identity service verifies an address with a link instead of a code.</summary>
    Link,

    /// <summary>The tracking service refuses the first event of each batch.</summary>
    EventRefused,

    /// <summary>The tracking service refuses the first batch of a request, with all its events.</summary>
    BatchRefused,
}
