using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Defines which objects are shown and hidden while a value equals <see cref="stateId"/>.</summary>
public sealed class State
{
    /// <summary>The bound value that activates this state.</summary>
    public string stateId { get; init; } = "";

    public List<SceneObject> enabledState { get; init; } = [];

    public List<SceneObject> disabledState { get; init; } = [];

    public bool isInteractable { get; init; } = true;

    public void Apply()
    {
        enabledState.ForEach(static shown => shown.SetActive(true));
        disabledState.ForEach(static hidden => hidden.SetActive(false));
    }
}

/// <summary>
/// Applies the state whose ID equals the bound value, which shows some objects and hides others. Unknown values change nothing unless
/// <see cref="defaultState"/> is set.
/// </summary>
public sealed class StateBinding : ComponentBinding<SceneObject, string>
{
    public List<State> states = [];

    /// <summary>The state to apply if no state matches the bound value, or null to change nothing.</summary>
    public State? defaultState;

    protected override bool UpdatesWhileHidden => true;

    protected override void OnValueChanged(string? newValue)
    {
        if (string.IsNullOrEmpty(newValue))
        {
            return;
        }

        var newState = states.Find(state => state.stateId == newValue) ?? defaultState;
        newState?.Apply();
    }
}

/// <summary>
/// Applies the state whose ID equals the bound value, which shows some objects, hides others, and enables or disables the button. Unknown
/// values change nothing.
/// </summary>
public sealed class ButtonStateBinding : ComponentBinding<Button, string>
{
    public List<State> buttonStates = [];

    protected override void OnValueChanged(string? newValue)
    {
        if (string.IsNullOrEmpty(newValue))
        {
            return;
        }

        var newState = buttonStates.Find(state => state.stateId == newValue);
        if (newState != null)
        {
            newState.Apply();
            component.IsInteractable = newState.isInteractable;
        }
    }
}
