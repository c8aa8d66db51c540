namespace Backend;

/// <summary>
/// Provides the content of the publisher's account pages. Players use them to sign in, to enter a linking code, and to verify an e-mail
/// address with a link.
/// </summary>
internal sealed class AccountPageService : SimulatorService
{
    private readonly Accounts _accounts;
    private readonly CredentialChecker _credentials;
    private readonly PendingSignIns _pendingSignIns;
    private readonly EmailCodes _codes;

    public AccountPageService(BackendState state)
        : base(state)
    {
        _accounts = new Accounts(state);
        _pendingSignIns = new PendingSignIns(state);
        _codes = new EmailCodes(state);
        _credentials = new CredentialChecker(state, _accounts);
        AddOperation("GET", "sign-in/{page}", request => Response.Json(new { until = _pendingSignIns.GetByPage(request["page"]).Until }));
        AddOperation("POST", "sign-in/{page}", request =>
            CompleteSignIn(_pendingSignIns.GetByPage(request["page"]), request.ReadBody<SignInRequest>()));
        AddOperation("POST", "link", request =>
        {
            var body = request.ReadBody<SignInRequest>();
            return CompleteSignIn(_pendingSignIns.GetByCode(body.LinkingCode), body);
        });
        AddOperation("GET", "verify/{link}", VerifyEmail);
    }

    /// <summary>
    /// Completes a sign-in for which a game is waiting, using the login that the player has entered. If the request contains no login, the
    /// player has cancelled.
    /// </summary>
    private Response CompleteSignIn(PendingSignIn signIn, SignInRequest request)
    {
        try
        {
            var completed = request.Login == null
                ? signIn with { IsCanceled = true }
                : signIn with { Proof = _credentials.VerifyOwner(request.Login) };
            _pendingSignIns.Save(completed);
            return Response.Json(true);
        }
        catch (IdentityException error)
        {
            return Response.Text(error.Message, 400);
        }
    }

    private Response VerifyEmail(ServiceRequest request)
    {
        var address = _codes.FindVerifiedAddress(request["link"]);
        if (address == null || _accounts.FindByIdentity(appId: "", new LoginIdentity(LoginKind.Email, address)).UserAccount is not { } user)
        {
            throw ServiceException.WithoutErrorCode(404, "The link has expired.");
        }

        user.Logins[LoginKind.Email] = user.Logins[LoginKind.Email] with { IsVerified = true };
        _accounts.Save(user);
        return Response.Text($"{address} is verified.");
    }

    private sealed record SignInRequest(Login? Login = null, string? LinkingCode = null);
}
