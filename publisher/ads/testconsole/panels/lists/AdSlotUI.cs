/*
 * Builds the controls for one ad slot and lets the owning panel drive them. Build has to run
 * first, because it fills the fields that the other methods use. The four ad actions are supplied
 * by the caller, which also chooses the enabled buttons through EnableOnly; the row itself handles
 * only the closing of its HUD image.
 */
using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>A row for one of several ad slots on a panel, with its own buttons.</summary>
internal sealed class AdSlotUI
{
    public Label adSlotLabel = null!;
    public Button createButton = null!;
    public Button precacheButton = null!;
    public Button showButton = null!;
    public Button disposeButton = null!;
    public Button dismissHudButton = null!;
    public Image brandedHud = null!;

    /// <summary>
    /// The label is the only place where the row keeps its slot name, so changing its text would
    /// also change the slot.
    /// </summary>
    public string SlotName => adSlotLabel.Text;

    public UiBuilder Build(string slot, Action create, Action precache, Action show, Action dispose) =>
        Ui.Box(slot, Styles.RecessedPanel).FillWidth().Column(gap: 16).Children(
            Ui.Row(gap: 20).FillWidth().Children(
                Ui.InfoText(slot).Grow().StoreIn(out adSlotLabel),
                Ui.Image(Image.WhiteSprite).Size(100, 100).StoreIn(out brandedHud),
                Ui.IconButton("ui/close", Styles.Round).Size(100, 104).OnClick(DismissHud).StoreIn(out dismissHudButton)),
            Ui.Box("steps").FillWidth().Grid(columns: 2, rowHeight: 104, gap: 14).Children(
                Ui.ActionButton("Create", Styles.Orange, create).StoreIn(out createButton),
                Ui.ActionButton("Precache", Styles.Orange, precache).StoreIn(out precacheButton),
                Ui.ActionButton("Show", Styles.Green, show).StoreIn(out showButton),
                Ui.ActionButton("Dispose", Styles.Wood, dispose).StoreIn(out disposeButton)));

    /// <summary>
    /// Sets all four buttons on each call, so nothing carries over: Show | Dispose also turns
    /// Create and Precache off.
    /// </summary>
    public void EnableOnly(PanelActions actions)
    {
        createButton.IsInteractable = actions.HasFlag(PanelActions.Create);
        precacheButton.IsInteractable = actions.HasFlag(PanelActions.Precache);
        showButton.IsInteractable = actions.HasFlag(PanelActions.Show);
        disposeButton.IsInteractable = actions.HasFlag(PanelActions.Dispose);
    }

    public void SetCaptions(string precacheCaption, string showCaption)
    {
        // The caption belongs to a label beneath the button; a button without one would cause a
        // null reference exception here.
        precacheButton.Object.GetInChildren<Label>(true)!.Text = precacheCaption;
        showButton.Object.GetInChildren<Label>(true)!.Text = showCaption;
    }

    public void ShowHud(Texture image)
    {
        // The new image is set before the HUD becomes visible, so the previous one does not
        // appear.
        brandedHud.Sprite = OfferImage.CreateSprite(image);
        SetHudVisible(true);
    }

    public void DismissHud() => SetHudVisible(false);

    /// <summary>
    /// The image and its close button are switched together, while the rest of the row stays
    /// usable.
    /// </summary>
    private void SetHudVisible(bool isOn)
    {
        brandedHud.Object.SetActive(isOn);
        dismissHudButton.Object.SetActive(isOn);
    }
}
