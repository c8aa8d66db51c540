using Nexo;
using Vrelworks.Framework.Services.Persistence;
using Consts = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// The player's confirmed wish to be forgotten, until the servers have answered it. It lies on the disk before they are asked, so that the start
/// after a killed program asks them again, and it is erased with everything else once they have done it.
/// </summary>
internal static class DeletionWish
{
    private static NarrowDoor? _door;

    static DeletionWish() => ProcessState.OnReset(static () => _door = null);

    public static bool IsOpen(IPersistencyService store) => store.HasKey(Consts.PersistencyDeletionRequested);

    /// <summary>Whether he had consented; none where nobody had to ask.</summary>
    public static bool? ConsentIn(IPersistencyService store) =>
        bool.TryParse(store.GetString(Consts.PersistencyDeletionRequested, null), out var consent) ? consent : null;

    public static void Begin(IPersistencyService store, bool? consent)
    {
        store.SetString(Consts.PersistencyDeletionRequested, $"{consent}", true);
        KeepSecret();
    }

    /// <summary>From now on nobody else tells the servers anything of him.</summary>
    public static void KeepSecret() => _door ??= new NarrowDoor(Consts.Api.EndpointPersonalDataDeleteRequest);

    /// <summary>Forgets the wish: the player stays.</summary>
    public static void Drop(IPersistencyService store)
    {
        store.Remove(Consts.PersistencyDeletionRequested);
        store.PersistData();
        _door?.Open();
        _door = null;
    }
}
