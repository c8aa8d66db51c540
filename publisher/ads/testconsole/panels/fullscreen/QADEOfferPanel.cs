using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>A panel for ads that cover the game and bring a picture with which they can be offered.</summary>
public abstract class QADEOfferPanel : QADEAdPanel, IQADESharedAdPanel
{
    public Image brandedHud = null!;
    public Label brandedHudTitle = null!;
    public Label brandedHudSubtext = null!;
    public Button dismissHudButton = null!;
    private SceneObject _hud = null!;
    private Routine? _loading;

    /// <summary>Where the ad is said to be shown.</summary>
    protected string Surface => $"{SlotName}_SHOW_BUTTON";

    public abstract void CreateForShared();

    public abstract void PrecacheForShared();

    public abstract void ShowForShared();

    public void HideForShared()
    {
    }

    public void DisposeForShared() => Dispose();

    /// <summary>Puts the picture away, also one that is still on its way.</summary>
    public void DismissBrandedHUD()
    {
        _loading?.Stop();
        if (_hud.Exists())
        {
            _hud.SetActive(false);
        }
    }

    protected void ShowBrandedHUD(BrandedHudIcon? icon)
    {
        if (icon is { url.Length: > 0 })
        {
            _loading?.Stop();
            _loading = StartRoutine(OfferImage.Download(icon.url, picture => Show(icon, OfferImage.Fit(picture, icon))));
        }
    }

    protected UiBuilder BrandedHud() => Ui.Box("branded hud", Styles.Dent).Wide().Height(230).Hidden().Out(out _hud).Children(
        Ui.Image(Nexo.Image.Plain).Size(170, 170).Left(28).Out(out brandedHud),
        Ui.Column(gap: 8).Fill(sides: 220).Align(Anchor.Left).Children(
            Ui.Text("", Styles.Body).AtMost(520).Out(out brandedHudTitle).Shrinks(),
            Ui.Text("", Styles.Small).AtMost(520).Out(out brandedHudSubtext).Shrinks()),
        Ui.IconButton("ui/close", Styles.Round).Size(108, 112).Right(28).OnClick(DismissBrandedHUD).Out(out dismissHudButton));

    private void Show(BrandedHudIcon icon, Texture picture)
    {
        brandedHud.Sprite = OfferImage.Whole(picture);
        Write(brandedHudTitle, icon.title);
        Write(brandedHudSubtext, icon.subtext);
        _hud.SetActive(true);
    }

    private static void Write(Label label, string? text)
    {
        label.Text = text ?? "";
        label.Object.SetActive(!string.IsNullOrEmpty(text));
    }
}
