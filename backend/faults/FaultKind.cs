namespace Backend;

/// <summary>The kinds of faults that the backend can simulate.</summary>
public enum FaultKind
{
    /// <summary>The backend accepts the request, but never responds.</summary>
    Silent,

    /// <summary>The response is delayed.</summary>
    Slow,

    /// <summary>The request is rejected without being processed. The response has the status, headers and body of the fault.</summary>
    Refusing,

    /// <summary>The request is processed, but the second half of the response body is missing.</summary>
    Broken,

    /// <summary>The request is rejected as if the session had expired.</summary>
    Expired,

    /// <summary>The request is processed, but the connection is closed without a response.</summary>
    Lost,

    // The following faults are simulated by individual services.

    /// <summary>
    /// The identity service rejects requests for access to an account, such as sign-ins, until the client sends an additional proof of
    /// identity, such as another login or a solved captcha.
    /// </summary>
    Challenge,

    /// <summary>The identity service requires a solved captcha before it sends an e-mail.</summary>
    Captcha,

    /// <summary>
    /// Simulates a login that is already taken: if a player adds a new login, the identity service creates another account with this login
    /// and reports the conflict.
    /// </summary>
    Taken,

    /// <summary>The identity service cannot find the account.</summary>
    Gone,

    /// <summary>The identity service refuses to exchange an old token for a new one.</summary>
    TokenRefused,

    /// <summary>The identity service verifies e-mail addresses with a link instead of a code.</summary>
    Link,

    /// <summary>The tracking service rejects the first event of each batch.</summary>
    EventRefused,

    /// <summary>The tracking service rejects each batch, with all its events.</summary>
    BatchRefused,
}
