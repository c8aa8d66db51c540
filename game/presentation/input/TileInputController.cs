using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets the player buy land: the first tap on a tile shows the price, and the second one buys the tile.</summary>
public sealed class TileInputController : IInputController
{
    /// <summary>The distance that the camera or finger must move to make a touch a drag instead of a tap, in world units.</summary>
    internal const float MinDragDistance = 0.16f;

    /// <summary>How close to a flying seed a tap must be to count as a tap on the seed, in world units.</summary>
    private const float SeedTapRadius = 1.4f;

    /// <summary>
    /// The maximum distance between a flying seed and quick taps in different places that count as attempts to catch the seed, in world
    /// units.
    /// </summary>
    private const float SeedChaseRadius = 6;
    private const float QuickTapTime = 1.5f;
    private const float SameTapRadius = 0.5f;

    /// <summary>
    /// The minimum time between two intentional touches, in seconds. If a touch begins sooner after the previous one, the touch screen has
    /// only lost the finger for a moment.
    /// </summary>
    private const float TouchBounceTime = 0.02f;

    /// <summary>The maximum time between the two clicks of a double-click, in seconds.</summary>
    private const float DoubleClickTime = 0.5f;

    private float cameraStartPositionX;
    private Entity? selectedTileEntity;

    /// <summary>Whether the tap that selected the tile may have been meant for a flying seed.</summary>
    private bool _isTapMeantForSeed;
    private bool _isTouchBounce;

    /// <summary>Whether the touch is the second click of a double-click whose first click closed a lesson.</summary>
    private bool _isLessonDoubleClick;
    private float _lessonClosedTime = float.NegativeInfinity;
    private Vector3 _lastTapPosition;
    private float _lastTapTime = float.NegativeInfinity;

    /// <summary>Called to scroll a tile into view when its price is shown.</summary>
    public Action<Vector3>? ScrollIntoView { private get; set; }

    /// <summary>Whether the selected tile is for sale, so that the next tap on it buys it.</summary>
    public bool IsPriceShown => selectedTileEntity?.tile.data is { isUnlocked: true, isBought: false };

    private static float CameraX => Camera.Main.Object.Position.X;

    public void OnFingerDown(Finger finger)
    {
        cameraStartPositionX = CameraX;
        _isTouchBounce = Time.RealTime - _lastTapTime < TouchBounceTime;
        _isLessonDoubleClick = Time.RealTime - _lessonClosedTime < DoubleClickTime;
    }

    public void OnFingerDrag(Finger finger)
    {
    }

    public void OnFingerUp(Finger finger) => BuyTile(InputUtils.ScreenToWorld(finger.StartPosition), InputUtils.GetWorldPosition(finger));

    /// <summary>
    /// Deselects the selected tile, because the current touch closes a lesson. The touch can select a tile again, but neither this touch
    /// nor the second click of a double-click buys land.
    /// </summary>
    public void OnLessonClosed()
    {
        DeSelectTileEntity();
        _lessonClosedTime = Time.RealTime;
    }

    /// <summary>
    /// Selects the tile where a tap began and ended, or buys it if it is already selected. Does not buy anything if the tap was probably
    /// meant for a flying seed.
    /// </summary>
    public void BuyTile(Vector3 startWorldPoint, Vector3 targetWorldPoint)
    {
        if (!Lessons.IsDone(Lessons.Delivery) || IsDrag(startWorldPoint, targetWorldPoint))
        {
            return;
        }

        var tile = InputUtils.GetTile(startWorldPoint);
        if (tile == null || InputUtils.GetTile(targetWorldPoint) != tile)
        {
            return;
        }

        // If the first tap may have been meant for a flying seed, so may the second one, as long as a seed is near.
        var isSecondTap = tile == selectedTileEntity;
        var isSeedNear = IsFlyingSeedNear(targetWorldPoint, SeedTapRadius);
        _isTapMeantForSeed = isSeedNear && (_isTapMeantForSeed || !isSecondTap);
        var isChasingSeed = RecordTapAndDetectChase(targetWorldPoint);
        if (!isSecondTap)
        {
            SelectTile(tile);
            return;
        }

        var isIntentional = !_isTapMeantForSeed && !isChasingSeed && !_isTouchBounce && !_isLessonDoubleClick;
        if (isIntentional)
        {
            GridUtils.PurchaseTile(tile);
            DeSelectTileEntity();
        }
    }

    /// <summary>
    /// Returns whether a touch counts as a drag instead of a tap, because it has scrolled the view. In a wide window, it is enough that the
    /// finger has moved, because the view may be unable to scroll.
    /// </summary>
    internal bool IsDrag(Vector3 startWorldPoint, Vector3 targetWorldPoint)
    {
        var hasScrolled = MathF.Abs(CameraX - cameraStartPositionX) >= MinDragDistance;
        var hasFingerMoved = Vector3.Distance(startWorldPoint, targetWorldPoint) >= MinDragDistance;
        return hasScrolled || (Layout.IsWide && hasFingerMoved);
    }

    public void DeSelectTileEntity()
    {
        if (selectedTileEntity == null)
        {
            return;
        }

        var tile = selectedTileEntity;
        selectedTileEntity = null;
        SetSelected(tile, isSelected: false);
    }

    private void SelectTile(Entity tile)
    {
        DeSelectTileEntity();
        selectedTileEntity = tile;
        SetSelected(tile, isSelected: true);
        if (IsPriceShown)
        {
            ScrollIntoView?.Invoke(GridUtils.GetWorldGridPosition(tile.tile.gridEntity.gridConfig, tile.tile.position));
        }
    }

    private static bool IsFlyingSeedNear(Vector3 position, float radius) => Array.Exists(
        Pools.sharedInstance.game!.GetGroup(GameMatcher.FlyingSeed).Entities,
        seed => seed.hasView && Vector3.Distance(seed.view.controller.position, position) < radius);

    /// <summary>Stores the time and position of a tap. Returns whether the player is probably trying to catch a flying seed.</summary>
    /// <remarks>
    /// This is assumed if the tap follows the previous one quickly but in another place. Players who want to buy land tap the same place
    /// twice.
    /// </remarks>
    private bool RecordTapAndDetectChase(Vector3 position)
    {
        var isQuick = Time.RealTime - _lastTapTime < QuickTapTime;
        var isElsewhere = Vector3.Distance(position, _lastTapPosition) > SameTapRadius;
        _lastTapPosition = position;
        _lastTapTime = Time.RealTime;
        return isQuick && isElsewhere && IsFlyingSeedNear(position, SeedChaseRadius);
    }

    private static void SetSelected(Entity tile, bool isSelected)
    {
        tile.tile.data.isSelected = isSelected;
        tile.FindView<TileViewController>()?.UpdateVisual();
    }
}
