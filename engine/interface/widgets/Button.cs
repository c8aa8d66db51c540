namespace Nexo;

/// <summary>Does something when it is clicked.</summary>
public sealed class Button : Pressable
{
    /// <summary>Called in the order in which the listeners were added.</summary>
    public event Action? Clicked;

    public void RemoveListeners() => Clicked = null;

    protected override void OnClick() => Guard.Raise(Clicked);
}
