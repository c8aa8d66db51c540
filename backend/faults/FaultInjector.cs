namespace Backend;

/// <summary>
/// Stores the active faults, and selects the fault to simulate for a request. The faults remain active when the game is restarted.
/// </summary>
public sealed class FaultInjector
{
    private readonly BackendState _state;
    private readonly Records<Fault> _faults;

    internal FaultInjector(BackendState state)
    {
        _state = state;
        _faults = state.Records<Fault>("faults");
    }

    public List<Fault> All => _faults.All();

    /// <summary>Adds a fault, replacing any fault of the same kind for the same requests.</summary>
    public void Add(Fault fault) => _faults.Set(GetId(fault), fault, fault.Owner ?? "");

    public void Clear() => _state.Database.Execute("delete from records where kind = 'faults'");

    /// <summary>
    /// Returns the fault to simulate for a request, or null. Ignores faults that individual services simulate themselves, such as
    /// <see cref="FaultKind.Captcha"/>.
    /// </summary>
    internal Fault? TriggerFirst(Request request, Service service) =>
        TriggerFirst(fault => fault.Kind < FaultKind.Challenge && fault.Affects(request, () => service.FindPlayerId(request)));

    /// <summary>
    /// Returns whether a service must simulate a fault of the given kind for this request. If the fault has a limited number of uses, this
    /// call uses up one of them.
    /// </summary>
    internal bool TryTrigger(FaultKind kind, Request request, string? owner) =>
        TriggerFirst(fault => fault.Kind == kind && fault.Affects(request, () => owner)) != null;

    /// <summary>
    /// Returns the first matching fault, or null. If the fault has a limited number of uses, this call uses up one of them and deletes the
    /// fault after the last one.
    /// </summary>
    private Fault? TriggerFirst(Predicate<Fault> matches)
    {
        // Most of the time there are no faults, so no transaction is needed.
        if (_faults.All().Count == 0)
        {
            return null;
        }

        return _state.Database.Transact(() =>
        {
            var fault = _faults.All().Find(matches);
            // A fault without a number of requests stays active until it is removed.
            if (fault?.Times > 1)
            {
                _faults.Set(GetId(fault), fault with { Times = fault.Times - 1 });
            }
            else if (fault?.Times != null)
            {
                _faults.Remove(GetId(fault));
            }

            return fault;
        });
    }

    private static string GetId(Fault fault) => $"{fault.Kind} {fault.Owner} {fault.Address}";
}
