using System.Numerics;
using Kit;
using Nexo;

namespace Outside.Advertising;

/// <summary>What is seen of a banner. It moves only when another neighbour takes his turn.</summary>
internal sealed class BannerView : Component
{
    /// <summary>Above the farm's menus, below questions to the player.</summary>
    public const int Order = 30_000;
    private const float Turn = 12;

    private static readonly (string Neighbour, string Words, string Goods)[] Lines =
    [
        ("bruno", "Warm bread at Bruno's!", "products/bread"),
        ("priya", "Seeds for every corner.", "ui/seeds"),
        ("leo", "Thirsty? Leo has juice.", "products/strawberry_juice"),
        ("mia", "See you at the fair!", "ui/gift"),
        ("finn", "Milk, fresh off the boat.", "products/milk"),
    ];

    private Image _neighbour = null!;
    private Image _goods = null!;
    private Label _words = null!;
    private float _left;
    private int _line = Random.Shared.Next(Lines.Length);

    public static UiBuilder Build(Vector2 place, Vector2 size, Action onClick)
    {
        var view = new BannerView();
        return Ui.Canvas("banner").With<Canvas>(static canvas => canvas.SortingOrder = Order).Children(
            Ui.Box("strip", Styles.Card).TopLeft(place.X, place.Y).Size(size.X, size.Y).With(view).OnClick(onClick).Children(
                Ui.Image("customers/bruno").Size(size.Y - 22, size.Y - 22).Left(26).Offset(0, 4).StoreIn(out view._neighbour),
                Ui.Text("", Styles.Body).Fill(sides: size.Y + 20, top: 8, bottom: 44).ShrinkToFit().StoreIn(out view._words),
                Ui.Text("Practice ad", Styles.Small with { Size = 22 }).FontSizeInWideWindow(Styles.MinSizeInWideWindow).Bottom(21),
                Ui.Image("products/bread").Size(size.Y - 44, size.Y - 44).Right(30).Offset(0, 4).StoreIn(out view._goods)));
    }

    protected override void OnCreated() => Next();

    protected override void OnUpdate()
    {
        _left -= Time.UnscaledDeltaTime;
        if (_left <= 0)
        {
            Next();
        }
    }

    private void Next()
    {
        _left = Turn;
        _line = (_line + 1) % Lines.Length;
        var (neighbour, words, goods) = Lines[_line];
        (_neighbour.Sprite, _goods.Sprite, _words.Text) = (Ui.GetSprite($"customers/{neighbour}"), Ui.GetSprite(goods), words);
    }
}
