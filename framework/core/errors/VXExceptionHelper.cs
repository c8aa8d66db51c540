/*
 * Turns error codes into exceptions whose text starts with the code in brackets. The overload with
 * a source type takes its format from VXErrorRepository, the one with a message uses that message
 * as the format, and the one with an exception includes the exception's full text and keeps it as
 * the cause.
 */
using System.Globalization;

namespace Vrelworks.Framework.Core.Exceptions;

/// <summary>Creates exceptions and error messages from an error code, a message or another exception.</summary>
public static class VXExceptionHelper
{
    private const string UndefinedMessage = "[message_not_defined]";

    public static VXException CreateException(int errorCode, Type? source, object?[]? args = null) =>
        new(errorCode, CreateErrorMessage(errorCode, source, args));

    public static VXException CreateException(int errorCode, string? message, object?[]? args = null) =>
        new(errorCode, CreateErrorMessage(errorCode, message, args));

    public static VXException CreateException(int errorCode, Exception exception, object?[]? args = null) =>
        new(errorCode, $"[{FormatCode(errorCode)}] {FormatArguments(args)}, {exception}", exception);

    public static string CreateErrorMessage(int errorCode, Type? source, object?[]? args = null)
    {
        var format = VXErrorRepository.GetErrorMessage(errorCode);
        if (string.IsNullOrEmpty(format))
        {
            return $"[{FormatCode(errorCode)}] {UndefinedMessage}";
        }

        return FormatMessage($"[{FormatCode(errorCode)}] {format} [source:{source?.FullName ?? "undefined_source"}]", args);
    }

    public static string CreateErrorMessage(int errorCode, string? message, object?[]? args = null)
    {
        // Without a message there is no format to fill, so the arguments are listed instead: code
        // 7 with arguments 1 and 2 gives "[7] [message_not_defined] [args:1, 2]".
        var text = string.IsNullOrEmpty(message) ? UndefinedMessage + FormatArguments(args) : FormatMessage(message, args);
        return $"[{FormatCode(errorCode)}] {text}";
    }

    private static string FormatCode(int errorCode) => errorCode.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Without arguments the text is not parsed, so braces in it stay as they are. With arguments,
    /// a stray brace or a placeholder without an argument makes string.Format throw.
    /// </summary>
    private static string FormatMessage(string format, object?[]? args) =>
        args is { Length: > 0 } ? string.Format(CultureInfo.InvariantCulture, format, args) : format;

    private static string FormatArguments(object?[]? args) => args == null ? "" : $" [args:{string.Join(", ", args)}]";
}
