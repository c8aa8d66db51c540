using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>One of several slots on a panel, with buttons of its own.</summary>
internal sealed class AdSlotUI
{
    public Label adSlotLabel = null!;
    public Button createButton = null!;
    public Button precacheButton = null!;
    public Button showButton = null!;
    public Button disposeButton = null!;
    public Button dismissHudButton = null!;
    public Image brandedHud = null!;

    /// <summary>The slot's name.</summary>
    public string Slot => adSlotLabel.Text;

    public UiBuilder Build(string slot, Action create, Action precache, Action show, Action dispose) =>
        Ui.Box(slot, Styles.Dent).Wide().Column(gap: 16).Children(
            Ui.Row(gap: 20).Wide().Children(
                Ui.Fact(slot).Grow().Out(out adSlotLabel),
                Ui.Image(Image.Plain).Size(100, 100).Out(out brandedHud),
                Ui.IconButton("ui/close", Styles.Round).Size(100, 104).OnClick(DismissHud).Out(out dismissHudButton)),
            Ui.Box("steps").Wide().Grid(2, 104, 14).Children(
                Ui.Action("Create", Styles.Orange, create).Out(out createButton),
                Ui.Action("Precache", Styles.Orange, precache).Out(out precacheButton),
                Ui.Action("Show", Styles.Green, show).Out(out showButton),
                Ui.Action("Dispose", Styles.Wood, dispose).Out(out disposeButton)));

    public void Offer(PanelSteps steps)
    {
        createButton.IsInteractable = steps.HasFlag(PanelSteps.Create);
        precacheButton.IsInteractable = steps.HasFlag(PanelSteps.Precache);
        showButton.IsInteractable = steps.HasFlag(PanelSteps.Show);
        disposeButton.IsInteractable = steps.HasFlag(PanelSteps.Dispose);
    }

    public void Caption(string precache, string show)
    {
        precacheButton.Object.GetInChildren<Label>(true)!.Text = precache;
        showButton.Object.GetInChildren<Label>(true)!.Text = show;
    }

    public void ShowHud(Texture picture)
    {
        brandedHud.Sprite = OfferImage.Whole(picture);
        SwitchHud(true);
    }

    public void DismissHud() => SwitchHud(false);

    private void SwitchHud(bool isOn)
    {
        brandedHud.Object.SetActive(isOn);
        dismissHudButton.Object.SetActive(isOn);
    }
}
