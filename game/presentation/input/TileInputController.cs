using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Offers a tile at the first tap and buys it at the second.</summary>
public sealed class TileInputController : IInputController
{
    /// <summary>World units by which the camera moves when a touch is no tap.</summary>
    internal const float Pan = 0.16f;

    /// <summary>World units around a flying seed in which a tap was meant for it.</summary>
    private const float NearSeed = 1.4f;

    private float cameraStartPositionX;
    private Entity? selectedTileEntity;

    /// <summary>Whether the tap that selected the tile may have been meant for a seed.</summary>
    private bool _isSeedMeant;

    /// <summary>Brings a tile with its price into view.</summary>
    public Action<Vector3>? Reveal { private get; set; }

    private static float CameraX => Camera.Main.Object.Position.X;

    public void OnFingerDown(Finger finger) => cameraStartPositionX = CameraX;

    public void OnFingerDrag(Finger finger)
    {
    }

    public void OnFingerUp(Finger finger) => BuyTile(InputUtils.ToWorld(finger.StartPosition), InputUtils.GetWorldPosition(finger));

    /// <summary>Selects the tile on which a tap began and ended, or buys it when it is selected already. Whoever is after a seed and just misses it buys nothing.</summary>
    public void BuyTile(Vector3 startWorldPoint, Vector3 targetWorldPoint)
    {
        if (!Lessons.IsDone(Lessons.Delivery) || MathF.Abs(CameraX - cameraStartPositionX) >= Pan)
        {
            return;
        }

        if (InputUtils.GetTile(startWorldPoint) is not { } tile || InputUtils.GetTile(targetWorldPoint) != tile)
        {
            return;
        }

        var isSecondTap = tile == selectedTileEntity;
        _isSeedMeant = IsSeedNear(targetWorldPoint) && (_isSeedMeant || !isSecondTap);
        if (isSecondTap && _isSeedMeant)
        {
            return;
        }

        if (isSecondTap)
        {
            GridUtils.PurchaseTile(tile);
        }

        DeSelectTileEntity();
        if (!isSecondTap)
        {
            selectedTileEntity = tile;
            Show(tile, true);
            if (tile.tile.data is { isUnlocked: true, isBought: false })
            {
                Reveal?.Invoke(GridUtils.GetWorldGridPosition(tile.tile.gridEntity.gridConfig, tile.tile.position));
            }
        }
    }

    public void DeSelectTileEntity()
    {
        if (selectedTileEntity is { } tile)
        {
            selectedTileEntity = null;
            Show(tile, false);
        }
    }

    private static bool IsSeedNear(Vector3 place) => Array.Exists(
        Pools.sharedInstance.game!.GetGroup(GameMatcher.FlyingSeed).Entities,
        seed => seed.hasView && Vector3.Distance(seed.view.controller.position, place) < NearSeed);

    private static void Show(Entity tile, bool isSelected)
    {
        tile.tile.data.isSelected = isSelected;
        tile.ViewAs<TileViewController>()?.UpdateVisual();
    }
}
