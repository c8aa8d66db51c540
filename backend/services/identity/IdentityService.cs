using System.Globalization;

namespace Backend;

/// <summary>Accounts, the logins with which they are found again, and the tokens with which they are played.</summary>
internal sealed partial class IdentityService : GatewayService
{
    private readonly Accounts _accounts;
    private readonly Proofs _proofs;
    private readonly EmailCodes _codes;
    private readonly Captchas _captchas;
    private readonly Handshakes _handshakes;

    public IdentityService(World world)
        : base(world)
    {
        _accounts = new Accounts(world);
        _proofs = new Proofs(world, _accounts);
        _codes = new EmailCodes(world);
        _captchas = new Captchas(world);
        _handshakes = new Handshakes(world);

        In("POST", "account/create", Create);
        In("POST", "preAuthAccount/create", Create);
        In("POST", "account/recover", Recover);
        In("POST", "account/recover_with_credentials", RecoverInstallation);
        In("POST", "token/refresh/v2", Refresh);
        In("PUT", "account/info", Info);
        In("PUT", "user_account/exists", (call, body) => new { user_account_exists = Find(call, body).User != null });
        In("PUT", "account/game_account/exists", (call, body) => new { game_account_exists = Find(call, body).Game != null });
        In("POST", "accounts", FindAll);

        In("PUT", "account/attach", Attach);
        In("POST", "account/{account}/detachLogin", Detach);
        In("POST", "account/invalidate", Invalidate);

        In("POST", "auth_code/request", SendCode, "v3");
        In("POST", "email_auth/initialize", BeginEmail);
        In("POST", "email_auth/verify", VerifyEmail);
        In("PUT", "user_account/email/update", ChangeEmail);
        In("POST", "user_account/email/confirm_update", ConfirmEmail);
        In("POST", "user_account/email/attribute", AttributeEmail);

        In("POST", "web_auth/initialize", OpenPage);
        In("POST", "web_auth/account_management/initialize", OpenPage);
        In("POST", "web_auth/complete", LeavePage);
        In("POST", "account_linking/initialize", BeginLinking);
        In("POST", "account_linking/complete", CompleteLinking);
        In("POST", "account_linking/cancel", CancelLinking);

        In("POST", "migrate", Migrate);
        In("POST", "recoverAndMigrate", RecoverAndMigrate);
        In("POST", "rollback", Rollback);
        On("POST", "v1/token/impersonate", call => Run(call, Impersonate));
    }

    /// <summary>Clients of this service read an envelope, also when the gateway refuses.</summary>
    public override Answer Refuse(Refusal refusal)
    {
        var answer = Fail(refusal.Status, refusal.Code, refusal.Category, refusal.Message, null);
        foreach (var (name, value) in base.Refuse(refusal).Headers)
        {
            answer.Headers[name] = value;
        }

        return answer;
    }

    /// <summary>The player who is signed in, or whose installation asks.</summary>
    public override string? OwnerOf(Request request)
    {
        if (base.OwnerOf(request) is { } player)
        {
            return player;
        }

        try
        {
            return new Call(request, new Dictionary<string, string>(), Form).Read<IdentityBody>().InstallCredentials is { } install
                ? _accounts.FindGame(install)?.Owner
                : null;
        }
        catch (Refusal)
        {
            return null;
        }
    }

    private static Login LoginOf(IdentityBody body) => body.Login ?? throw IdentityError.Missing("login");

    private static int AppId(string app) => int.Parse(app, CultureInfo.InvariantCulture);

    private static Answer Fail(int status, int code, string category, string message, object? detail) => Answer.Json(
        new { success = false, http_code = status, status_code = code, error_data = new { code, category, message, detail } }, status);

    /// <summary>Adds an operation of one app.</summary>
    private void In(string method, string path, Func<Call, IdentityBody, object?> work, string version = "v2") =>
        On(method, $"{version}/app/{{app}}/{path}", call => Run(call, (_, body) => call["app"] == call.Request.Header("app-id")
            ? work(call, body)
            : throw new IdentityError("qis.request.invalidAppId", $"The app '{call["app"]}' is another one.")));

    /// <summary>What was done before an error stays, such as the count of wrong codes, so operations check first and change then.</summary>
    private Answer Run(Call call, Func<Call, IdentityBody, object?> work)
    {
        try
        {
            return Answer.Json(new { success = true, http_code = 200, status_code = 0, data = work(call, call.Read<IdentityBody>()) });
        }
        catch (IdentityError error)
        {
            return Fail(400, 400, error.Category, error.Message, error.Detail);
        }
        catch (Refusal refusal)
        {
            return Refuse(refusal);
        }
    }

    private bool IsOdd(FaultKind kind, Call call, GameAccount? game) => World.Faults.Meet(kind, call.Request, game?.Owner);

    private GameAccount Present(Call call, GameAccount? game) =>
        game == null || IsOdd(FaultKind.Gone, call, game) ? throw IdentityError.NotFound() : game;

    /// <summary>The account that is signed in. The gateway tells when it is gone.</summary>
    private GameAccount Player(Call call)
    {
        var game = _accounts.FindGame(SessionOf(call.Request).Player);
        return game == null || IsOdd(FaultKind.Gone, call, game)
            ? throw new Refusal(403, "zav.auth.exception", 10006, "qis.account.accountNotFound")
            : game;
    }

    /// <summary>The account that is signed in, when this is one of its installations.</summary>
    private GameAccount Player(Call call, IdentityBody body)
    {
        var game = Player(call);
        return Installed(body)?.Id == game.Id ? game : throw IdentityError.BadInstall();
    }

    private GameAccount? Installed(IdentityBody body) =>
        _accounts.FindGame(body.InstallCredentials ?? throw IdentityError.Missing("install_credentials"));

    private (UserAccount? User, GameAccount? Game) Find(Call call, IdentityBody body) =>
        _accounts.Find(call["app"], _proofs.Check(LoginOf(body)));
}
