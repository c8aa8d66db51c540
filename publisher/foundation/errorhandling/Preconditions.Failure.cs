using System.Globalization;
using Nexo;
using Quenza.Core.QLogger;

namespace Quenza.Core.ErrorHandling;

/// <content>Handles failed checks: logs an error, calls the callback and returns a result with the message.</content>
public static partial class Preconditions
{
    private const string FailurePrefix = "Precondition Failed! ";
    private static Action<string>? _preconditionFailCallback;

    static Preconditions() => StaticState.OnReset(DisablePreconditionFailCallback);

    /// <summary>Installs a callback that receives the message of every failed check, on the thread that runs the check.</summary>
    public static void EnablePreconditionFailCallback(Action<string> callback) => _preconditionFailCallback = callback;

    public static void DisablePreconditionFailCallback() => _preconditionFailCallback = null;

    /// <summary>
    /// Returns a successful result if <paramref name="b"/> is true; otherwise reports the failure. All other checks call this method.
    /// </summary>
    /// <param name="customMessage">A format string for the arguments, which is added after the default message.</param>
    public static PreconditionsResult CheckForFailure(bool b, string defaultMessage, string? customMessage = null) =>
        b ? default : LogFailure(defaultMessage, customMessage, []);

    public static PreconditionsResult CheckForFailure<A>(bool b, string defaultMessage, string? customMessage, A a) =>
        b ? default : LogFailure(defaultMessage, customMessage, [a]);

    public static PreconditionsResult CheckForFailure<A, B>(bool b, string defaultMessage, string? customMessage, A a1, B a2) =>
        b ? default : LogFailure(defaultMessage, customMessage, [a1, a2]);

    public static PreconditionsResult CheckForFailure(bool b, string defaultMessage, string? customMessage, params object?[]? args) =>
        b ? default : LogFailure(defaultMessage, customMessage, args ?? []);

    private static PreconditionsResult LogFailure(string defaultMessage, string? customMessage, object?[] args)
    {
        string failureMessage;
        if (string.IsNullOrEmpty(customMessage))
        {
            failureMessage = FailurePrefix + defaultMessage;
            Log<PreconditionsFail>.Error(failureMessage);
        }
        else
        {
            // The placeholders of the custom message start at {0}, so the default message is inserted as an additional last argument.
            var format = $"{FailurePrefix}{{{args.Length}}} {customMessage}";
            object?[] arguments = [.. args, defaultMessage];
            failureMessage = string.Format(CultureInfo.InvariantCulture, format, arguments);
            Log<PreconditionsFail>.ErrorParams(format, arguments);
        }

        _preconditionFailCallback?.Invoke(failureMessage);
        return new PreconditionsResult(failureMessage);
    }
}
