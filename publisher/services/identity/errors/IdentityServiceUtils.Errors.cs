using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;

namespace Quenza.Qdk.Services.Identity;

/// <content>Interprets errors from the service and its gateway.</content>
public static partial class IdentityServiceUtils
{
    public static Category ToIdentityServiceError(ZavError zavError) => zavError switch
    {
        ZavError.AppConfigError or ZavError.JwtConfigError => Category.ZavConfigurationError,
        ZavError.AuthError or ZavError.Undefined => Category.ZavError,
        ZavError.AuthExpired => Category.SessionExpired,
        ZavError.AuthInvalidated or ZavError.NetworkTokenInvalid => Category.InvalidQisToken,
        ZavError.InvalidAuthCode => Category.InvalidAuthCode,
        ZavError.Malformed => Category.AuthMalformed,
        ZavError.ServiceUnavailable => Category.ServiceUnavailable,
        ZavError.Timeout => Category.Timeout,
        _ => Category.Unknown,
    };

    /// <summary>Returns whether the same request may succeed if it is retried.</summary>
    public static bool IsRetryable(Category category) =>
        category is Category.NoConnection or Category.Timeout or Category.ServiceUnavailable;

    /// <summary>Returns the category for the error code in a response.</summary>
    internal static Category ParseErrorCode(string? errorCode)
    {
        if (string.IsNullOrEmpty(errorCode))
        {
            Log<IdentityService>.Warn(errorCode == null ? "Missing IdentityServiceError category" : "Empty IdentityServiceError category");
            return Category.RequestParseException;
        }

        if (IdentityServiceErrors.TryGetValue(errorCode, out var category))
        {
            return category;
        }

        var gatewayError = ZavErrorUtils.GetZavError(errorCode);
        if (gatewayError == ZavError.None)
        {
            Log<IdentityService>.Warn("Unmapped IdentityServiceError type: {0}", errorCode);
        }

        return ToIdentityServiceError(gatewayError);
    }

    /// <summary>Returns the error code for a category, or "unknown" if the service has no code for it.</summary>
    internal static string GetErrorCode(Category category) =>
        IdentityServiceErrors.FirstOrDefault(error => error.Value == category).Key ?? "unknown";
}
