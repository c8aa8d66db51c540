namespace Quenza.Core.Net;

/// <summary>Why a web request failed.</summary>
public enum WebError
{
    None = 1,

    /// <summary>Anything that has no value of its own, also a request that could not be sent.</summary>
    UnknownError = -1,
    NoInternet = -2,
    NoDns = -3,
    Timeout = -4,

    /// <summary>The server answered with an error status.</summary>
    Status = -6,

    /// <summary>Nothing was sent or received for too long.</summary>
    ProgressTimeout = -7,

    /// <summary>The address cannot be used.</summary>
    BadRequest = -8,
    SslError = -9,

    /// <summary>The connection was lost.</summary>
    NetworkingError = -10,
    Canceled = -11,
}
