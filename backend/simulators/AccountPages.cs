namespace Backend;

/// <summary>The publisher's pages for accounts as data: where a player signs in, types a linking code, or opens the link in a letter.</summary>
internal sealed class AccountPages : SimulatorService
{
    private readonly Accounts _accounts;
    private readonly CredentialChecker _credentials;
    private readonly Handshakes _handshakes;
    private readonly EmailCodes _codes;

    public AccountPages(BackendState world)
        : base(world)
    {
        (_accounts, _handshakes, _codes) = (new Accounts(world), new Handshakes(world), new EmailCodes(world));
        _credentials = new CredentialChecker(world, _accounts);
        On("GET", "sign-in/{page}", call => Response.Json(new { until = _handshakes.FindByPage(call["page"]).Until }));
        On("POST", "sign-in/{page}", call => SignIn(_handshakes.FindByPage(call["page"]), call.Read<Entry>()));
        On("POST", "link", call => SignIn(_handshakes.FindByCode(call.Read<Entry>().LinkingCode), call.Read<Entry>()));
        On("GET", "verify/{link}", Verify);
    }

    /// <summary>Takes the login with which the player shows who he is, or none when he has changed his mind.</summary>
    private Response SignIn(Handshake handshake, Entry entry)
    {
        try
        {
            _handshakes.Save(entry.Login == null
                ? handshake with { IsCanceled = true }
                : handshake with { Proof = _credentials.CheckOwner(entry.Login) });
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
            throw new ServiceException(404, "", 0, "The link has run out.");
        }

        user.Logins[Proof.Email] = user.Logins[Proof.Email] with { IsVerified = true };
        _accounts.Save(user);
        return Response.Text($"{address} is verified.");
    }

    private sealed record Entry(Login? Login = null, string? LinkingCode = null);
}
