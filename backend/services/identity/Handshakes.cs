namespace Backend;

/// <summary>A game that waits until a player has signed in elsewhere: on a page, or on a device where he types a code.</summary>
internal sealed record Handshake(string Id, string Code, string Owner, DateTimeOffset Until)
{
    /// <summary>Where the page for it lies; it tells neither id nor code.</summary>
    public string Page { get; init; } = "";

    /// <summary>Who he is, once he has shown it.</summary>
    public Proof? Proof { get; init; }

    public bool IsCanceled { get; init; }
}

/// <summary>Brings both ends of a handshake together.</summary>
internal sealed class Handshakes(World world)
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(15);

    private readonly Records<Handshake> _handshakes = world.Records<Handshake>("handshakes");

    public Handshake Begin(string owner)
    {
        var handshake = new Handshake(World.NewId(), World.NewCode(8), owner, world.Now + Patience) { Page = World.NewId() };
        Save(handshake);
        return handshake;
    }

    public void Save(Handshake handshake) => _handshakes.Set(handshake.Id, handshake, handshake.Owner);

    /// <summary>The handshake that still waits for this page or code.</summary>
    public Handshake FindPage(string page) => FindOpen(known => known.Page == page);

    /// <inheritdoc cref="FindPage"/>
    public Handshake FindCode(string? code) => FindOpen(known => known.Code == code);

    public Handshake Find(string? id) =>
        (id == null ? null : _handshakes.Find(id)) ?? throw new IdentityError("qis.session.notValid", "There is no such session.");

    /// <summary>Who has signed in at the other end.</summary>
    public Proof Complete(Handshake handshake) => handshake switch
    {
        { IsCanceled: true } => throw new IdentityError("qis.operation.cancel", "The player has changed his mind."),
        { Proof: { } proof } => proof,
        _ when handshake.Until <= world.Now => throw new IdentityError("qis.session.expired", "The player took too long."),
        _ => throw new IdentityError("qis.operation.incomplete", "The player has not signed in yet."),
    };

    private Handshake FindOpen(Predicate<Handshake> isMeant) =>
        _handshakes.All().Find(known => isMeant(known) && known is { Proof: null, IsCanceled: false } && known.Until > world.Now)
        ?? throw new Refusal(404, "", 0, "Nobody waits here any more.");
}
