using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Base class of test panels for full-screen ads. Shows the image used to offer the ad to the player.</summary>
public abstract class QADEOfferPanel : QADEAdPanel, IQADESharedAdPanel
{
    public Image brandedHud = null!;
    public Label brandedHudTitle = null!;
    public Label brandedHudSubtext = null!;
    public Button dismissHudButton = null!;
    private SceneObject _hud = null!;
    private Coroutine? _download;

    /// <summary>The name of the place where the ad is offered, which is reported with the ad.</summary>
    protected string SurfaceName => $"{SlotName}_SHOW_BUTTON";

    public abstract void CreateForShared();

    public abstract void PrecacheForShared();

    public abstract void ShowForShared();

    public void HideForShared()
    {
    }

    public void DisposeForShared() => Dispose();

    /// <summary>Hides the image that offers the ad to the player. If the image is still being downloaded, cancels the download.</summary>
    public void DismissBrandedHUD()
    {
        _download?.Stop();
        if (_hud.Exists())
        {
            _hud.SetActive(false);
        }
    }

    protected void ShowBrandedHUD(BrandedHudIcon? icon)
    {
        if (icon is not { url.Length: > 0 })
        {
            return;
        }

        _download?.Stop();
        _download = StartCoroutine(OfferImage.Download(icon.url, image => ShowOffer(icon, OfferImage.ResizeForIcon(image, icon))));
    }

    protected UiBuilder BuildBrandedHud() =>
        Ui.Box("branded hud", Styles.RecessedPanel).FillWidth().Height(230).Hidden().StoreIn(out _hud).Children(
            Ui.Image(Nexo.Image.WhiteSprite).Size(170, 170).Left(28).StoreIn(out brandedHud),
            Ui.Column(gap: 8).Fill(sides: 220).AlignChildren(Anchor.Left).Children(
                Ui.Text("", Styles.Body).MaxWidth(520).StoreIn(out brandedHudTitle).ShrinkToFit(),
                Ui.Text("", Styles.Small).MaxWidth(520).StoreIn(out brandedHudSubtext).ShrinkToFit()),
            Ui.IconButton("ui/close", Styles.Round).Size(108, 112).Right(28).OnClick(DismissBrandedHUD).StoreIn(out dismissHudButton));

    private void ShowOffer(BrandedHudIcon icon, Texture image)
    {
        brandedHud.Sprite = OfferImage.CreateSprite(image);
        SetText(brandedHudTitle, icon.title);
        SetText(brandedHudSubtext, icon.subtext);
        _hud.SetActive(true);
    }

    private static void SetText(Label label, string? text)
    {
        label.Text = text ?? "";
        label.Object.SetActive(!string.IsNullOrEmpty(text));
    }
}
