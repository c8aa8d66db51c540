using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>What is shown and hidden while a value is a certain word.</summary>
public sealed class State
{
    /// <summary>The word.</summary>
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

/// <summary>Shows and hides objects by a word, its own object too. A word that it does not know changes nothing.</summary>
public sealed class StateBinding : ComponentBinding<SceneObject, string>
{
    public List<State> states = [];

    /// <summary>What all other words do.</summary>
    public State? otherwise;

    protected override bool FollowsWhileHidden => true;

    protected override void OnValueChanged(string? newValue)
    {
        if (!string.IsNullOrEmpty(newValue))
        {
            (states.Find(state => state.stateId == newValue) ?? otherwise)?.Apply();
        }
    }
}

/// <summary>Shows and hides objects by a word, and lets the button be clicked or not.</summary>
public sealed class ButtonStateBinding : ComponentBinding<Button, string>
{
    public List<State> buttonStates = [];

    protected override void OnValueChanged(string? newValue)
    {
        if (!string.IsNullOrEmpty(newValue) && buttonStates.Find(state => state.stateId == newValue) is { } state)
        {
            state.Apply();
            component.IsInteractable = state.isInteractable;
        }
    }
}
