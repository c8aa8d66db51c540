/*
 * Sends and checks e-mail codes, for signing in, for verifying an attached address and for
 * replacing it. Sign-in runs from StartEmailSignIn to VerifyEmailCode, which trades the code for
 * an e-mail token. A change runs from StartEmailChange to ConfirmEmailChange, and NextEmail in the
 * saved user account links the two requests. Codes are sent under the owner of the account, or
 * under the address itself if no user account has it. The helpers at the end hold the checks on
 * who has an address, and choose between a code and a link.
 */
namespace Backend;

/// <content>Verifies and changes e-mail addresses.</content>
internal sealed partial class IdentityService
{
    private object SendCode(ServiceRequest request, IdentityBody body)
    {
        var identity = CredentialChecker.ReadClaimedIdentity(GetLogin(body));
        // Any other context, including none, takes this branch and needs no session.
        if (body.Context != "VERIFY")
        {
            // Players who are not signed in can request a code as well, in order to sign in with it.
            var owner = _accounts.FindByIdentity(request["app"], identity).UserAccount?.Owner;
            // The address takes the owner's place when no user account has it. The answer is the
            // same in both cases.
            _codes.SendCode(identity.Id, owner ?? identity.Id);
            return new { method = "code" };
        }

        var gameAccount = GetSignedInAccount(request);
        // Throws unless the address is the one attached to the signed-in account, so a code for
        // verification cannot be requested for another address.
        var email = GetEmailLogin(gameAccount, identity.Id).Email;
        if (email.IsVerified)
        {
            throw new IdentityException("qis.userAccount.emailAlreadyVerified", "The address is already verified.");
        }

        return new { method = SendVerification(request, gameAccount, identity) };
    }

    private object StartEmailSignIn(ServiceRequest request, IdentityBody body)
    {
        var address = EmailCodes.ParseAddress(body.Email, "emailAuth");
        var (userAccount, gameAccount) = _accounts.FindByIdentity(request["app"], new LoginIdentity(LoginKind.Email, address));
        // A captcha token that is sent is checked even when no fault is simulated. Without one, a
        // captcha is only demanded while the fault triggers.
        if (body.CaptchaToken != null)
        {
            CheckCaptcha(body.CaptchaToken, "emailAuth");
        }
        else if (TryTriggerFault(FaultKind.Captcha, request, gameAccount))
        {
            throw CreateChallengeException("emailAuth", new { captcha = CreateCaptcha() });
        }

        // A new address does not give access to an existing account, so it can be verified later.
        var isVerificationRequired =
            userAccount != null || body.RequireEmailVerification || body.Context is "SECURITY_CHALLENGE" or "RECOVER";
        // An unused address with no flag and no context gives false, and no code is sent. The same
        // address with the context "RECOVER" gives true.
        if (isVerificationRequired)
        {
            _codes.SendCode(address, userAccount?.Owner ?? address);
        }

        return new { verification_required = isVerificationRequired, method = "code" };
    }

    private object VerifyEmailCode(ServiceRequest request, IdentityBody body)
    {
        var address = EmailCodes.ParseAddress(body.Email, "emailAuth");
        // The result is not used, so only an exception can stop a wrong code. The check must stay
        // ahead of CreateToken, or a token would be issued without it.
        _codes.CheckCode(address, body.AuthCode, isEmailAuth: true);
        var owner = _accounts.FindByIdentity(request["app"], new LoginIdentity(LoginKind.Email, address)).UserAccount?.Owner;
        return new { email_token = _codes.CreateToken(address, owner ?? address) };
    }

    /// <summary>Starts the change to a new e-mail address. Only allowed if the current address is verified.</summary>
    private object? StartEmailChange(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request, body);
        var newAddress = CredentialChecker.ReadClaimedIdentity(GetLogin(body));
        var userAccount = _accounts.FindUserAccount(gameAccount);
        var email = userAccount?.Logins.GetValueOrDefault(LoginKind.Email);
        // The comparison with true also covers a missing e-mail login, because null is not true.
        if (userAccount == null || email?.IsVerified != true)
        {
            throw new IdentityException("qis.auth.accessDenied", "The current address is not verified.");
        }

        RequireUnusedEmail(gameAccount, newAddress);
        // The address is only noted here, and the current one stays in use until the change is
        // confirmed. A second request overwrites the first, so only the latest address can be
        // confirmed. Saving comes before sending, so that the code finds a pending change.
        _accounts.Save(userAccount with { NextEmail = newAddress.Id });
        _codes.SendCode(newAddress.Id, gameAccount.Owner);
        return null;
    }

    private object ConfirmEmailChange(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request, body);
        var login = GetLogin(body);
        var newAddress = CredentialChecker.ReadClaimedIdentity(login);
        // Detach clears NextEmail together with the e-mail login. A pending change therefore
        // implies that this login exists, which the indexer further down relies on.
        if (_accounts.FindUserAccount(gameAccount) is not { } userAccount || userAccount.NextEmail != newAddress.Id)
        {
            throw new IdentityException("qis.userAccount.emailUpdateRequestExpired", "No change to this address was requested.");
        }

        _codes.CheckCode(newAddress.Id, login.Secret);
        // Checked again because another account may have taken the address since the change was
        // started. A repeated request passes, as the address then belongs to the player's own user
        // account.
        RequireUnusedEmail(gameAccount, newAddress);

        // The player has confirmed the new address in this game, so it counts as attributed. Clients send no further request for this.
        userAccount.Logins[LoginKind.Email] = userAccount.Logins[LoginKind.Email] with { Id = newAddress.Id, IsAttributed = true };

        // The next address is not cleared, so a repeated request succeeds as well.
        _accounts.Save(userAccount);
        return CreateAccountResponse(gameAccount);
    }

    private object AttributeEmail(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request);
        var address = EmailCodes.ParseAddress(body.Email, "userAccount");
        // A missing ID is null, which differs from the account's ID and is refused as well.
        if (body.GameAccountId != gameAccount.Id)
        {
            throw new IdentityException("qis.auth.accessDenied", "The session belongs to another account.");
        }

        // Only the current address can be attributed. Its verification state is left as it is, so
        // an unverified address is accepted.
        var (userAccount, email) = GetEmailLogin(gameAccount, address);
        userAccount.Logins[LoginKind.Email] = email with { IsAttributed = true };
        _accounts.Save(userAccount);
        return CreateInfoResponse(gameAccount, userAccount);
    }

    private void RequireUnusedEmail(GameAccount gameAccount, LoginIdentity identity)
    {
        // The player's own address does not count as used. If User is 7, an address of user
        // account 7 passes and one of user account 9 is refused. Without a user account, any owner
        // is somebody else.
        if (_accounts.FindByIdentity(gameAccount.App, identity).UserAccount is { } userAccount && userAccount.Id != gameAccount.User)
        {
            throw new IdentityException("qis.userAccount.emailAlreadyAttached", "The address belongs to another account.");
        }
    }

    /// <summary>
    /// Returns the user account along with the login, because callers replace the login in it and
    /// save the account. No user account, no e-mail login and a different address all give the same
    /// error. The comparison is case-sensitive, so the address must have the form in which it was
    /// stored.
    /// </summary>
    private (UserAccount User, AttachedLogin Email) GetEmailLogin(GameAccount gameAccount, string address)
    {
        var userAccount = _accounts.FindUserAccount(gameAccount);
        var email = userAccount?.Logins.GetValueOrDefault(LoginKind.Email);
        if (userAccount == null || email == null || email.Id != address)
        {
            throw new IdentityException("qis.userAccount.emailNotFound", "The account has another address.");
        }

        return (userAccount, email);
    }

    /// <summary>
    /// Sends a code or a link to an unverified address and returns which one was sent. Returns null if the address is already verified.
    /// </summary>
    private string? SendVerification(ServiceRequest request, GameAccount gameAccount, LoginIdentity identity)
    {
        // Null reaches the client as the verification method, meaning that nothing was sent.
        if (identity.IsVerified)
        {
            return null;
        }

        // A link is only sent while this fault is simulated; a code is the normal case. Both go
        // out under the game account's owner, so the account must exist before this call.
        if (TryTriggerFault(FaultKind.Link, request, gameAccount))
        {
            _codes.SendLink(identity.Id, gameAccount.Owner);
            return "link";
        }

        _codes.SendCode(identity.Id, gameAccount.Owner);
        return "code";
    }
}
