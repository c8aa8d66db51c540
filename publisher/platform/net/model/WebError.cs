namespace Quenza.Core.Net;

/// <summary>The reason why a web request failed.</summary>
public enum WebError
{
    None = 1,

    /// <summary>Any other error, including requests that could not be sent.</summary>
    UnknownError = -1,
    NoInternet = -2,
    NoDns = -3,
    Timeout = -4,

    /// <summary>The server responded with an error status.</summary>
    Status = -6,

    /// <summary>No data was sent or received for too long.</summary>
    ProgressTimeout = -7,

    /// <summary>The URL is invalid.</summary>
    BadRequest = -8,
    SslError = -9,

    /// <summary>The connection was lost.</summary>
    NetworkingError = -10,
    Canceled = -11,
}
