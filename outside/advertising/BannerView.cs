using System.Numerics;
using Kit;
using Nexo;

namespace Outside.Advertising;

/// <summary>The content of a banner ad: a neighbour, their slogan and a product. Regularly changes to another neighbour.</summary>
/// <remarks>The banner is redrawn only when the neighbour changes.</remarks>
internal sealed class BannerView : Component
{
    /// <summary>The sorting order of banners and ad icons, which appear above the farm's menus and below dialogs.</summary>
    public const int SortingOrder = 30_000;
    private const float SecondsPerOffer = 12;

    private static readonly (string AdvertiserId, string Slogan, string Product)[] Offers =
    [
        ("bruno", "Warm bread at Bruno's!", "products/bread"),
        ("priya", "Seeds for every corner.", "ui/seeds"),
        ("leo", "Thirsty? Leo has juice.", "products/strawberry_juice"),
        ("mia", "See you at the fair!", "ui/gift"),
        ("finn", "Milk, fresh off the boat.", "products/milk"),
    ];

    private Image _advertiserImage = null!;
    private Image _product = null!;
    private Label _slogan = null!;
    private float _secondsLeft;
    private int _offerIndex = Random.Shared.Next(Offers.Length);

    public static UiBuilder Build(Vector2 position, Vector2 size, Action onClick)
    {
        // In a tall banner, the images are limited to a quarter of its width, so that they leave space for the slogan between them.
        var imageSpace = MathF.Min(size.Y, size.X / 4);
        var view = new BannerView();
        return Ui.Canvas("banner").With<Canvas>(static canvas => canvas.SortingOrder = SortingOrder).Children(
            Ui.Box("strip", Styles.Card).TopLeft(position.X, position.Y).Size(size.X, size.Y).With(view).OnClick(onClick).Children(
                Ui.Image("customers/bruno").Size(imageSpace - 22, imageSpace - 22).Left(26).Offset(0, 4).StoreIn(out view._advertiserImage),
                Ui.Text("", Styles.Body).Fill(sides: imageSpace + 20, top: 8, bottom: 44).ShrinkToFit().StoreIn(out view._slogan),
                Ui.Text("Simulated ad", Styles.Small with { Size = 22 }).FontSizeInWideWindow(Styles.MinFontSizeInWideWindow).Bottom(21),
                Ui.Image("products/bread").Size(imageSpace - 44, imageSpace - 44).Right(30).Offset(0, 4).StoreIn(out view._product)));
    }

    protected override void OnCreated() => ShowNext();

    protected override void OnUpdate()
    {
        _secondsLeft -= Time.UnscaledDeltaTime;
        if (_secondsLeft <= 0)
        {
            ShowNext();
        }
    }

    private void ShowNext()
    {
        _secondsLeft = SecondsPerOffer;
        _offerIndex = (_offerIndex + 1) % Offers.Length;
        var (advertiserId, slogan, product) = Offers[_offerIndex];
        _advertiserImage.Sprite = Ui.GetSprite($"customers/{advertiserId}");
        _product.Sprite = Ui.GetSprite(product);
        _slogan.Text = slogan;
    }
}
