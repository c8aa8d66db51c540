/*
 * Translates Apple's numeric error codes into an enum, and the enum into English text.
 * AppleSignInService calls ToInternalError before it raises its error event, and the event's
 * arguments call GetDescription when they get no message. Input outside the known range does not
 * throw: both methods log a warning and fall back to the unknown error.
 */
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>The reason why a sign-in with Apple failed.</summary>
public enum AppleSignInErrors
{
    /// <summary>
    /// The values are offsets from FirstErrorCode, so renumbering them changes which of Apple's
    /// codes each one matches.
    /// </summary>
    Unknown = 0,
    Canceled = 1,
    InvalidResponse = 2,
    NotHandled = 3,
    Failed = 4,
}

public static class AppleSignInErrorsExtension
{
    /// <summary>
    /// Apple's error code for <see cref="AppleSignInErrors.Unknown"/>. The codes of the other errors follow in the order of the enum.
    /// </summary>
    private const int FirstErrorCode = 1000;

    private static readonly Logger Logger = Logger.Factory.Create(typeof(AppleSignInErrorsExtension));

    public static AppleSignInErrors ToInternalError(this int code)
    {
        // Code 1001 gives 1, which is Canceled. Code 1005 gives 5, which the cast accepts although
        // no member has it, hence the check that follows.
        var error = (AppleSignInErrors)(code - FirstErrorCode);
        if (Enum.IsDefined(error))
        {
            return error;
        }

        Logger.Warn("Unhandled Adapter enum property for AppleSignIn.");
        return AppleSignInErrors.Unknown;
    }

    public static string GetDescription(this AppleSignInErrors error)
    {
        switch (error)
        {
            case AppleSignInErrors.Canceled:
                return "The user canceled the authorization attempt";
            case AppleSignInErrors.InvalidResponse:
                return "The authorization request received an invalid response";
            case AppleSignInErrors.NotHandled:
                return "The authorization request wasn't handled";
            case AppleSignInErrors.Failed:
                return "The authorization attempt failed";
            // Has its own case so that it gets the general text without the warning for undefined
            // values.
            case AppleSignInErrors.Unknown:
                break;
            default:
                Logger.Warn("Unhandled enum property of AppleSignInErrors to describe for AppleSignIn.");
                break;
        }

        return "The authorization attempt failed for an unknown reason";
    }
}
