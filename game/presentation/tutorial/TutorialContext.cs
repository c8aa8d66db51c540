namespace Vrelworks.Orchado;

/// <summary>Stores the active triggers, which are the names of events and states that lessons wait for.</summary>
public sealed class TutorialContext
{
    private readonly HashSet<string> _activeTriggers = new(StringComparer.Ordinal);

    /// <summary>Raised when a trigger is added, even if it was already active.</summary>
    public event Action<string>? OnTriggerAdd;

    public event Action<string>? OnTriggerRemove;

    public void AddTrigger(string triggerName)
    {
        _activeTriggers.Add(triggerName);
        OnTriggerAdd?.Invoke(triggerName);
    }

    public void RemoveTrigger(string triggerName)
    {
        _activeTriggers.Remove(triggerName);
        OnTriggerRemove?.Invoke(triggerName);
    }

    public bool HasTrigger(string triggerName) => _activeTriggers.Contains(triggerName);
}
