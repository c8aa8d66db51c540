namespace Backend;

/// <summary>A sign-in that a game is waiting for. The player signs in on a web page, or enters a code on another device.</summary>
internal sealed record PendingSignIn(string Id, string Code, string Owner, DateTimeOffset Until)
{
    /// <summary>The ID in the URL of the web page. It is random, so that the URL does not reveal the sign-in's ID or code.</summary>
    public string Page { get; init; } = "";

    /// <summary>The login that the player used to sign in, or null if they have not signed in yet.</summary>
    public LoginIdentity? Proof { get; init; }

    public bool IsCanceled { get; init; }
}

/// <summary>Stores the sign-ins for which games are waiting, and passes the player's login to the game.</summary>
internal sealed class PendingSignIns(BackendState state)
{
    private const int CodeLength = 8;
    private static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(15);

    private readonly Records<PendingSignIn> _pendingSignIns = state.Records<PendingSignIn>("handshakes");

    public PendingSignIn Start(string owner)
    {
        var code = BackendState.CreateNumericCode(CodeLength);
        var signIn = new PendingSignIn(BackendState.CreateId(), code, owner, state.Now + Lifetime)
        {
            Page = BackendState.CreateId(),
        };
        Save(signIn);
        return signIn;
    }

    public void Save(PendingSignIn signIn) => _pendingSignIns.Set(signIn.Id, signIn, signIn.Owner);

    /// <summary>Returns the pending sign-in that belongs to the web page with this ID. Throws an error if there is none.</summary>
    public PendingSignIn GetByPage(string page) => GetPending(signIn => signIn.Page == page);

    /// <summary>Returns the pending sign-in with the code that the player has entered. Throws an error if there is none.</summary>
    public PendingSignIn GetByCode(string? code) => GetPending(signIn => signIn.Code == code);

    public PendingSignIn Get(string? id)
    {
        var signIn = id == null ? null : _pendingSignIns.Find(id);
        return signIn ?? throw new IdentityException("qis.session.notValid", "There is no such session.");
    }

    /// <summary>Returns the login that the player used to sign in. Throws an error if they have not signed in yet.</summary>
    public LoginIdentity GetIdentity(PendingSignIn signIn) => signIn switch
    {
        { IsCanceled: true } => throw new IdentityException("qis.operation.cancel", "The player has cancelled the sign-in."),
        { Proof: { } identity } => identity,
        _ when signIn.Until <= state.Now => throw new IdentityException("qis.session.expired", "The player took too long."),
        _ => throw new IdentityException("qis.operation.incomplete", "The player has not signed in yet."),
    };

    private PendingSignIn GetPending(Predicate<PendingSignIn> matches)
    {
        var pending = _pendingSignIns.All().FindAll(
            signIn => signIn is { Proof: null, IsCanceled: false } && signIn.Until > state.Now);
        return pending.Find(matches) ?? throw ServiceException.WithoutErrorCode(404, "The sign-in has expired or is already complete.");
    }
}
