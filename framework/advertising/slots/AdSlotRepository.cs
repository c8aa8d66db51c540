/*
 * Stores the ad slots of each ad type, picks among them and remembers the latest choice. Next
 * filters the slots by group, lets PickIndex choose one by the requested behaviour and records it
 * as current; GetCurrent then reads it back, and Get does both steps. A type without slots is
 * treated as an empty array, so lookups return null, false or 0 for it.
 */
using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Advertising;

public class AdSlotRepository(IReadOnlyDictionary<AdType, AdSlotDefinition[]> repo) : IAdSlotRepository
{
    private readonly IReadOnlyDictionary<AdType, AdSlotDefinition[]> _repo = repo ?? throw new ArgumentNullException(nameof(repo));
    /// <summary>
    /// The last index used by ordered picking. Each pair of type and group has its own rotation,
    /// and a null group stands for the rotation over all slots of the type.
    /// </summary>
    private readonly Dictionary<(AdType Type, string? Group), int> _previousIndices = [];
    /// <summary>
    /// Changed by Next and SetCurrent only when they find a slot, so a failed call leaves the
    /// earlier choice current.
    /// </summary>
    private readonly Dictionary<AdType, AdSlotDefinition> _lastAdSlots = [];
    private readonly Random _random = new(Clock.Now.Millisecond);
    private readonly Logger _logger = Logger.Factory.Create<AdSlotRepository>();

    /// <summary>Picks a slot and makes it active. Returns false if there is no matching slot.</summary>
    public bool Next(AdType adType, AdSlotPickBehavior behavior, string? groupName = null)
    {
        var slots = GetSlots(adType);
        if (groupName != null)
        {
            // A slot without a group counts as a member of the default group. A null groupName
            // skips this filter, so slots from all groups compete.
            slots = Array.FindAll(slots, slot => (slot.Group ?? AdsConsts.AdSlotGroup.Default) == groupName);
        }

        if (slots.Length == 0)
        {
            _logger.Debug("No AdSlots has been found for AdType '{0}' with Behavior '{1}'", adType, behavior);
            return false;
        }

        // A single slot needs no pick, so the rotation does not advance in that case.
        var index = slots.Length == 1 ? 0 : PickIndex(slots, behavior, (adType, groupName));
        _lastAdSlots[adType] = slots[index];
        return true;
    }

    public string? Get(AdType adType, AdSlotPickBehavior behavior) => Next(adType, behavior) ? GetCurrent(adType) : null;

    public string? GetCurrent(AdType adType) => _lastAdSlots.TryGetValue(adType, out var slot) ? slot.AdSlot : null;

    public string? GetAt(AdType adType, int index)
    {
        var slots = GetSlots(adType);
        return index >= 0 && index < slots.Length ? slots[index].AdSlot : null;
    }

    public void SetCurrent(AdType adType, string adSlot)
    {
        var slots = GetSlots(adType);
        // If the name occurs twice, the first slot wins. The rotation of ordered picking is not
        // moved.
        var index = Array.FindIndex(slots, slot => slot.AdSlot == adSlot);
        if (index >= 0)
        {
            _lastAdSlots[adType] = slots[index];
        }
    }

    public bool ContainsAny(AdType adType) => GetCount(adType) > 0;

    public int GetCount(AdType adType) => GetSlots(adType).Length;

    public bool Exists(AdType adType, string adSlot) => Array.Exists(GetSlots(adType), slot => slot.AdSlot == adSlot);

    public bool Exists(string adSlot) => GetAdType(adSlot) != null;

    public AdType? GetAdType(string adSlot)
    {
        // If several types hold the same name, the first in the dictionary's key order is
        // returned.
        foreach (var type in _repo.Keys)
        {
            if (Exists(type, adSlot))
            {
                return type;
            }
        }

        return null;
    }

    private AdSlotDefinition[] GetSlots(AdType adType) => _repo.GetValueOrDefault(adType) ?? [];

    private int PickIndex(AdSlotDefinition[] slots, AdSlotPickBehavior behavior, (AdType Type, string? Group) orderKey)
    {
        switch (behavior)
        {
            case AdSlotPickBehavior.Randomized:
                return _random.Next(slots.Length);
            case AdSlotPickBehavior.Ordered:
                return PickNextIndex(slots, orderKey);
            case AdSlotPickBehavior.AlwaysFirst:
                return 0;
            case AdSlotPickBehavior.Weighted:
                return PickIndexByWeight(slots);
            default:
                _logger.Error("Undefined behavior for picking AdSlots from repository: '{0}'.", behavior);
                return 0;
        }
    }

    private int PickNextIndex(AdSlotDefinition[] slots, (AdType Type, string? Group) orderKey)
    {
        // With three slots, successive calls give 0, 1, 2 and then 0 again.
        var index = _previousIndices.TryGetValue(orderKey, out var previousIndex) ? previousIndex + 1 : 0;
        if (index >= slots.Length)
        {
            index = 0;
        }

        _previousIndices[orderKey] = index;
        return index;
    }

    private int PickIndexByWeight(AdSlotDefinition[] slots)
    {
        // Draws a point on the line of all weights and walks along it. With weights 1 and 3, a
        // random value of 0.5 gives 2: that is not below 1, so 1 is subtracted, and the remaining
        // 1 is below 3, which picks index 1.
        var remainingWeight = _random.NextDouble() * slots.Sum(static slot => slot.Weight);
        for (var i = 0; i < slots.Length; i++)
        {
            if (remainingWeight < slots[i].Weight)
            {
                return i;
            }

            remainingWeight -= slots[i].Weight;
        }

        // All weights are 0, or a rounding error has left a remainder.
        return 0;
    }
}
