/*
 * Chooses between two slot repositories, the regular one and the test one, and forwards each query
 * or pick to whichever is active. SetTestMode switches between them, and the choice is looked up
 * again on every call. Each repository keeps its own current slot and rotation, so nothing carries
 * over on a switch: after a first switch to test mode, GetCurrent returns null until a test slot
 * has been picked or set.
 */
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Advertising;

public class AdSlotManager(IReadOnlyDictionary<AdType, AdSlotDefinition[]>? adSlots, IReadOnlyDictionary<AdType, AdSlotDefinition[]>? testAdSlots) : IAdSlotManager
{
    private readonly Logger _logger = Logger.Factory.Create<AdSlotManager>();
    private bool _testMode;

    /// <summary>
    /// A null dictionary becomes an empty repository, in which counts are 0 and picks return false
    /// or null.
    /// </summary>
    public IAdSlotRepository Repository { get; } = new AdSlotRepository(adSlots ?? new Dictionary<AdType, AdSlotDefinition[]>());

    public IAdSlotRepository TestRepository { get; } = new AdSlotRepository(testAdSlots ?? new Dictionary<AdType, AdSlotDefinition[]>());

    private IAdSlotRepository ActiveRepository => _testMode ? TestRepository : Repository;

    public void SetTestMode(bool value)
    {
        // Setting the same mode again does nothing, so the log shows only real changes.
        if (_testMode != value)
        {
            _testMode = value;
            _logger.Debug("Test Mode is now {0} for AdvertisingService.", value ? "ENABLED" : "DISABLED");
        }
    }

    public bool Next(AdType adType, AdSlotPickBehavior behavior, string? groupName = null) => ActiveRepository.Next(adType, behavior, groupName);

    public string? Get(AdType adType, AdSlotPickBehavior behavior) => ActiveRepository.Get(adType, behavior);

    public string? GetCurrent(AdType adType) => ActiveRepository.GetCurrent(adType);

    public string? GetAt(AdType adType, int index) => ActiveRepository.GetAt(adType, index);

    public void SetCurrent(AdType adType, string adSlot) => ActiveRepository.SetCurrent(adType, adSlot);

    public bool ContainsAny(AdType adType) => ActiveRepository.ContainsAny(adType);

    public int GetCount(AdType adType) => ActiveRepository.GetCount(adType);

    public bool Exists(AdType adType, string adSlot) => ActiveRepository.Exists(adType, adSlot);

    public bool Exists(string adSlot) => ActiveRepository.Exists(adSlot);

    public AdType? GetAdType(string adSlot) => ActiveRepository.GetAdType(adSlot);
}
