using System.Globalization;

namespace Vrelworks.Framework.Core.Exceptions;

/// <summary>Creates exceptions and error messages from an error code, a message or another exception.</summary>
public static class VXExceptionHelper
{
    private const string Undefined = "[message_not_defined]";

    public static VXException CreateException(int errorCode, Type? source, object?[]? args = null) =>
        new(errorCode, CreateErrorMessage(errorCode, source, args));

    public static VXException CreateException(int errorCode, string? message, object?[]? args = null) =>
        new(errorCode, CreateErrorMessage(errorCode, message, args));

    public static VXException CreateException(int errorCode, Exception exception, object?[]? args = null) =>
        new(errorCode, $"[{Code(errorCode)}] {List(args)}, {exception}", exception);

    public static string CreateErrorMessage(int errorCode, Type? source, object?[]? args = null)
    {
        var format = VXErrorRepository.GetErrorMessage(errorCode);
        if (string.IsNullOrEmpty(format))
        {
            return $"[{Code(errorCode)}] {Undefined}";
        }

        return Fill($"[{Code(errorCode)}] {format} [source:{source?.FullName ?? "undefined_source"}]", args);
    }

    public static string CreateErrorMessage(int errorCode, string? message, object?[]? args = null)
    {
        var text = string.IsNullOrEmpty(message) ? Undefined + List(args) : Fill(message, args);
        return $"[{Code(errorCode)}] {text}";
    }

    private static string Code(int errorCode) => errorCode.ToString(CultureInfo.InvariantCulture);

    private static string Fill(string text, object?[]? args) =>
        args is { Length: > 0 } ? string.Format(CultureInfo.InvariantCulture, text, args) : text;

    private static string List(object?[]? args) => args == null ? "" : $" [args:{string.Join(", ", args)}]";
}
