using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Advertising;

public class AdSlotRepository(IReadOnlyDictionary<AdType, AdSlotDefinition[]> repo) : IAdSlotRepository
{
    private readonly IReadOnlyDictionary<AdType, AdSlotDefinition[]> _repo = repo ?? throw new ArgumentNullException(nameof(repo));
    private readonly Dictionary<(AdType Type, string? Group), int> _order = [];
    private readonly Dictionary<AdType, AdSlotDefinition> _lastAdSlots = [];
    private readonly Random _random = new(Clock.Now.Millisecond);
    private readonly Logger _logger = Logger.Factory.Create<AdSlotRepository>();

    public bool Next(AdType adType, AdSlotPickBehavior behavior, string? groupName = null)
    {
        var candidates = groupName == null ? Of(adType) : Array.FindAll(Of(adType), slot => (slot.Group ?? AdsConsts.AdSlotGroup.Default) == groupName);
        if (candidates.Length == 0)
        {
            _logger.Debug("No AdSlots has been found for AdType '{0}' with Behavior '{1}'", adType, behavior);
            return false;
        }

        _lastAdSlots[adType] = candidates[candidates.Length == 1 ? 0 : Pick(candidates, behavior, (adType, groupName))];
        return true;
    }

    public string? Get(AdType adType, AdSlotPickBehavior behavior) => Next(adType, behavior) ? GetCurrent(adType) : null;

    public string? GetCurrent(AdType adType) => _lastAdSlots.TryGetValue(adType, out var slot) ? slot.AdSlot : null;

    public string? GetAt(AdType adType, int index) => Of(adType) is var slots && (uint)index < slots.Length ? slots[index].AdSlot : null;

    public void SetCurrent(AdType adType, string adSlot)
    {
        if (Array.FindIndex(Of(adType), slot => slot.AdSlot == adSlot) is >= 0 and var index)
        {
            _lastAdSlots[adType] = Of(adType)[index];
        }
    }

    public bool ContainsAny(AdType adType) => GetCount(adType) > 0;

    public int GetCount(AdType adType) => Of(adType).Length;

    public bool Exists(AdType adType, string adSlot) => Array.Exists(Of(adType), slot => slot.AdSlot == adSlot);

    public bool Exists(string adSlot) => GetAdType(adSlot) != null;

    public AdType? GetAdType(string adSlot)
    {
        foreach (var type in _repo.Keys)
        {
            if (Exists(type, adSlot))
            {
                return type;
            }
        }

        return null;
    }

    private AdSlotDefinition[] Of(AdType adType) => _repo.GetValueOrDefault(adType) ?? [];

    private int Pick(AdSlotDefinition[] slots, AdSlotPickBehavior behavior, (AdType, string?) cursor)
    {
        switch (behavior)
        {
            case AdSlotPickBehavior.Randomized:
                return _random.Next(slots.Length);
            case AdSlotPickBehavior.Ordered:
                var next = _order.TryGetValue(cursor, out var last) && last + 1 < slots.Length ? last + 1 : 0;
                return _order[cursor] = next;
            case AdSlotPickBehavior.AlwaysFirst:
                return 0;
            case AdSlotPickBehavior.Weighted:
                return PickByWeight(slots);
            default:
                _logger.Error("Undefined behavior for picking AdSlots from repository: '{0}'.", behavior);
                return 0;
        }
    }

    private int PickByWeight(AdSlotDefinition[] slots)
    {
        var left = _random.NextDouble() * slots.Sum(static slot => slot.Weight);
        for (var i = 0; i < slots.Length; i++)
        {
            if (left < slots[i].Weight)
            {
                return i;
            }

            left -= slots[i].Weight;
        }

        return 0;
    }
}
