/*
 * Runs one login per object. The base constructor chooses the limited or the standard flow, and
 * both end in HandleLoginResult, which uses GetFailureReason to decide between the success and the
 * failure callback. The derived classes differ only in the SDK method they supply for the standard
 * flow, so with a limited login they behave alike.
 */
using System.Security.Cryptography;
using Outside;
using Outside.Social;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Lets the player sign in, and reports why a login failed. The constructor starts the login.</summary>
public abstract class AbstractLogin
{
    private readonly Action<LoginFailureReason, string?>? _failureCallback;
    private readonly Action? _successCallback;

    /// <summary>
    /// A random value that links the response to this login, so that responses to other logins are rejected. Null for a standard login.
    /// </summary>
    private readonly string? _nonce;

    /// <summary>Starts the login.</summary>
    protected AbstractLogin(
        string[] scope,
        bool limitedLogin,
        Action<IReadOnlyList<string>, Action<SocialLoginResult>> standardLogin,
        Action? success,
        Action<LoginFailureReason, string?>? failure)
    {
        logger = Logger.Factory.Create(GetType());
        // The callbacks are stored before the login starts, so that HandleLoginResult finds them
        // even if the SDK answers at once.
        _successCallback = success;
        _failureCallback = failure;
        if (limitedLogin)
        {
            logger.Debug("Login in progress with Limited Login.");
            // Must be set before the SDK call, because GetFailureReason skips the comparison while
            // the field is null. The 32 hexadecimal digits stand for 16 random bytes.
            _nonce = RandomNumberGenerator.GetHexString(32, lowercase: true);
            FacebookSdk.LogInLimited(scope, _nonce, HandleLoginResult);
        }
        else
        {
            logger.Debug("Login in progress with Standard Login.");
            standardLogin(scope, HandleLoginResult);
        }
    }

    protected static ISocialNetwork FacebookSdk => PlatformServices.SocialNetwork;

    protected Logger logger { get; }

    private void HandleLoginResult(SocialLoginResult result)
    {
        var reason = GetFailureReason(result);
        if (reason == LoginFailureReason.None)
        {
            _successCallback?.Invoke();
        }
        else
        {
            // For ApiNotLoggedIn and RequestNonceNotMatched the error text is null or empty, so
            // only the reason tells them apart.
            _failureCallback?.Invoke(reason, result.Error);
        }
    }

    /// <summary>
    /// The first match wins: a cancelled result that also carries an error counts as UserCancelled,
    /// not RequestError.
    /// </summary>
    private LoginFailureReason GetFailureReason(SocialLoginResult result)
    {
        if (result.IsCancelled)
        {
            return LoginFailureReason.UserCancelled;
        }

        if (!string.IsNullOrEmpty(result.Error))
        {
            return LoginFailureReason.RequestError;
        }

        if (!FacebookSdk.IsLoggedIn)
        {
            return LoginFailureReason.ApiNotLoggedIn;
        }

        // A standard login passes because it has no nonce. In a limited login, a result without an
        // identity token compares null with the nonce and is rejected.
        var isNonceValid = _nonce == null || result.IdentityToken?.Nonce == _nonce;
        return isNonceValid ? LoginFailureReason.None : LoginFailureReason.RequestNonceNotMatched;
    }
}

/// <summary>
/// FacebookSdk is static and can therefore be used in the base call, before the instance is
/// constructed.
/// </summary>
public class LoginWithReadPermissions(string[] scope, bool limitedLogin, Action? success, Action<LoginFailureReason, string?>? failure)
    : AbstractLogin(scope, limitedLogin, FacebookSdk.LogInWithReadPermissions, success, failure);

public class LoginWithPublishPermissions(string[] scope, bool limitedLogin, Action? success, Action<LoginFailureReason, string?>? failure)
    : AbstractLogin(scope, limitedLogin, FacebookSdk.LogInWithPublishPermissions, success, failure);
