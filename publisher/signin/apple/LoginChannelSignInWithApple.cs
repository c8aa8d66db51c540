using System.Collections.ObjectModel;
using Quenza.Authentication.Impl;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using LoginResult = Quenza.Core.Util.Result<Quenza.Qdk.Services.Identity.LoginCredentials, Quenza.Authentication.Impl.LoginChannelErrorInfo>;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>Signs in a player with Apple, exchanges the result for an identity service token, and stores that token.</summary>
public sealed class LoginChannelSignInWithApple(
    SignInWithAppleWrapperBase appleSignIn,
    ServiceClientBase serviceClient,
    PreferencesBase preferences,
    string preferencesKey,
    string? networkAppId)
    : LoginChannelBase
{
    public const string DefaultPreferencesKey = "quenza_siwa_token_v2";
    public const string OldDefaultPreferencesKey = "quenza_siwa_token_v1";

    private readonly string _appId = serviceClient.Settings!.QuenzaAppId!;
    private readonly string _storageKey = PreferencesKey.ForApp(preferencesKey, serviceClient.Settings!.QuenzaAppId!);

    public override AuthenticationMethod AuthenticationMethod => AuthenticationMethod.SignInWithApple;

    public override bool SupportsFrictionless => false;

    public override Task<bool> IsAuthenticated => IsAuthorizedByApple();

    /// <summary>The last sign-in, or null if there is none or it cannot be read. The next sign-in replaces unreadable data.</summary>
    private SiwaLoginInfo? StoredLogin
    {
        get
        {
            try
            {
                return SiwaQisLoginInfo.Parse(preferences.GetString(_storageKey))?.LoginInfo;
            }
            catch (Exception)
            {
                // The exception is not logged, because its message can quote the stored token.
                Log<LoginChannelSignInWithApple>.Error("The last sign-in with Apple cannot be read.");
                return null;
            }
        }
    }

    public override async Task<LoginResult> Login()
    {
        Log<LoginChannelSignInWithApple>.Trace("LoginChannelSignInWithApple.Login");
        Result<SiwaLoginInfo, LoginChannelFailure> result;
        try
        {
            result = await appleSignIn.Authenticate();
        }
        catch (OperationCanceledException e)
        {
            Log<LoginChannelSignInWithApple>.Trace("LoginChannelSignInWithApple Canceled");
            return CreateError(LoginChannelFailure.Canceled, credentials: null, e);
        }
        catch (Exception e)
        {
            Log<LoginChannelSignInWithApple>.Trace("LoginChannelSignInWithApple Faulted");
            return CreateError(LoginChannelFailure.Unknown, credentials: null, e);
        }

        if (result.IsSuccessful)
        {
            // The logged text contains neither the authorization code nor the ID token.
            Log<LoginChannelSignInWithApple>.Trace("LoginChannelSignInWithApple success siwa info: {0} ", result.SuccessValue);
            return await ExchangeForToken(FillMissingDetails(result.SuccessValue, StoredLogin));
        }

        if (result.ErrorValue == LoginChannelFailure.NotSupported)
        {
            Log<LoginChannelSignInWithApple>.Trace("LoginChannelSignInWithApple Not supported");
            return CreateError(LoginChannelFailure.NotSupported);
        }

        // A cancellation is reported as an exception, which is handled above.
        return CreateError(LoginChannelFailure.Unknown);
    }

    public override Task<LoginResult> LoginFrictionless() => Task.FromResult(CreateError(LoginChannelFailure.NotImplemented));

    public override Task<Result<LoginChannelErrorInfo>> Logout()
    {
        preferences.DeleteKey(_storageKey);
        preferences.Save();
        return Task.FromResult(Result<LoginChannelErrorInfo>.Success());
    }

    private static LoginResult CreateError(
        LoginChannelFailure failure, LoginCredentials? credentials = null, Exception? exception = null) =>
        LoginResult.Error(new LoginChannelErrorInfo(failure, credentials), exception: exception);

    /// <summary>Fills in the name and e-mail address from the last sign-in, because Apple sends them only once.</summary>
    private static SiwaLoginInfo FillMissingDetails(SiwaLoginInfo newLogin, SiwaLoginInfo? previousLogin)
    {
        if (previousLogin == null || previousLogin.UserId != newLogin.UserId)
        {
            return newLogin;
        }

        return newLogin with
        {
            Name = string.IsNullOrWhiteSpace(newLogin.Name) ? previousLogin.Name : newLogin.Name,
            Email = string.IsNullOrWhiteSpace(newLogin.Email) ? previousLogin.Email : newLogin.Email,
        };
    }

    private async Task<bool> IsAuthorizedByApple()
    {
        Log<LoginChannelSignInWithApple>.Trace("LoginChannelSignInWithApple.IsAuthenticated");
        var credentialState = await appleSignIn.GetCredentialState(StoredLogin?.UserId);
        var isAuthorized = credentialState == SignInWithAppleCredentialState.Authorized;
        Log<LoginChannelSignInWithApple>.Trace(
            isAuthorized
                ? "SignInWithAppleCredentialState, authorized!"
                : $"SignInWithAppleCredentialState, not authorized with state: {credentialState}");
        return isAuthorized;
    }

    /// <summary>Exchanges Apple's authorization code for an identity service token, and stores that token.</summary>
    private async Task<LoginResult> ExchangeForToken(SiwaLoginInfo appleLogin)
    {
        var credentialsWithoutToken = new LoginCredentials(AuthenticationMethod, appleLogin.UserId, secret: null);
        ServiceClientResult<Dictionary<string, object?>> response;
        try
        {
            response = await serviceClient.SimpleRequestJson(
                "issuetoken", WebMethod.Get, requestParams: null, CreateTokenHeaders(appleLogin));
        }
        catch (OperationCanceledException e)
        {
            return CreateError(LoginChannelFailure.Canceled, credentialsWithoutToken, e);
        }
        catch (Exception e)
        {
            return CreateError(LoginChannelFailure.Unknown, credentialsWithoutToken, e);
        }

        if (!response.IsSuccessful)
        {
            return CreateError(LoginChannelFailure.Unknown, credentialsWithoutToken);
        }

        if (response.ResponseValue?.GetValueOrDefault("accessToken") is not string token)
        {
            return CreateError(LoginChannelFailure.ResponseParsing, credentialsWithoutToken);
        }

        preferences.SetString(_storageKey, new SiwaQisLoginInfo(appleLogin, token).ToJson().ToString());
        preferences.Save();

        var metadata = string.IsNullOrWhiteSpace(appleLogin.Name)
            ? null
            : new ReadOnlyDictionary<string, object?>(new Dictionary<string, object?> { ["siwa_name"] = appleLogin.Name });
        var credentials = new LoginCredentials(AuthenticationMethod, appleLogin.UserId, token, metadata);
        return LoginResult.Success(credentials);
    }

    private Dictionary<string, string> CreateTokenHeaders(SiwaLoginInfo appleLogin)
    {
        var headers = new Dictionary<string, string>
        {
            ["app-id"] = _appId,
            ["auth-code"] = appleLogin.AuthCode ?? "",
            ["network-id"] = StringUtil.ToStringInvariant((int)Snid.SignInWithApple),
        };
        if (!string.IsNullOrEmpty(networkAppId))
        {
            headers["network-app-id"] = networkAppId;
        }

        return headers;
    }
}
