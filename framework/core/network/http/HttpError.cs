namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>Why a request failed. The adapters themselves know <see cref="Client"/>, <see cref="Timeout"/> and <see cref="Network"/>.</summary>
public enum HttpError
{
    None = 0,
    Unknown = 1,

    /// <summary>There was no answer.</summary>
    Client = 2,
    Timeout = 3,

    /// <summary>The answer was an error, or could not be taken.</summary>
    Network = 4,
    InvalidRequest = 5,
    InvalidStatusCode = 6,
    InvalidResponse = 7,
    Sunset = 8,
}
