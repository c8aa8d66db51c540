/*
 * Keeps the selected state of a button, shows it through the sprite and raises an event on each
 * change. Select and Deselect do nothing if the state is already right, so repeated clicks raise
 * no further events. Buttons know nothing of each other: AgeSelectionView deselects the previous
 * one and uses Index to find the age range.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Makes a button selectable. The button stays selected until <see cref="Deselect"/> is called.</summary>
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
            // The state changes before the event, so handlers already see the button as selected.
            SetSelected(true);
            EngineConsole.Log("Button onSelect: " + Object.Name);
            OnSelected?.Invoke();
        }
    }

    public void Deselect()
    {
        if (_isSelected)
        {
            SetSelected(false);
            EngineConsole.Log("Button onDeselect: " + Object.Name);
            OnDeselected?.Invoke();
        }
    }

    private void SetSelected(bool isSelected)
    {
        _isSelected = isSelected;
        var style = isSelected ? Styles.Orange : Styles.Cream;
        // The component must be attached to an object with an Image before its state first
        // changes, otherwise this throws.
        Object.Get<Image>()!.Sprite = Ui.GetSprite(style.Sprite);
    }
}

/// <summary>A button for one of several age ranges.</summary>
public sealed class AgeSelectButton : AgeSelectButtonView
{
    public int Index { get; private set; }

    public void SetIndex(int index) => Index = index;
}
