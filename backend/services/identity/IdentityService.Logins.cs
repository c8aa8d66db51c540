namespace Backend;

/// <content>Attaches logins to accounts, and detaches them.</content>
internal sealed partial class IdentityService
{
    private object Attach(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request, body);
        var proof = _credentials.Check(GetLogin(body));
        CheckChallenge(request, body, gameAccount);
        Attach(request, gameAccount, proof, body.MarketingOptIn);
        return CreateAccountResponse(gameAccount, SendVerification(request, gameAccount, proof));
    }

    /// <summary>Attaches a login to an account and saves the account. Throws an error if the login belongs to another account.</summary>
    private void Attach(ServiceRequest request, GameAccount gameAccount, Proof proof, bool? isOptedIn = null)
    {
        if (proof.Kind == Proof.Game)
        {
            throw new IdentityError("qis.invalid.auth.type", "The credentials of an installation cannot be used as a login.");
        }

        var (loginUser, loginOwner) = _accounts.FindByProof(gameAccount.App, proof);
        var isLoginUnused = loginUser == null && loginOwner == null;
        if (isLoginUnused && TryTriggerFault(FaultKind.Taken, request, gameAccount))
        {
            loginOwner = _accounts.CreateGameAccount(gameAccount.App);
            AddLogin(loginOwner, userAccount: null, proof);
        }

        // With a verified login, a game account without a person can join the person who has the login.
        var currentUser = _accounts.FindUserAccount(gameAccount);
        var canJoinUser = currentUser == null && proof.IsVerified;
        var belongsToOtherUser = loginUser != null && loginUser.Id != currentUser?.Id && !canJoinUser;
        var belongsToOtherAccount = loginOwner != null && loginOwner.Id != gameAccount.Id;
        if (belongsToOtherUser || belongsToOtherAccount)
        {
            var category = currentUser == null
                ? "qis.account.extLoginAttachedToDifferentAccount"
                : "qis.qua.loginAttachedToDifferentUserAccount";
            throw IdentityError.LoginTaken(category, loginOwner);
        }

        var logins = proof.IsPersonal ? currentUser?.Logins : gameAccount.Logins;
        if (logins?.GetValueOrDefault(proof.Kind) is { } attachedLogin)
        {
            RequireVerification(attachedLogin, proof);
        }

        AddLogin(gameAccount, currentUser ?? loginUser, proof, isOptedIn);
    }

    /// <summary>
    /// Throws an error if an account already has a login of the same kind. Only an unverified login can be attached again, in order to
    /// verify it.
    /// </summary>
    private static void RequireVerification(AttachedLogin attachedLogin, Proof proof)
    {
        var verifiesAttachedLogin = attachedLogin.Id == proof.Id && !attachedLogin.IsVerified && proof.IsVerified;
        if (verifiesAttachedLogin)
        {
            return;
        }

        var category = proof.Kind switch
        {
            Proof.Email => "qis.userAccount.emailAlreadyAttached",
            "FB" => "qis.userAccount.facebookAlreadyAttached",
            "SIWA" => "qis.userAccount.siwaAlreadyAttached",
            _ => "qis.account.sameProviderExtLoginAlreadyAttached",
        };
        throw new IdentityError(category, "The account already has a login of this type.");
    }

    /// <summary>Adds a login to the account, or to the person if it identifies them in all apps. Saves both.</summary>
    private void AddLogin(GameAccount gameAccount, UserAccount? userAccount, Proof proof, bool? isOptedIn = null)
    {
        if (proof.IsPersonal)
        {
            userAccount ??= _accounts.CreateUserAccount(gameAccount);
            var login = userAccount.Logins.GetValueOrDefault(proof.Kind) ?? new AttachedLogin(proof.Id, proof.Name) { IsVerified = false };
            userAccount.Logins[proof.Kind] = login with
            {
                IsVerified = login.IsVerified || proof.IsVerified,
                IsOptedIn = isOptedIn ?? login.IsOptedIn,
            };
            _accounts.Save(userAccount);
        }
        else if (proof.Kind != Proof.User)
        {
            gameAccount.Logins[proof.Kind] = new AttachedLogin(proof.Id, proof.Name);
        }

        gameAccount.User = userAccount?.Id;
        _accounts.Save(gameAccount);
    }

    private object Detach(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request, body);
        if (request["account"] != gameAccount.Owner)
        {
            throw new IdentityError("qis.auth.accessDenied", "The session belongs to another account.");
        }

        var type = body.LoginType ?? throw IdentityError.MissingValue("login_type");
        var kind = type.StartsWith("EMAIL_", StringComparison.Ordinal) ? Proof.Email : type;
        var userAccount = _accounts.FindUserAccount(gameAccount);
        var wasAttached = userAccount?.Logins.Remove(kind) == true || gameAccount.Logins.Remove(kind);
        if (!wasAttached)
        {
            var category = kind switch
            {
                Proof.Email => "qis.userAccount.noEmailAttached",
                "FB" => "qis.userAccount.noFacebookAttached",
                "SIWA" => "qis.userAccount.noSiwaAttached",
                _ => "qis.userAccount.noOtherAuthAttached",
            };
            throw new IdentityError(category, "The account has no login of this type.");
        }

        if (userAccount is { Logins.Count: 0 })
        {
            // Without a login, the user account no longer identifies anyone.
            _accounts.Remove(userAccount);
            gameAccount.User = null;
        }
        else if (userAccount != null)
        {
            _accounts.Save(userAccount);
        }

        _accounts.Save(gameAccount);
        return CreateAccountResponse(gameAccount);
    }
}
