using System.Globalization;

namespace Backend;

/// <summary>Manages accounts, the logins that players use to recover them, and session tokens.</summary>
internal sealed partial class IdentityService : GatewayService
{
    private readonly Accounts _accounts;
    private readonly CredentialChecker _credentials;
    private readonly EmailCodes _codes;
    private readonly Captchas _captchas;
    private readonly PendingSignIns _pendingSignIns;

    public IdentityService(BackendState state)
        : base(state)
    {
        _accounts = new Accounts(state);
        _credentials = new CredentialChecker(state, _accounts);
        _codes = new EmailCodes(state);
        _captchas = new Captchas(state);
        _pendingSignIns = new PendingSignIns(state);

        AddIdentityOperation("POST", "account/create", CreateAccount);
        AddIdentityOperation("POST", "preAuthAccount/create", CreateAccount);
        AddIdentityOperation("POST", "account/recover", RecoverAccount);
        AddIdentityOperation("POST", "account/recover_with_credentials", RecoverInstallation);
        AddIdentityOperation("POST", "token/refresh/v2", RefreshToken);
        AddIdentityOperation("PUT", "account/info", GetAccountInfo);
        AddIdentityOperation("PUT", "user_account/exists", (request, body) =>
            new { user_account_exists = FindAccounts(request, body).UserAccount != null });
        AddIdentityOperation("PUT", "account/game_account/exists", (request, body) =>
            new { game_account_exists = FindAccounts(request, body).GameAccount != null });
        AddIdentityOperation("POST", "accounts", ListGameAccounts);

        AddIdentityOperation("PUT", "account/attach", Attach);
        AddIdentityOperation("POST", "account/{account}/detachLogin", Detach);
        AddIdentityOperation("POST", "account/invalidate", InvalidateTokens);

        AddIdentityOperation("POST", "auth_code/request", SendCode, "v3");
        AddIdentityOperation("POST", "email_auth/initialize", StartEmailSignIn);
        AddIdentityOperation("POST", "email_auth/verify", VerifyEmailCode);
        AddIdentityOperation("PUT", "user_account/email/update", StartEmailChange);
        AddIdentityOperation("POST", "user_account/email/confirm_update", ConfirmEmailChange);
        AddIdentityOperation("POST", "user_account/email/attribute", AttributeEmail);

        AddIdentityOperation("POST", "web_auth/initialize", StartWebSignIn);
        AddIdentityOperation("POST", "web_auth/account_management/initialize", StartWebSignIn);
        AddIdentityOperation("POST", "web_auth/complete", CompleteWebSignIn);
        AddIdentityOperation("POST", "account_linking/initialize", StartLinking);
        AddIdentityOperation("POST", "account_linking/complete", CompleteLinking);
        AddIdentityOperation("POST", "account_linking/cancel", CancelLinking);

        AddIdentityOperation("POST", "migrate", Migrate);
        AddIdentityOperation("POST", "recoverAndMigrate", RecoverAndMigrate);
        AddIdentityOperation("POST", "rollback", Rollback);
        AddOperation("POST", "v1/token/impersonate", request => RunOperation(request, Impersonate));
    }

    /// <summary>
    /// Creates the response to a rejected request. The error is described in the body, where clients of this service expect it, and in the
    /// gateway's headers.
    /// </summary>
    public override Response CreateErrorResponse(ServiceException exception)
    {
        var response = CreateErrorResponse(exception.Status, exception.Code, exception.Category, exception.Message, null);
        foreach (var (name, value) in base.CreateErrorResponse(exception).Headers)
        {
            response.Headers[name] = value;
        }

        return response;
    }

    /// <summary>
    /// Returns the ID of the signed-in player. If nobody is signed in, returns the player who owns the installation in the request, or
    /// null.
    /// </summary>
    public override string? FindPlayerId(Request request)
    {
        if (base.FindPlayerId(request) is { } playerId)
        {
            return playerId;
        }

        try
        {
            var serviceRequest = new ServiceRequest(request, pathValues: new Dictionary<string, string>(), JsonOptions);
            var body = serviceRequest.ReadBody<IdentityBody>();
            return body.InstallCredentials == null ? null : _accounts.FindGameAccount(body.InstallCredentials)?.Owner;
        }
        catch (ServiceException)
        {
            // The request has no valid body, so it does not name an installation.
            return null;
        }
    }

    private static Login GetLogin(IdentityBody body) => body.Login ?? throw IdentityException.MissingValue("login");

    private static int ParseAppId(string app) => int.Parse(app, CultureInfo.InvariantCulture);

    private static Response CreateErrorResponse(int status, int code, string category, string message, object? detail) => Response.Json(
        new { success = false, http_code = status, status_code = code, error_data = new { code, category, message, detail } }, status);

    /// <summary>Adds an operation whose path contains the ID of an app. Requests from other apps are rejected.</summary>
    private void AddIdentityOperation(
        string method, string path, Func<ServiceRequest, IdentityBody, object?> operation, string version = "v2") =>
        AddOperation(method, $"{version}/app/{{app}}/{path}", request => RunOperation(request, (_, body) =>
        {
            if (request["app"] != request.HttpRequest.GetHeader("app-id"))
            {
                throw new IdentityException("qis.request.invalidAppId", $"The request was not sent by the app '{request["app"]}'.");
            }

            return operation(request, body);
        }));

    /// <summary>
    /// Runs an operation. Its changes, such as the number of wrong codes, are kept even if it fails. Operations must therefore check
    /// everything before they change data.
    /// </summary>
    private Response RunOperation(ServiceRequest request, Func<ServiceRequest, IdentityBody, object?> operation)
    {
        try
        {
            var data = operation(request, request.ReadBody<IdentityBody>());
            return Response.Json(new { success = true, http_code = 200, status_code = 0, data });
        }
        catch (IdentityException error)
        {
            return CreateErrorResponse(status: 400, code: 400, error.Category, error.Message, error.Detail);
        }
        catch (ServiceException exception)
        {
            return CreateErrorResponse(exception);
        }
    }

    /// <summary>
    /// Returns whether the service must simulate a fault of the given kind for this request. If the fault has a limited number of uses,
    /// this call uses up one of them.
    /// </summary>
    private bool TryTriggerFault(FaultKind kind, ServiceRequest request, GameAccount? gameAccount) =>
        State.Faults.TryTrigger(kind, request.HttpRequest, gameAccount?.Owner);

    /// <summary>
    /// Returns the given account. Throws an error if it is null, or if <see cref="FaultKind.Gone"/> simulates a missing account.
    /// </summary>
    private GameAccount RequireAccount(ServiceRequest request, GameAccount? gameAccount)
    {
        if (gameAccount == null || TryTriggerFault(FaultKind.Gone, request, gameAccount))
        {
            throw IdentityException.AccountNotFound();
        }

        return gameAccount;
    }

    /// <summary>
    /// Returns the account of the signed-in player. If the account has been deleted, throws a <see cref="ServiceException"/>.
    /// </summary>
    private GameAccount GetSignedInAccount(ServiceRequest request)
    {
        var gameAccount = _accounts.FindGameAccount(GetSession(request.HttpRequest).Player);
        if (gameAccount == null || TryTriggerFault(FaultKind.Gone, request, gameAccount))
        {
            throw ServiceException.AccessDenied("zav.auth.exception", "qis.account.accountNotFound");
        }

        return gameAccount;
    }

    /// <summary>Throws an error if nobody is signed in.</summary>
    private void RequireSignedIn(ServiceRequest request) => GetSignedInAccount(request);

    /// <summary>
    /// Returns the account that is signed in. Throws an error if the installation in the request belongs to another account.
    /// </summary>
    private GameAccount GetSignedInAccount(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request);
        if (FindAccountByInstallation(body)?.Id != gameAccount.Id)
        {
            throw IdentityException.InvalidInstallation();
        }

        return gameAccount;
    }

    private GameAccount? FindAccountByInstallation(IdentityBody body) =>
        _accounts.FindGameAccount(body.InstallCredentials ?? throw IdentityException.MissingValue("install_credentials"));

    private (UserAccount? UserAccount, GameAccount? GameAccount) FindAccounts(ServiceRequest request, IdentityBody body) =>
        _accounts.FindByIdentity(request["app"], _credentials.Verify(GetLogin(body)));
}
