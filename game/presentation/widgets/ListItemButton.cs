using Nexo;
using Vrelworks.DataBinding.NexoComponents;

/// <summary>A list item that can be clicked.</summary>
public sealed class ListItemButton : ListItemComponentBinding
{
    /// <summary>The main button. If null, the button of the item's own scene object is used.</summary>
    public Button? button;
    public Button? secondaryButton;

    public event Action<ListItemButton>? OnClickEvent;

    public event Action<ListItemButton>? OnSecondaryButtonClickEvent;

    protected override void OnStart()
    {
        button ??= Object.Get<Button>();
        if (button == null)
        {
            EngineConsole.LogWarning("Couldn't find any button!");
            return;
        }

        button.Clicked += OnClick;
        secondaryButton?.Clicked += OnSecondaryButtonClick;
    }

    private void OnClick() => SafeInvoker.Raise(OnClickEvent, this);

    private void OnSecondaryButtonClick() => SafeInvoker.Raise(OnSecondaryButtonClickEvent, this);
}
