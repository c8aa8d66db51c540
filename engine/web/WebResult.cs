namespace Nexo;

public enum WebResult
{
    InProgress,
    Success,

    /// <summary>The response was not received or is incomplete.</summary>
    ConnectionError,

    /// <summary>The server responded with an error status.</summary>
    ProtocolError,

    /// <summary>The response was received but cannot be processed.</summary>
    DataProcessingError,
}

/// <summary>The reason why a web request has no usable response.</summary>
public enum WebFailure
{
    None,
    ErrorStatus,
    Timeout,
    CannotResolveHost,
    CannotConnect,
    NotSecure,
    ConnectionLost,
    Aborted,
    InvalidRequest,
    InvalidResponse,
    ResponseTooLarge,
}
