using Newtonsoft.Json;

namespace Vrelworks.Framework.Core.Exceptions;

/// <summary>The plain record of an error.</summary>
public struct VXError
{
    public int ErrorCode { get; set; }

    public int SubErrorCode { get; set; }

    public string? ErrorMessage { get; set; }

    public string? DetailMessage { get; set; }

    public Exception? RootException { get; set; }

    public override readonly string ToString() => JsonConvert.SerializeObject(this);
}

public static class VXErrorExtensions
{
    public static VXError Clone(this VXError error) => error;
}

/// <summary>A failure of the studio's code, with its code.</summary>
public class VXException : Exception
{
    private readonly VXError _vxError;

    public VXException(int errorCode, string? message, Exception? rootException = null)
        : this(new VXError { ErrorCode = errorCode, ErrorMessage = message, RootException = rootException })
    {
    }

    public VXException(VXError error)
        : base(error.ErrorMessage, error.RootException) => _vxError = error.Clone();

    public int ErrorCode => _vxError.ErrorCode;

    public Exception? RootException => _vxError.RootException;
}
