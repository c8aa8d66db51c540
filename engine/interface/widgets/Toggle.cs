namespace Nexo;

/// <summary>A switch that each click turns on or off.</summary>
public sealed class Toggle : Pressable
{
    /// <summary>Raised with the new state when the state has changed, by a click or by code.</summary>
    public event Action<bool>? Changed;

    public bool IsOn
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                CheckMark?.SetActive(value);
                SafeInvoker.Raise(Changed, value);
            }
        }
    }

    /// <summary>The object that is only visible while the toggle is on.</summary>
    public SceneObject? CheckMark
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
