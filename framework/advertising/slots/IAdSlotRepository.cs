namespace Vrelworks.Framework.Services.Advertising;

/// <summary>The declared slots by kind, and the one of each kind that is in use.</summary>
public interface IAdSlotRepository
{
    /// <summary>Picks a slot and puts it to use; false when there is none.</summary>
    bool Next(AdType adType, AdSlotPickBehavior behavior, string? groupName = null);

    /// <summary>Picks a slot and gives its name.</summary>
    string? Get(AdType adType, AdSlotPickBehavior behavior);

    string? GetCurrent(AdType adType);

    string? GetAt(AdType adType, int index);

    /// <summary>Does nothing for a slot that the kind does not have.</summary>
    void SetCurrent(AdType adType, string adSlot);

    bool ContainsAny(AdType adType);

    int GetCount(AdType adType);

    bool Exists(AdType adType, string adSlot);

    bool Exists(string adSlot);

    AdType? GetAdType(string adSlot);
}

/// <summary>Answers from the slots of players, or in test mode from those of testers.</summary>
public interface IAdSlotManager : IAdSlotRepository
{
    IAdSlotRepository Repository { get; }

    IAdSlotRepository TestRepository { get; }

    void SetTestMode(bool value);
}
