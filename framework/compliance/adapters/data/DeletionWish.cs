using Nexo;
using Vrelworks.Framework.Services.Persistence;
using Consts = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The player's confirmed request to delete their data, stored until the servers have responded.</summary>
/// <remarks>
/// Written to disk before the request is sent, so that the next start sends it again if the program was killed. After a successful deletion, it is
/// deleted together with all other data.
/// </remarks>
internal static class DeletionWish
{
    private static NarrowDoor? _door;

    static DeletionWish() => ProcessState.OnReset(static () => _door = null);

    public static bool IsOpen(IPersistencyService store) => store.HasKey(Consts.PersistencyDeletionRequested);

    /// <summary>Returns whether the player had consented to the use of their data, or null if no consent was required.</summary>
    public static bool? ConsentIn(IPersistencyService store) =>
        bool.TryParse(store.GetString(Consts.PersistencyDeletionRequested, null), out var consent) ? consent : null;

    public static void Begin(IPersistencyService store, bool? consent)
    {
        store.SetString(Consts.PersistencyDeletionRequested, $"{consent}", true);
        KeepSecret();
    }

    /// <summary>Blocks all requests that would send data about the player, except for the deletion request.</summary>
    public static void KeepSecret() => _door ??= new NarrowDoor(Consts.Api.EndpointPersonalDataDeleteRequest);

    /// <summary>Cancels the deletion and allows all requests again.</summary>
    public static void Drop(IPersistencyService store)
    {
        store.Remove(Consts.PersistencyDeletionRequested);
        store.PersistData();
        _door?.Open();
        _door = null;
    }
}
