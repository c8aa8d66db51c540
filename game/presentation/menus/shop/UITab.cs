using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A tab of a tab bar. Its scene object must also have a <see cref="Button"/>.</summary>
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

    /// <summary>Sets whether the tab is selected. A selected tab cannot be clicked.</summary>
    public void SetTab(bool isSelected)
    {
        Object.Get<Button>()!.IsInteractable = !isSelected;
        text.Color = isSelected ? activeTextColor : deactiveTextColor;
        background.Color = isSelected ? activeBackgroundColor : deactiveBackgroundColor;
    }

    protected override void OnCreated() => Object.Get<Button>()!.Clicked += () => SafeInvoker.Raise(OnClickEvent, this);
}
