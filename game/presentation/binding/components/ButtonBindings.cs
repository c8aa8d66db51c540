using Nexo;
using Vrelworks.Orchado;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Enables or disables a button.</summary>
public sealed class ButtonInteractiveBinding : ComponentBinding<Button, bool>
{
    protected override void OnValueChanged(bool newValue) => component.IsInteractable = newValue;
}

/// <summary>Sets the action of a button. Replaces all previous listeners.</summary>
public sealed class ButtonListenerBinding : ComponentBinding<Button, Action>
{
    protected override void OnValueChanged(Action? newValue)
    {
        component.RemoveListeners();
        component.Clicked += newValue;
    }
}

/// <summary>Switches a toggle on or off.</summary>
public sealed class ToggleBinding : ComponentBinding<Toggle, bool>
{
    protected override void OnValueChanged(bool newValue) => component.IsOn = newValue;
}

/// <summary>Buys an item when the button is clicked. The value contains the item's type and ID.</summary>
public sealed class CatalogueItemBinding : ComponentBinding<Button, string[]>
{
    public string type { get; private set; } = "";

    public string id { get; private set; } = "";

    protected override void OnStart() => component.Clicked += OnClick;

    protected override void OnValueChanged(string[]? newValue)
    {
        if (newValue != null)
        {
            type = newValue[0];
            id = newValue[1];
        }
    }

    private void OnClick()
    {
        if (id.Length == 0)
        {
            return;
        }

        // Other items, such as animals, cannot be bought with this button.
        switch (type)
        {
            case "building":
                BuildingUtils.BuyBuilding(id);
                break;
            case "crop":
                CropUtils.BuyCrop(id, level: 1, spendCoin: true);
                break;
            case "decoration":
                DecorationUtils.BuyDecoration(id);
                break;
        }
    }
}
