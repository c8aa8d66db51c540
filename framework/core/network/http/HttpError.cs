namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>
/// The reasons why a request can fail. HTTP adapters report only <see cref="Client"/>, <see cref="Timeout"/> and <see cref="Network"/>.
/// </summary>
public enum HttpError
{
    None = 0,
    Unknown = 1,

    /// <summary>No complete response was received. <see cref="WWWHttpAdapter"/> also uses this value for error responses.</summary>
    Client = 2,
    Timeout = 3,

    /// <summary>The server responded with an error, or its response could not be read.</summary>
    Network = 4,
    InvalidRequest = 5,
    InvalidStatusCode = 6,
    InvalidResponse = 7,
    Sunset = 8,
}
