namespace Nexo;

/// <summary>How a web request ended.</summary>
public enum WebResult
{
    InProgress,
    Success,

    /// <summary>No answer, or only a part of it.</summary>
    ConnectionError,

    /// <summary>The server answered with an error status.</summary>
    ProtocolError,

    /// <summary>The answer came but cannot be taken.</summary>
    DataProcessingError,
}

/// <summary>Why a web request got no usable answer.</summary>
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
    InvalidAnswer,
    AnswerTooLarge,
}
