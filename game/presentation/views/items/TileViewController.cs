using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a tile: wilderness, a tile for sale with its price, or a tile that the player owns.</summary>
public sealed class TileViewController : ViewController
{
    private const float ScaleDuration = 0.15f;
    private const float SelectedScale = 1.1f;
    private const float CoinWidth = 0.55f;

    /// <summary>The minimum price of a tile for which confetti is shown when the player buys the tile.</summary>
    private const int CelebratedPrice = 100_000;
    private bool _wasForSale;

    public SpriteRenderer visual = null!;

    /// <summary>The price of a tile that is for sale. Shown until the tile is selected.</summary>
    public SceneObject tilePriceInfo = null!;

    public WorldLabel tilePriceInfoPriceText = null!;

    /// <summary>The offer with the price on a selected tile that is for sale. The player accepts it by tapping the tile again.</summary>
    public SceneObject tapToBuyInfo = null!;

    public WorldLabel tapToBuyInfoPriceText = null!;

    /// <summary>The plant or rock on a tile that is not for sale yet.</summary>
    public Wilderness wilderness = null!;

    public override void Show(bool animated)
    {
        base.Show(animated);
        var board = entity.tile.gridEntity.gridConfig;

        // The touch area includes the space between the tiles.
        var touchSize = Vector2.One + (board.spacing / board.tileSize);
        Object.Get<Collider>()!.Area = new Rect(-touchSize.X / 2, -touchSize.Y / 2, touchSize.X, touchSize.Y);

        var cell = entity.tile.position;
        var rowsBehind = board.gridSize.y - cell.y;
        var rowSortingOrder = rowsBehind * ItemViewController.SortingOrdersPerRow;

        // Like an item, the plant or rock has the second sorting order of its row.
        wilderness.Show(cell, sortingOrder: rowSortingOrder + 1);
        _wasForSale = false;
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
        var isPriceShown = isForSale && !Screenshot.isTakingScreenshot;

        Tweens.Cancel(visual.Object);
        visual.Object.LocalScale = Vector3.One;
        visual.Object.SetActive(tile.isBought || isPriceShown);
        tilePriceInfo.SetActive(isPriceShown && !tile.isSelected);
        tapToBuyInfo.SetActive(isPriceShown && tile.isSelected);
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

    /// <summary>Shows a price with a coin in front of it, and centres both together.</summary>
    private static void ShowPrice(WorldLabel label, string price)
    {
        label.Text = price;
        var textWidth = label.Block.Measure().X / Sprite.PixelsPerUnit;
        var coin = label.Object.GetChild(0);
        label.Object.LocalPosition = label.Object.LocalPosition with { X = CoinWidth / 2 };
        coin.LocalPosition = new Vector3((textWidth + CoinWidth) / -2, 0, 0);
    }

    private void ShowOffer(TileData tile)
    {
        var price = UiUtils.FormatGold(tile.price);
        ShowPrice(tilePriceInfoPriceText, price);
        ShowPrice(tapToBuyInfoPriceText, price);

        var factory = TileVisualFactory.Instance;
        visual.Sprite = tile.isSelected ? factory.GetTapToBuyVisual() : factory.GetLockedTileVisual();
        var scale = tile.isSelected ? SelectedScale : 1;
        Tweens.Scale(visual.Object, new Vector3(scale), ScaleDuration).WithEase(Ease.InQuad);
    }

    private void ShowOwnedTile(bool isNew)
    {
        var factory = TileVisualFactory.Instance;
        visual.Sprite = factory.GetTileImage(GameRandom.Range(0, factory.GetNumberOfTileImage()));
        if (!isNew)
        {
            return;
        }

        visual.Object.LocalScale = new Vector3(0.7f);
        Tweens.Scale(visual.Object, Vector3.One, 0.25f).WithEase(Ease.OutBack);
        AnimationUtils.CreateArrivalEffect(entity);
        if (entity.tile.data.price >= CelebratedPrice)
        {
            AnimationUtils.Celebrate();
        }
    }
}
