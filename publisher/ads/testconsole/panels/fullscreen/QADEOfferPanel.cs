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

    protected UiBuilder BrandedHud() => Ui.Box("branded hud", Styles.RecessedPanel).FillWidth().Height(230).Hidden().StoreIn(out _hud).Children(
        Ui.Image(Nexo.Image.WhiteSprite).Size(170, 170).Left(28).StoreIn(out brandedHud),
        Ui.Column(gap: 8).Fill(sides: 220).AlignChildren(Anchor.Left).Children(
            Ui.Text("", Styles.Body).MaxWidth(520).StoreIn(out brandedHudTitle).ShrinkToFit(),
            Ui.Text("", Styles.Small).MaxWidth(520).StoreIn(out brandedHudSubtext).ShrinkToFit()),
        Ui.IconButton("ui/close", Styles.Round).Size(108, 112).Right(28).OnClick(DismissBrandedHUD).StoreIn(out dismissHudButton));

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
