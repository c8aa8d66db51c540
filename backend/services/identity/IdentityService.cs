using System.Globalization;

namespace Backend;

/// <summary>Manages accounts, the logins that recover them, and the tokens for playing.</summary>
internal sealed partial class IdentityService : GatewayService
{
    private readonly Accounts _accounts;
    private readonly CredentialChecker _credentials;
    private readonly EmailCodes _codes;
    private readonly Captchas _captchas;
    private readonly Handshakes _handshakes;

    public IdentityService(BackendState world)
        : base(world)
    {
        _accounts = new Accounts(world);
        _credentials = new CredentialChecker(world, _accounts);
        _codes = new EmailCodes(world);
        _captchas = new Captchas(world);
        _handshakes = new Handshakes(world);

        AddOperation("POST", "account/create", CreateAccount);
        AddOperation("POST", "preAuthAccount/create", CreateAccount);
        AddOperation("POST", "account/recover", RecoverAccount);
        AddOperation("POST", "account/recover_with_credentials", RecoverInstallation);
        AddOperation("POST", "token/refresh/v2", RefreshToken);
        AddOperation("PUT", "account/info", GetAccountInfo);
        AddOperation("PUT", "user_account/exists", (call, body) => new { user_account_exists = FindAccounts(call, body).User != null });
        AddOperation("PUT", "account/game_account/exists", (call, body) => new { game_account_exists = FindAccounts(call, body).Game != null });
        AddOperation("POST", "accounts", ListGameAccounts);

        AddOperation("PUT", "account/attach", Attach);
        AddOperation("POST", "account/{account}/detachLogin", Detach);
        AddOperation("POST", "account/invalidate", InvalidateTokens);

        AddOperation("POST", "auth_code/request", SendCode, "v3");
        AddOperation("POST", "email_auth/initialize", StartEmailSignIn);
        AddOperation("POST", "email_auth/verify", VerifyEmailCode);
        AddOperation("PUT", "user_account/email/update", StartEmailChange);
        AddOperation("POST", "user_account/email/confirm_update", ConfirmEmailChange);
        AddOperation("POST", "user_account/email/attribute", AttributeEmail);

        AddOperation("POST", "web_auth/initialize", OpenSignInPage);
        AddOperation("POST", "web_auth/account_management/initialize", OpenSignInPage);
        AddOperation("POST", "web_auth/complete", CompleteSignInPage);
        AddOperation("POST", "account_linking/initialize", StartLinking);
        AddOperation("POST", "account_linking/complete", CompleteLinking);
        AddOperation("POST", "account_linking/cancel", CancelLinking);

        AddOperation("POST", "migrate", Migrate);
        AddOperation("POST", "recoverAndMigrate", RecoverAndMigrate);
        AddOperation("POST", "rollback", Rollback);
        On("POST", "v1/token/impersonate", call => Run(call, Impersonate));
    }

    /// <summary>Returns the refusal in an envelope, which the clients of this service expect even if the gateway refuses the request.</summary>
    public override Response Refuse(ServiceException refusal)
    {
        var response = CreateErrorResponse(refusal.Status, refusal.Code, refusal.Category, refusal.Message, null);
        foreach (var (name, value) in base.Refuse(refusal).Headers)
        {
            response.Headers[name] = value;
        }

        return response;
    }

    /// <summary>Returns the player who is signed in, or the player whose installation has sent the request.</summary>
    public override string? OwnerOf(Request request)
    {
        if (base.OwnerOf(request) is { } player)
        {
            return player;
        }

        try
        {
            var body = new ServiceRequest(request, new Dictionary<string, string>(), Form).Read<IdentityBody>();
            return body.InstallCredentials == null ? null : _accounts.FindGameAccount(body.InstallCredentials)?.Owner;
        }
        catch (ServiceException)
        {
            return null;
        }
    }

    private static Login GetLogin(IdentityBody body) => body.Login ?? throw IdentityError.MissingValue("login");

    private static int ParseAppId(string app) => int.Parse(app, CultureInfo.InvariantCulture);

    private static Response CreateErrorResponse(int status, int code, string category, string message, object? detail) => Response.Json(
        new { success = false, http_code = status, status_code = code, error_data = new { code, category, message, detail } }, status);

    /// <summary>Adds an operation for an app. The app in the path has to be the app that sends the request.</summary>
    private void AddOperation(string method, string path, Func<ServiceRequest, IdentityBody, object?> operation, string version = "v2") =>
        On(method, $"{version}/app/{{app}}/{path}", call => Run(call, (_, body) =>
        {
            if (call["app"] != call.Request.Header("app-id"))
            {
                throw new IdentityError("qis.request.invalidAppId", $"The app '{call["app"]}' is another one.");
            }

            return operation(call, body);
        }));

    /// <summary>
    /// Runs an operation. Changes are kept even if it fails, such as the number of wrong codes, so operations have to check everything before they
    /// change data.
    /// </summary>
    private Response Run(ServiceRequest call, Func<ServiceRequest, IdentityBody, object?> operation)
    {
        try
        {
            return Response.Json(new { success = true, http_code = 200, status_code = 0, data = operation(call, call.Read<IdentityBody>()) });
        }
        catch (IdentityError error)
        {
            return CreateErrorResponse(400, 400, error.Category, error.Message, error.Detail);
        }
        catch (ServiceException refusal)
        {
            return Refuse(refusal);
        }
    }

    private bool HasFault(FaultKind kind, ServiceRequest call, GameAccount? gameAccount) => World.Faults.Meet(kind, call.Request, gameAccount?.Owner);

    private GameAccount RequireAccount(ServiceRequest call, GameAccount? gameAccount)
    {
        if (gameAccount == null || HasFault(FaultKind.Gone, call, gameAccount))
        {
            throw IdentityError.AccountNotFound();
        }

        return gameAccount;
    }

    /// <summary>Returns the account that is signed in. If it no longer exists, the error has the form that the gateway uses.</summary>
    private GameAccount GetSignedInAccount(ServiceRequest call)
    {
        var gameAccount = _accounts.FindGameAccount(SessionOf(call.Request).Player);
        if (gameAccount == null || HasFault(FaultKind.Gone, call, gameAccount))
        {
            throw new ServiceException(403, "zav.auth.exception", 10006, "qis.account.accountNotFound");
        }

        return gameAccount;
    }

    /// <summary>Returns the account that is signed in. Throws an error if the installation in the request does not belong to it.</summary>
    private GameAccount GetSignedInAccount(ServiceRequest call, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(call);
        if (FindInstalledAccount(body)?.Id != gameAccount.Id)
        {
            throw IdentityError.InvalidInstallation();
        }

        return gameAccount;
    }

    private GameAccount? FindInstalledAccount(IdentityBody body) =>
        _accounts.FindGameAccount(body.InstallCredentials ?? throw IdentityError.MissingValue("install_credentials"));

    private (UserAccount? User, GameAccount? Game) FindAccounts(ServiceRequest call, IdentityBody body) =>
        _accounts.FindByProof(call["app"], _credentials.Check(GetLogin(body)));
}
