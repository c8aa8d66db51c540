namespace Nexo;

/// <summary>Is on or off; each click changes it.</summary>
public sealed class Toggle : Pressable
{
    /// <summary>Told when the state changes, by a click or by the game.</summary>
    public event Action<bool>? Changed;

    public bool IsOn
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                OnMark?.SetActive(value);
                Guard.Raise(Changed, value);
            }
        }
    }

    /// <summary>Shown while the toggle is on.</summary>
    public SceneObject? OnMark
    {
        get;
        set
        {
            field = value;
            value?.SetActive(IsOn);
        }
    }

    protected override void OnClick() => IsOn = !IsOn;
}
