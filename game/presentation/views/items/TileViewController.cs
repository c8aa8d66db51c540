using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a tile: wilderness, a tile for sale with its price, or a tile that the player owns.</summary>
public sealed class TileViewController : ViewController
{
    private const float ScaleDuration = 0.15f;
    private const float SelectedScale = 1.1f;
    private const float CoinWidth = 0.55f;

    /// <summary>The minimum price at which buying a tile is celebrated.</summary>
    private const int CelebratedPrice = 100_000;
    private bool _wasForSale;

    public SpriteRenderer visual = null!;

    /// <summary>The price of a tile that is for sale. Shown until the tile is selected.</summary>
    public SceneObject tilePriceInfo = null!;

    public WorldLabel tilePriceInfoPriceText = null!;

    /// <summary>The button-like offer on a selected tile. The next tap buys the tile.</summary>
    public SceneObject tapToBuyInfo = null!;

    public WorldLabel tapToBuyInfoPriceText = null!;

    /// <summary>The plants on a tile that is not for sale yet.</summary>
    public Wilderness wilderness = null!;

    public override void Show(bool animated)
    {
        base.Show(animated);
        var board = entity.tile.gridEntity.gridConfig;
        var area = Vector2.One + (board.spacing / board.tileSize);
        Object.Get<Collider>()!.Area = new Rect(-area.X / 2, -area.Y / 2, area.X, area.Y);
        _wasForSale = false;
        wilderness.Show(entity.tile.position, ((board.gridSize.y - entity.tile.position.y) * 10) + 1);
        UpdateVisual();
    }

    public override void Hide(bool animated)
    {
        base.Hide(animated);
        visual.Object.LocalScale = Vector3.One;
    }

    public void UpdateVisual()
    {
        var tile = entity.tile.data;
        var isForSale = tile.isUnlocked && !tile.isBought;
        var isOffered = isForSale && !Screenshot.isTakingScreenshot;
        Tweens.Cancel(visual.Object);
        visual.Object.SetActive(tile.isBought || isOffered);
        visual.Object.LocalScale = Vector3.One;
        tilePriceInfo.SetActive(isOffered && !tile.isSelected);
        tapToBuyInfo.SetActive(isOffered && tile.isSelected);
        wilderness.Object.SetActive(!isForSale && !tile.isBought);
        if (isForSale)
        {
            ShowOffer(tile);
        }
        else if (tile.isBought)
        {
            ShowOwnedTile(isNew: _wasForSale);
        }

        _wasForSale = isForSale;
    }

    /// <summary>Shows a price with a coin before it, both centred together.</summary>
    private static void Show(WorldLabel label, string price)
    {
        label.Text = price;
        var width = label.Block.Measure().X / Sprite.PixelsPerUnit;
        label.Object.LocalPosition = label.Object.LocalPosition with { X = CoinWidth / 2 };
        label.Object.GetChild(0).LocalPosition = new Vector3((width + CoinWidth) / -2, 0, 0);
    }

    private void ShowOffer(TileData tile)
    {
        var price = UiUtils.FormatGold(tile.price);
        Show(tilePriceInfoPriceText, price);
        Show(tapToBuyInfoPriceText, price);
        var factory = TileVisualFactory.Instance;
        visual.Sprite = tile.isSelected ? factory.GetTapToBuyVisual() : factory.GetLockedTileVisual();
        Tweens.Scale(visual.Object, new Vector3(tile.isSelected ? SelectedScale : 1), ScaleDuration).WithEase(Ease.InQuad);
    }

    private void ShowOwnedTile(bool isNew)
    {
        var factory = TileVisualFactory.Instance;
        visual.Sprite = factory.GetTileImage(GameRandom.Range(0, factory.GetNumberOfTileImage()));
        if (isNew)
        {
            visual.Object.LocalScale = new Vector3(0.7f);
            Tweens.Scale(visual.Object, Vector3.One, 0.25f).WithEase(Ease.OutBack);
            AnimationUtils.CreateArrivalEffect(entity);
            if (entity.tile.data.price >= CelebratedPrice)
            {
                AnimationUtils.Celebrate();
            }
        }
    }
}
