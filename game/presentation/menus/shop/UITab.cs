using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A tab of a tab bar; its object carries the button.</summary>
public sealed class UITab : Component
{
    public string id = "";
    public Image background = null!;
    public Label text = null!;
    public Color activeTextColor = Color.Parse("#6b4423");
    public Color deactiveTextColor = Color.Parse("#9a7347");
    public Color activeBackgroundColor = Color.White;
    public Color deactiveBackgroundColor = Color.Parse("#e9cb9f");

    public event Action<UITab>? OnClickEvent;

    /// <summary>Shows the tab as the chosen one, which cannot be clicked, or as one that can be chosen.</summary>
    public void SetTab(bool value)
    {
        Object.Get<Button>()!.IsInteractable = !value;
        text.Color = value ? activeTextColor : deactiveTextColor;
        background.Color = value ? activeBackgroundColor : deactiveBackgroundColor;
    }

    protected override void OnCreated() => Object.Get<Button>()!.Clicked += () => Guard.Raise(OnClickEvent, this);
}
