using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>
/// Base class of the APIs for each kind of advertisement. Selects the slot and checks whether calls are allowed. Calls that are not allowed
/// do nothing and log the reason.
/// </summary>
public abstract class AdTypeApiAbstract<TAdapter>(AdvertisingService service, TAdapter internalAdapter, IAdSlotManager adSlotManager) : IAdSlotManageable
    where TAdapter : class
{
    private readonly AdvertisingService _service = service ?? throw new ArgumentNullException(nameof(service));
    private readonly TAdapter _internalAdapter = internalAdapter ?? throw new ArgumentNullException(nameof(internalAdapter));
    private readonly IAdSlotManager _adSlotManager = adSlotManager ?? throw new ArgumentNullException(nameof(adSlotManager));
    private readonly List<string> _scheduledToDestroyAdSlots = [];
    private Logger? _logger;

    public abstract AdType Type { get; }

    protected TAdapter Adapter => _internalAdapter;

    protected Logger Log => _logger ??= Logger.Factory.Create(GetType());

    public TInterface? Cast<TInterface>()
        where TInterface : class => this as TInterface;

    /// <summary>Destroys the ad in a slot, even if another slot is active.</summary>
    public abstract void DestroyAdFromAdSlot(string adSlot);

    public bool NextAdSlot(AdSlotPickBehavior? behavior = null, string? groupName = null)
    {
        if (!IsReady())
        {
            return false;
        }

        var pickBehavior = behavior ?? _service.PickBehavior;

        // A static behaviour always picks the same slot.
        if (pickBehavior.IsStaticBehavior())
        {
            Log.Warn(
                "Cannot execute NextAdSlot because Picking Behavior '{0}' is static. "
                + "It should have been provide non-static picking behavior with a parameter or with a service configuration.",
                pickBehavior);
            return false;
        }

        if (_adSlotManager.Next(Type, pickBehavior, groupName))
        {
            Log.Debug("New AdSlot '{0}' activated for any Ad Process for AdType '{1}'", _adSlotManager.GetCurrent(Type), Type);
            return true;
        }

        LogNoSlots();
        return false;
    }

    public bool SetActiveAdSlot(string? adSlot)
    {
        if (!IsReady())
        {
            return false;
        }

        if (string.IsNullOrEmpty(adSlot))
        {
            Log.Error("AdSlot Value cannot be an Empty String or Null.");
            return false;
        }

        var isRegularSlot = _adSlotManager.Repository.Exists(Type, adSlot);
        var isTestSlot = !isRegularSlot && _service.IsAdhoc && _adSlotManager.TestRepository.Exists(Type, adSlot);
        if (!isRegularSlot && !isTestSlot)
        {
            Log.Debug("AdSlot '{0}' definition is not exists in Context. Cannot switch to it.", adSlot);
            return false;
        }

        var repository = isTestSlot ? _adSlotManager.TestRepository : _adSlotManager.Repository;
        if (repository.GetCurrent(Type) != adSlot)
        {
            repository.SetCurrent(Type, adSlot);
            _adSlotManager.SetTestMode(isTestSlot);
        }

        return true;
    }

    /// <summary>
    /// Makes each slot active in turn and calls <paramref name="visit"/>, until a call returns true. Then makes the previously active slot
    /// active again.
    /// </summary>
    /// <param name="filterAdSlotNames">The slots to skip.</param>
    public void ForEachAdSlot(ForEachAdSlotDelegate visit, IReadOnlyCollection<string>? filterAdSlotNames = null, bool reverseOrder = false)
    {
        var previousSlot = _adSlotManager.GetCurrent(Type) ?? GetAdSlotFromAdType(Type);
        var skippedSlots = filterAdSlotNames ?? [];
        var slots = Enumerable.Range(0, _adSlotManager.GetCount(Type))
            .Select(index => _adSlotManager.GetAt(Type, index)!)
            .Where(slot => !skippedSlots.Contains(slot))
            .ToList();
        if (reverseOrder)
        {
            slots.Reverse();
        }

        foreach (var slot in slots)
        {
            Log.Debug("Setting new AdSlot: {0}", slot);
            if (!SetActiveAdSlot(slot))
            {
                Log.Error("An unknown error occurred while setting active ad slot: {0}", slot);
            }
            else if (visit(slot))
            {
                Log.Debug("Loop cancelled by the delegate by returning bool value true.");
                break;
            }
        }

        if (previousSlot != null && previousSlot != _adSlotManager.GetCurrent(Type))
        {
            Log.Debug("Setting previous ad slot before the loop: {0}", previousSlot);
            SetActiveAdSlot(previousSlot);
        }
    }

    public void ForEachAdSlot(ForEachAdSlotDelegate visit, string filterAdSlotName, bool reverseOrder = false) =>
        ForEachAdSlot(visit, new[] { filterAdSlotName }, reverseOrder);

    /// <summary>Returns whether the API can be used now. If so, provides the slot to use.</summary>
    protected bool CanApiExecutableFromAdType([NotNullWhen(true)] out string? adSlot)
    {
        adSlot = IsReady() ? GetAdSlotFromAdType(Type) : null;
        return !string.IsNullOrEmpty(adSlot);
    }

    /// <summary>Returns whether the ad engine is initialized and advertisements are enabled. If not, logs the reason.</summary>
    protected bool EnsureIsInitializedAndEnabled()
    {
        if (!_service.IsInitialized)
        {
            Log.Warn("{0} is not ready to use any API. Wait for initialization.", GetType().Name);
            return false;
        }

        // Disabling ads does not affect custom content.
        if (_service.IsDisabled && Type != AdType.CustomContent)
        {
            Log.Warn("Cannot make any API calls because Ads are currently DISABLED.");
            return false;
        }

        return true;
    }

    /// <summary>Returns the active slot for a type of ad. The first call selects one of the declared slots.</summary>
    protected string? GetAdSlotFromAdType(AdType adType)
    {
        var slot = _adSlotManager.GetCurrent(adType) ?? _adSlotManager.Get(adType, _service.PickBehavior);
        if (string.IsNullOrEmpty(slot))
        {
            LogNoSlots();
            return null;
        }

        return slot;
    }

    /// <summary>Schedules the ad in a slot to be destroyed at the next call that shows, hides, loads or destroys an ad.</summary>
    protected void ScheduleToDestroyAdSlot(string? adSlot)
    {
        if (!string.IsNullOrEmpty(adSlot) && !_scheduledToDestroyAdSlots.Contains(adSlot))
        {
            Log.Debug("Scheduling AdSlot to Destroy later: '{0}'", adSlot);
            _scheduledToDestroyAdSlots.Add(adSlot);
        }
    }

    protected void UnscheduleToDestroyAdSlot(string adSlot)
    {
        if (_scheduledToDestroyAdSlots.Remove(adSlot))
        {
            Log.Debug("Removing '{0}' adSlot from scheduling list", adSlot);
        }
    }

    protected void DestroyScheduledAdSlots()
    {
        foreach (var slot in _scheduledToDestroyAdSlots)
        {
            Log.Debug("Executing scheduled destroy process for adSlot '{0}'", slot);
            DestroyAdFromAdSlot(slot);
        }

        _scheduledToDestroyAdSlots.Clear();
    }

    private bool IsReady()
    {
        if (_service.IsInternalAdapterValidated())
        {
            return EnsureIsInitializedAndEnabled();
        }

        Log.Debug("Cannot execute this API due to Context Validation failed.");
        return false;
    }

    private void LogNoSlots() => Log.Error("'{0}' AdType has not slots declared in '{1}' context.", Type, AdsConsts.Context.Name);
}
