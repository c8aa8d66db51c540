namespace Backend;

/// <summary>
/// The publisher's account pages as data. Players use them to sign in, to enter a linking code, and to verify an e-mail address with a link.
/// </summary>
internal sealed class AccountPages : SimulatorService
{
    private readonly Accounts _accounts;
    private readonly CredentialChecker _credentials;
    private readonly Handshakes _handshakes;
    private readonly EmailCodes _codes;

    public AccountPages(BackendState world)
        : base(world)
    {
        _accounts = new Accounts(world);
        _handshakes = new Handshakes(world);
        _codes = new EmailCodes(world);
        _credentials = new CredentialChecker(world, _accounts);
        On("GET", "sign-in/{page}", call => Response.Json(new { until = _handshakes.FindByPage(call["page"]).Until }));
        On("POST", "sign-in/{page}", call => SignIn(_handshakes.FindByPage(call["page"]), call.Read<Entry>()));
        On("POST", "link", call => SignIn(_handshakes.FindByCode(call.Read<Entry>().LinkingCode), call.Read<Entry>()));
        On("GET", "verify/{link}", Verify);
    }

    /// <summary>Completes a sign-in with the player's login. A missing login means that the player has cancelled.</summary>
    private Response SignIn(Handshake handshake, Entry entry)
    {
        try
        {
            var completed = entry.Login == null
                ? handshake with { IsCanceled = true }
                : handshake with { Proof = _credentials.CheckOwner(entry.Login) };
            _handshakes.Save(completed);
            return Response.Json(true);
        }
        catch (IdentityError error)
        {
            return Response.Text(error.Message, 400);
        }
    }

    private Response Verify(ServiceRequest call)
    {
        var address = _codes.FindVerifiedAddress(call["link"]);
        if (address == null || _accounts.FindByProof("", new Proof(Proof.Email, address)).User is not { } user)
        {
            throw new ServiceException(404, "", 0, "The link has expired.");
        }

        user.Logins[Proof.Email] = user.Logins[Proof.Email] with { IsVerified = true };
        _accounts.Save(user);
        return Response.Text($"{address} is verified.");
    }

    private sealed record Entry(Login? Login = null, string? LinkingCode = null);
}
