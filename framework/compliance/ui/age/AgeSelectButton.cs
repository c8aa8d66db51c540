using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Lets a button stay selected until another one is.</summary>
public class AgeSelectButtonView : Component
{
    private bool _isSelected;

    public delegate void ButtonSelectedEvent();

    public delegate void ButtonDeselectedEvent();

    public event ButtonSelectedEvent? OnSelected;

    public event ButtonDeselectedEvent? OnDeselected;

    public bool IsSelected() => _isSelected;

    public void Select()
    {
        if (!_isSelected)
        {
            Show(true);
            EngineConsole.Log("Button onSelect: " + Object.Name);
            OnSelected?.Invoke();
        }
    }

    public void Deselect()
    {
        if (_isSelected)
        {
            Show(false);
            EngineConsole.Log("Button onDeselect: " + Object.Name);
            OnDeselected?.Invoke();
        }
    }

    private void Show(bool isSelected)
    {
        _isSelected = isSelected;
        Object.Get<Image>()!.Sprite = Ui.Picture((isSelected ? Styles.Orange : Styles.Cream).Sprite);
    }
}

/// <summary>One of several age groups.</summary>
public sealed class AgeSelectButton : AgeSelectButtonView
{
    public int Index { get; private set; }

    public void SetIndex(int index) => Index = index;
}
