/*
 * Turns a login from a request into a Proof that names the player. Claim only reads what the login
 * says, Check tests it against the codes, handshakes, people or accounts that fit its type, and
 * CheckOwner also refuses a proof that is not verified. Failed checks throw, so a returned Proof
 * has passed the test for its type, if that type has one.
 */
namespace Backend;

/// <summary>Checks with what somebody shows who he is.</summary>
internal sealed class Proofs(World world, Accounts accounts)
{
    private readonly EmailCodes _codes = new(world);
    private readonly Handshakes _handshakes = new(world);
    private readonly People _people = new(world);

    /// <summary>Whose login it claims to be, without any check.</summary>
    public static Proof Claim(Login login) => login.Type switch
    {
        "EMAIL_UNVERIFIED" or "EMAIL_AUTHCODE" or "EMAIL_PASSWORD" or "EMAIL_TOKEN" => new Proof(
            Proof.Email, EmailCodes.Check(login.Id, "userAccount")) { IsVerified = false },
        Proof.Legacy => new Proof(Proof.Legacy, $"{login.Id}/{login.Secret}"),
        _ => new Proof(login.Type, login.Id ?? ""),
    };

    /// <summary>For all that only the owner of a login may do; an address that was only named is not enough.</summary>
    public Proof CheckOwner(Login login) => Check(login) is { IsVerified: true } proof
        ? proof
        : throw new IdentityError("qis.auth.accessDenied", "An address alone opens no account.");

    /// <summary>
    /// Each type needs its own case here, since unknown ones throw, whereas Claim accepts any type.
    /// </summary>
    public Proof Check(Login login)
    {
        switch (login.Type)
        {
            // No lookup happens here. The e-mail proof stays unverified, so CheckOwner refuses it.
            // A legacy ID includes the secret, so a different secret names a different login: "7"
            // and "x" give "7/x".
            case "EMAIL_UNVERIFIED" or Proof.Legacy:
                return Claim(login);
            case "EMAIL_AUTHCODE":
                var byCode = Claim(login);
                // The result is not used, so only an exception from Test can keep a wrong code
                // from reaching the next line. The code is tested against the address that Claim
                // returned, not the raw input.
                _codes.Test(byCode.Id, login.Secret);
                return byCode with { IsVerified = true };
            case "EMAIL_TOKEN":
                var byToken = Claim(login);
                _codes.TestToken(byToken.Id, login.Secret);
                return byToken with { IsVerified = true };
            case "EMAIL_PASSWORD":
                throw new IdentityError("qis.userAccount.noPasswordAttached", "Nobody here has a password.");
            case Proof.User:
                // The token is sent as the secret; the login's ID is ignored. The proof then
                // carries the account's ID, not the token.
                var user = accounts.FindUser(login.Secret ?? "") ?? throw new IdentityError("qis.sso.invalid", "Nobody has this token.");
                return new Proof(Proof.User, $"{user.Id}");
            case Proof.Game:
                var game = accounts.FindGame(new Install(login.Id ?? "", login.Secret ?? "")) ?? throw IdentityError.BadInstall();
                // The proof names the owner of the game account, not the installation that was
                // shown.
                return new Proof(Proof.Game, game.Owner);
            case "WEB_SESSION":
                var handshake = _handshakes.Find(login.Id);
                // The code is compared before Complete is called, so a wrong code does not
                // complete the handshake.
                return handshake.Code == login.Secret
                    ? _handshakes.Complete(handshake)
                    : throw new IdentityError("qis.session.notValid", "The code is wrong.");
            case "FB" or "AGC" or "GPG" or "SIWA" or "GOOGLE" or "LINE" or "STEAM":
                return CheckNetwork(login);
            default:
                throw new IdentityError("qis.invalid.auth.type", $"'{login.Type}' is no login.");
        }
    }

    /// <summary>
    /// The order of the arms matters: an unknown token is reported first, then an expired one, and
    /// the last arm sees just valid ones. The ID and name come from the person found by the token,
    /// so an ID sent by the client has no effect.
    /// </summary>
    private Proof CheckNetwork(Login login) => _people.Find(login.Type, login.Secret) switch
    {
        (null, _) => throw new IdentityError("qis.auth.invalidExtToken", $"{login.Type} does not know this token."),
        (_, true) => throw new IdentityError("qis.auth.expiredExtToken", $"{login.Type} does not accept this token any more."),
        ({ } person, _) => new Proof(login.Type, person.Id, person.Name),
    };
}
