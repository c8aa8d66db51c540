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
                ShowMarks();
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
            ShowMarks();
        }
    }

    /// <summary>Shown while the toggle is off.</summary>
    public SceneObject? OffMark
    {
        get;
        set
        {
            field = value;
            ShowMarks();
        }
    }

    protected override void OnClick() => IsOn = !IsOn;

    private void ShowMarks()
    {
        OnMark?.SetActive(IsOn);
        OffMark?.SetActive(!IsOn);
    }
}
