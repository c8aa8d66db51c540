namespace Backend;

/// <content>Attaches logins to accounts, and detaches them.</content>
internal sealed partial class IdentityService
{
    private object Attach(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request, body);
        var identity = _credentials.Verify(GetLogin(body));
        CheckChallenge(request, body, gameAccount);
        Attach(request, gameAccount, identity, body.MarketingOptIn);
        return CreateAccountResponse(gameAccount, SendVerification(request, gameAccount, identity));
    }

    /// <summary>Attaches a login to an account and saves the account. Throws an error if the login belongs to another account.</summary>
    private void Attach(ServiceRequest request, GameAccount gameAccount, LoginIdentity identity, bool? isOptedIn = null)
    {
        if (identity.Kind == LoginKind.GameAccount)
        {
            throw new IdentityException("qis.invalid.auth.type", "The credentials of an installation cannot be used as a login.");
        }

        var (loginUserAccount, loginGameAccount) = _accounts.FindByIdentity(gameAccount.App, identity);
        var isLoginUnused = loginUserAccount == null && loginGameAccount == null;
        if (isLoginUnused && TryTriggerFault(FaultKind.Taken, request, gameAccount))
        {
            // Simulates a login that already belongs to another account.
            loginGameAccount = _accounts.CreateGameAccount(gameAccount.App);
            AddLogin(loginGameAccount, userAccount: null, identity);
        }

        // A game account without a user account can join the user account that has the login, but only if the login is verified.
        var currentUserAccount = _accounts.FindUserAccount(gameAccount);
        var canJoinUserAccount = currentUserAccount == null && identity.IsVerified;
        var belongsToOtherUserAccount = loginUserAccount != null && loginUserAccount.Id != currentUserAccount?.Id && !canJoinUserAccount;
        var belongsToOtherGameAccount = loginGameAccount != null && loginGameAccount.Id != gameAccount.Id;
        if (belongsToOtherUserAccount || belongsToOtherGameAccount)
        {
            var category = currentUserAccount == null
                ? "qis.account.extLoginAttachedToDifferentAccount"
                : "qis.qua.loginAttachedToDifferentUserAccount";
            throw IdentityException.LoginTaken(category, loginGameAccount);
        }

        var logins = identity.IsPersonal ? currentUserAccount?.Logins : gameAccount.Logins;
        if (logins?.GetValueOrDefault(identity.Kind) is { } attachedLogin)
        {
            ThrowUnlessSameLogin(attachedLogin, identity);
        }

        AddLogin(gameAccount, currentUserAccount ?? loginUserAccount, identity, isOptedIn);
    }

    /// <summary>
    /// Throws an error if an account already has another login of the same kind, or if a verified login would have to be verified again.
    /// Otherwise, the same login can be attached again, for example because the client has not received the first response.
    /// </summary>
    private static void ThrowUnlessSameLogin(AttachedLogin attachedLogin, LoginIdentity identity)
    {
        var wouldVerifyAgain = attachedLogin.IsVerified && !identity.IsVerified;
        if (attachedLogin.Id == identity.Id && !wouldVerifyAgain)
        {
            return;
        }

        var category = identity.Kind switch
        {
            LoginKind.Email => "qis.userAccount.emailAlreadyAttached",
            LoginKind.Facebook => "qis.userAccount.facebookAlreadyAttached",
            LoginKind.Apple => "qis.userAccount.siwaAlreadyAttached",
            _ => "qis.account.sameProviderExtLoginAlreadyAttached",
        };
        throw new IdentityException(category, "The account already has a login of this type.");
    }

    /// <summary>
    /// Adds a login to an account and saves the account. Logins that are valid in all apps are added to the user account, and others to the
    /// game account.
    /// </summary>
    /// <remarks>If the login is the user account itself, nothing is added. The game account then only joins the user account.</remarks>
    private void AddLogin(GameAccount gameAccount, UserAccount? userAccount, LoginIdentity identity, bool? isOptedIn = null)
    {
        if (identity.IsPersonal)
        {
            userAccount ??= _accounts.CreateUserAccount(gameAccount);
            var login = userAccount.Logins.GetValueOrDefault(identity.Kind)
                ?? new AttachedLogin(identity.Id, identity.Name) { IsVerified = false };
            userAccount.Logins[identity.Kind] = login with
            {
                IsVerified = login.IsVerified || identity.IsVerified,
                IsOptedIn = isOptedIn ?? login.IsOptedIn,
            };
            _accounts.Save(userAccount);
        }
        else if (identity.Kind != LoginKind.UserAccount)
        {
            gameAccount.Logins[identity.Kind] = new AttachedLogin(identity.Id, identity.Name);
        }

        gameAccount.User = userAccount?.Id;
        _accounts.Save(gameAccount);
    }

    private object Detach(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request, body);
        if (request["account"] != gameAccount.Owner)
        {
            throw new IdentityException("qis.auth.accessDenied", "The session belongs to another account.");
        }

        var type = body.LoginType ?? throw IdentityException.MissingValue("login_type");
        var kind = type.StartsWith("EMAIL_", StringComparison.Ordinal) ? LoginKind.Email : type;
        var userAccount = _accounts.FindUserAccount(gameAccount);
        var wasAttached = userAccount?.Logins.Remove(kind) == true || gameAccount.Logins.Remove(kind);
        if (!wasAttached)
        {
            var category = kind switch
            {
                LoginKind.Email => "qis.userAccount.noEmailAttached",
                LoginKind.Facebook => "qis.userAccount.noFacebookAttached",
                LoginKind.Apple => "qis.userAccount.noSiwaAttached",
                _ => "qis.userAccount.noOtherAuthAttached",
            };
            throw new IdentityException(category, "The account has no login of this type.");
        }

        if (userAccount is { Logins.Count: 0 })
        {
            // Without a login, the user account no longer identifies anyone.
            _accounts.Remove(userAccount);
            gameAccount.User = null;
        }
        else if (userAccount != null)
        {
            // Without a current e-mail address, there is nothing to replace with the next one.
            _accounts.Save(kind == LoginKind.Email ? userAccount with { NextEmail = null } : userAccount);
        }

        _accounts.Save(gameAccount);
        return CreateAccountResponse(gameAccount);
    }
}
