using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

public enum LoadError
{
    None = 1,
    Unknown = -1,
    NotFound = -2,
    InvalidFormat = -3,
}

/// <summary>An opened resource, or the reason why it could not be opened.</summary>
public class StreamResult : Result<LoadError>
{
    public StreamResult(Stream stream) => Stream = stream;

    public StreamResult(LoadError error, string? message = null, Exception? exception = null)
        : base(new ErrorInfo<LoadError>(error, message, exception: exception))
    {
    }

    public Stream? Stream { get; }
}
