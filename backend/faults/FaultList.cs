namespace Backend;

/// <summary>The faults that are switched on. They last over restarts, so that a start can meet them.</summary>
public sealed class FaultList
{
    private readonly BackendState _world;
    private readonly Records<Fault> _faults;

    internal FaultList(BackendState world) => (_world, _faults) = (world, world.Records<Fault>("faults"));

    public List<Fault> All => _faults.All();

    /// <summary>Switches a fault on; one of the same kind for the same requests is replaced.</summary>
    public void Add(Fault fault) => _faults.Set(IdOf(fault), fault, fault.Owner ?? "");

    public void Clear() => _world.Database.Execute("delete from records where kind = 'faults'");

    /// <summary>The first fault that this request meets, apart from those that services play themselves.</summary>
    internal Fault? Meet(Request request, Service service) =>
        Take(fault => fault.Kind < FaultKind.Challenge && fault.Meets(request, () => service.OwnerOf(request)));

    /// <summary>Whether a service is to do something odd with a request about that player.</summary>
    internal bool Meet(FaultKind kind, Request request, string? owner) =>
        Take(fault => fault.Kind == kind && fault.Meets(request, () => owner)) != null;

    private Fault? Take(Predicate<Fault> isMet) => _faults.All() is [] ? null : _world.Database.Transact(() =>
    {
        var fault = _faults.All().Find(isMet);
        if (fault?.Times <= 1)
        {
            _faults.Remove(IdOf(fault));
        }
        else if (fault?.Times > 1)
        {
            _faults.Set(IdOf(fault), fault with { Times = fault.Times - 1 });
        }

        return fault;
    });

    private static string IdOf(Fault fault) => $"{fault.Kind} {fault.Owner} {fault.Address}";
}
