/*
 * Bundles an error code, messages and a causing exception in a value type, which VXException keeps
 * as a private copy and exposes in part. Both constructors end in the one that takes a VXError.
 */
using Newtonsoft.Json;

namespace Vrelworks.Framework.Core.Exceptions;

/// <summary>The data of a <see cref="VXException"/>.</summary>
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
    /// <summary>
    /// Returning the struct copies it, so later changes to the caller's value do not reach the
    /// copy. RootException still refers to the same object.
    /// </summary>
    public static VXError Clone(this VXError error) => error;
}

/// <summary>An error in the studio's code, identified by an error code.</summary>
public class VXException : Exception
{
    private readonly VXError _vxError;

    public VXException(int errorCode, string? message, Exception? rootException = null)
        : this(new VXError { ErrorCode = errorCode, ErrorMessage = message, RootException = rootException })
    {
    }

    /// <summary>
    /// The cause also goes to the base class, so InnerException and RootException are the same
    /// object.
    /// </summary>
    public VXException(VXError error)
        : base(error.ErrorMessage, error.RootException) => _vxError = error.Clone();

    public int ErrorCode => _vxError.ErrorCode;

    public Exception? RootException => _vxError.RootException;
}
