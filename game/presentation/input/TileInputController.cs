using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Offers a tile at the first tap and buys it at the second.</summary>
public sealed class TileInputController : IInputController
{
    /// <summary>World units by which the camera, or a finger, moves when a touch is no tap.</summary>
    internal const float Pan = 0.16f;

    /// <summary>World units around a flying seed in which a tap was meant for it.</summary>
    private const float NearSeed = 1.4f;

    /// <summary>World units around a flying seed in which quick taps here and there follow it.</summary>
    private const float Chase = 6;
    private const float QuickSeconds = 1.5f;
    private const float SamePlace = 0.5f;

    /// <summary>So few seconds after a tap nobody touches again, but a screen loses and finds a dry finger.</summary>
    private const float Bounce = 0.02f;

    private float cameraStartPositionX;
    private Entity? selectedTileEntity;

    /// <summary>Whether the tap that selected the tile may have been meant for a seed.</summary>
    private bool _isSeedMeant;
    private bool _isBounce;
    private Vector3 _lastTap;
    private float _lastTapTime = float.NegativeInfinity;

    /// <summary>Brings a tile with its price into view.</summary>
    public Action<Vector3>? Reveal { private get; set; }

    /// <summary>Whether the next tap on the same tile buys it.</summary>
    public bool IsOffering => selectedTileEntity?.tile.data is { isUnlocked: true, isBought: false };

    private static float CameraX => Camera.Main.Object.Position.X;

    public void OnFingerDown(Finger finger) => (cameraStartPositionX, _isBounce) = (CameraX, Time.RealTime - _lastTapTime < Bounce);

    public void OnFingerDrag(Finger finger)
    {
    }

    public void OnFingerUp(Finger finger) => BuyTile(InputUtils.ToWorld(finger.StartPosition), InputUtils.GetWorldPosition(finger));

    /// <summary>Selects the tile on which a tap began and ended, or buys it when it is selected already. Whoever is after a seed and just misses it buys nothing.</summary>
    public void BuyTile(Vector3 startWorldPoint, Vector3 targetWorldPoint)
    {
        if (!Lessons.IsDone(Lessons.Delivery) || IsDrag(startWorldPoint, targetWorldPoint))
        {
            return;
        }

        if (InputUtils.GetTile(startWorldPoint) is not { } tile || InputUtils.GetTile(targetWorldPoint) != tile)
        {
            return;
        }

        var isSecondTap = tile == selectedTileEntity;
        _isSeedMeant = IsSeedWithin(NearSeed, targetWorldPoint) && (_isSeedMeant || !isSecondTap);
        var isChase = IsChase(targetWorldPoint);
        if (isSecondTap && (_isSeedMeant || isChase || _isBounce))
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

    /// <summary>Whether a touch is no tap: it has moved the view or, in a wide window, where the view may stay, the finger alone.</summary>
    internal bool IsDrag(Vector3 startWorldPoint, Vector3 targetWorldPoint) =>
        MathF.Abs(CameraX - cameraStartPositionX) >= Pan || (Layout.IsWide && Vector3.Distance(startWorldPoint, targetWorldPoint) >= Pan);

    public void DeSelectTileEntity()
    {
        if (selectedTileEntity is { } tile)
        {
            selectedTileEntity = null;
            Show(tile, false);
        }
    }

    private static bool IsSeedWithin(float distance, Vector3 place) => Array.Exists(
        Pools.sharedInstance.game!.GetGroup(GameMatcher.FlyingSeed).Entities,
        seed => seed.hasView && Vector3.Distance(seed.view.controller.position, place) < distance);

    /// <summary>Whether a tap follows the last one to another place, as a seed does that flies there. Who wants to buy taps the same place twice.</summary>
    private bool IsChase(Vector3 place)
    {
        var isNext = Time.RealTime - _lastTapTime < QuickSeconds && Vector3.Distance(place, _lastTap) > SamePlace;
        (_lastTap, _lastTapTime) = (place, Time.RealTime);
        return isNext && IsSeedWithin(Chase, place);
    }

    private static void Show(Entity tile, bool isSelected)
    {
        tile.tile.data.isSelected = isSelected;
        tile.ViewAs<TileViewController>()?.UpdateVisual();
    }
}
