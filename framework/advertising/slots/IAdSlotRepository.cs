namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Stores the ad slots that are declared for each kind of ad, and which of them is active.</summary>
public interface IAdSlotRepository
{
    /// <summary>Picks a slot and makes it active. Returns false if there is no matching slot.</summary>
    bool Next(AdType adType, AdSlotPickBehavior behavior, string? groupName = null);

    /// <summary>Picks a slot, makes it active and returns its name. Returns null if there is no slot.</summary>
    string? Get(AdType adType, AdSlotPickBehavior behavior);

    string? GetCurrent(AdType adType);

    string? GetAt(AdType adType, int index);

    /// <summary>Makes a slot active. Does nothing if the slot is not declared for this kind of ad.</summary>
    void SetCurrent(AdType adType, string adSlot);

    bool ContainsAny(AdType adType);

    int GetCount(AdType adType);

    bool Exists(AdType adType, string adSlot);

    bool Exists(string adSlot);

    AdType? GetAdType(string adSlot);
}

/// <summary>Provides access to the regular slots, or to the test slots while test mode is on.</summary>
public interface IAdSlotManager : IAdSlotRepository
{
    IAdSlotRepository Repository { get; }

    IAdSlotRepository TestRepository { get; }

    void SetTestMode(bool value);
}
