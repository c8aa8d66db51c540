namespace Vrelworks.Orchado;

/// <summary>The names of what has happened so far, for which lessons wait.</summary>
public sealed class TutorialContext
{
    private readonly HashSet<string> _activeTriggers = new(StringComparer.Ordinal);

    /// <summary>Raised with the name at each addition, also of a name that was there before.</summary>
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
