using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;

namespace Vrelworks.Orchado;

/// <summary>Handles all touches on the farm in scenes without an <see cref="InputController"/>.</summary>
public sealed class GridInputController : Component
{
    private const float MaxViewX = 11;

    /// <summary>
    /// The width, in world units, of the zones at the left and right edges of the screen in which a dragged item scrolls the view.
    /// </summary>
    private const float ScrollZoneWidth = 1.5f;

    /// <summary>The scroll distance per frame in world units.</summary>
    private const float ScrollStep = 0.2f;

    /// <summary>The distance that the view scrolls when the player swipes across the whole width of the screen, in world units.</summary>
    private const int FullSwipeDistance = 15;
    private readonly TileInputController _landController = new();
    private readonly FloatingInputController _seedController = new();
    private (Finger? Finger, Vector2 Point) _lastTouch;
    private Entity? selectedEntity;
    private Vector3 dragStartPosition;
    private bool isStartedOverUI;
    private float cameraStartPositionX;
    private bool dragging;
    private bool didActionOnTapDown;
    private Pool gamePool = null!;

    private static SceneObject CameraObject => Camera.Main.Object;

    /// <summary>Returns the topmost entity at a position, or null.</summary>
    public Entity? GetEntity(Vector3 worldPoint) => InputUtils.GetEntity(worldPoint);

    /// <summary>Handles the start (DOWN), continuation (DRAG) or end (UP) of a touch.</summary>
    public void DetectTouch(Finger finger, InputState phase)
    {
        if (phase == InputState.DOWN)
        {
            isStartedOverUI = finger.IsOverUi;
        }

        // The panel of the first lessons covers the farm, but these lessons require touching the farm.
        if (isStartedOverUI && Lessons.IsDone(Lessons.Delivery))
        {
            return;
        }

        var worldPoint = InputUtils.GetWorldPosition(finger);
        switch (phase)
        {
            case InputState.DOWN:
                _landController.OnFingerDown(finger);
                OnTapDown(worldPoint);
                dragStartPosition = worldPoint;
                break;
            case InputState.DRAG when dragging || DragTreshold(worldPoint):
                dragging = true;
                // Despite its name, this method moves the dragged item.
                OnTap(worldPoint + GridDraggingController.LiftOffset);
                break;
            case InputState.UP:
                EndTouch(worldPoint);
                break;
        }
    }

    /// <summary>Selects the item at a position, or catches the flying seed there.</summary>
    public void OnTapDown(Vector3 worldPoint)
    {
        didActionOnTapDown = false;
        cameraStartPositionX = CameraObject.Position.X;
        if (GetEntity(worldPoint) is not { } touchedEntity)
        {
            return;
        }

        if (touchedEntity.hasFlyingSeed)
        {
            ActivateFlyingSeed(touchedEntity);
            didActionOnTapDown = true;
            DeSelectTileEntity();
        }
        else if (touchedEntity.hasTile)
        {
            selectedEntity = InputUtils.GetItemOnTile(touchedEntity);
        }
    }

    /// <summary>Returns whether the finger has moved far enough for a drag. Plays the sound of the item when the drag begins.</summary>
    public bool DragTreshold(Vector3 current)
    {
        var hasMovedFarEnough = Vector3.Distance(dragStartPosition, current) >= TileInputController.MinDragDistance;
        if (hasMovedFarEnough && !dragging && selectedEntity is { } item && (item.hasCrop || item.hasBuilding))
        {
            GameServices.PlayEffect(item.hasCrop ? "cropuprooted" : "building_pickedup");
        }

        return hasMovedFarEnough;
    }

    /// <summary>Moves the dragged item to a position, and scrolls near the edges of the screen.</summary>
    public void OnTap(Vector3 point)
    {
        if (didActionOnTapDown || selectedEntity is not { IsEnabled: true, hasView: true } item)
        {
            return;
        }

        DeSelectTileEntity();
        var scrollZoneStart = (Camera.Main.HalfHeight * Screen.Width / Screen.Height) - ScrollZoneWidth;
        var offsetFromCenter = point.X - CameraObject.Position.X;
        if (MathF.Abs(offsetFromCenter) > scrollZoneStart)
        {
            SetViewX(CameraObject.Position.X + MathF.CopySign(ScrollStep, offsetFromCenter));
        }

        item.view.controller.sceneObject.Position = point;
        item.isSelected = true;
    }

    /// <summary>
    /// Drops the dragged item. If no item is dragged, selects the touched land, or buys it if it is already selected.
    /// </summary>
    public void OnTapUp(Vector3 point)
    {
        if (didActionOnTapDown)
        {
            return;
        }

        if (selectedEntity is not { IsEnabled: true } item)
        {
            BuyTile(point);
            return;
        }

        if (GetTargetTile(point) is { hasTile: true, tile.data.isBought: true } target && CanDropAt(target.tile.position))
        {
            PlaceItem(item, target.tile.gridEntity, target.tile.position);
        }
        else
        {
            ReturnToTile(item);
        }
    }

    /// <summary>
    /// Returns the topmost entity on the tile that the selected item would occupy if it were dropped at a position. For a large item, this
    /// is its lower left tile.
    /// </summary>
    public Entity? GetTargetTile(Vector3 point)
    {
        if (selectedEntity is not { gridElement.gridEntity: not null } item)
        {
            return null;
        }

        return GetEntity(GridDraggingController.GetOriginPosition(item, point));
    }

    /// <summary>Selects the tile where a tap began and ended, or buys it if it is already selected.</summary>
    public void BuyTile(Vector3 point)
    {
        if (GetEntity(dragStartPosition) is { hasTile: true } && GetEntity(point) is { hasTile: true })
        {
            _landController.BuyTile(dragStartPosition, point);
        }
    }

    public void ActivateFlyingSeed(Entity flyingSeedE) => _seedController.ActivateFlyingSeed(flyingSeedE);

    public void DeSelectTileEntity() => _landController.DeSelectTileEntity();

    /// <summary>Scrolls the view with a single finger.</summary>
    /// <param name="pixels">The movement of the finger since the last frame.</param>
    public void OnSoloDrag(Vector2 pixels)
    {
        if (!IsGridInputActive() || !Lessons.IsDone(Lessons.Delivery) || selectedEntity != null || isStartedOverUI)
        {
            return;
        }

        var pixelsPerWorldUnit = Screen.Width / FullSwipeDistance;
        SetViewX(CameraObject.Position.X - (pixels.X / pixelsPerWorldUnit));
        if (MathF.Abs(CameraObject.Position.X - cameraStartPositionX) > TileInputController.MinDragDistance)
        {
            DeSelectTileEntity();
        }
    }

    /// <summary>Cancels the current drag when the game is paused.</summary>
    public void HandleApplicationPause(bool isPaused)
    {
        if (isPaused)
        {
            CancelDrag();
        }
    }

    protected override void OnStart() => gamePool = Pools.sharedInstance.game!;

    protected override void OnEnabled()
    {
        AppLifeCycleManager.OnPause += HandleOnPause;
        Touch.FingerDown += OnFingerDown;
        Touch.FingerUpdated += OnFingerUpdated;
        Touch.FingerUp += OnFingerUp;
    }

    protected override void OnDisabled()
    {
        AppLifeCycleManager.OnPause -= HandleOnPause;
        Touch.FingerDown -= OnFingerDown;
        Touch.FingerUpdated -= OnFingerUpdated;
        Touch.FingerUp -= OnFingerUp;
    }

    private void HandleOnPause(object? sender, EventArgs e) => HandleApplicationPause(true);

    private bool IsGridInputActive() => gamePool is { hasInputStatus: true, inputStatus.status: InputStatus.GRID_SELECTING };

    private void OnFingerDown(Finger finger)
    {
        if (IsGridInputActive())
        {
            DetectTouch(finger, InputState.DOWN);
        }
    }

    private void OnFingerUpdated(Finger finger)
    {
        if (IsGridInputActive())
        {
            DetectTouch(finger, InputState.DRAG);
        }

        // With two fingers, this field alternates between them, so the view does not scroll.
        if (_lastTouch.Finger == finger && _lastTouch.Point != finger.Position)
        {
            OnSoloDrag(finger.Position - _lastTouch.Point);
        }

        _lastTouch = (finger, finger.Position);
    }

    /// <summary>Ends the touch. If a menu has opened in the meantime, the dragged item returns to its tile.</summary>
    private void OnFingerUp(Finger finger)
    {
        if (IsGridInputActive())
        {
            DetectTouch(finger, InputState.UP);
        }
        else
        {
            CancelDrag();
        }
    }

    /// <summary>
    /// Drops the dragged item. If nothing was dragged, opens the menu of the touched item, or selects or buys the touched land.
    /// </summary>
    private void EndTouch(Vector3 worldPoint)
    {
        if (dragging)
        {
            dragging = false;

            // A dragged item is held above the finger, and dropped there.
            OnTapUp(worldPoint + GridDraggingController.LiftOffset);
        }
        else if (selectedEntity is not { IsEnabled: true } item)
        {
            OnTapUp(worldPoint);
        }
        else if (Lessons.IsDone(Lessons.Delivery))
        {
            // The menus of items are available only after the lessons about orders.
            OpenMenu(item);
        }

        selectedEntity = null;
    }

    private static void OpenMenu(Entity item)
    {
        if (item.hasCrop || item.hasUnidentifiedCrop)
        {
            UiUtils.Crop.EnableItemInfoPanel(item);
        }
        else if (item.hasBuilding)
        {
            UiUtils.Building.EnableBuildingPanel(item);
        }
    }

    private void CancelDrag()
    {
        if (selectedEntity is { IsEnabled: true } item)
        {
            ReturnToTile(item);
        }

        dragging = false;
    }

    /// <summary>
    /// Returns whether the current lesson allows dropping an item on a tile. The merge lesson allows only two tiles in the centre.
    /// </summary>
    private bool CanDropAt(IntVector2 position)
    {
        if (!Lessons.IsDone(Lessons.Harvest))
        {
            return false;
        }

        var center = gamePool.gridEntity!.gridConfig.gridSize / 2;
        return Lessons.IsDone(Lessons.Merge) || position == center || position == center + new IntVector2(1, -1);
    }

    private void ReturnToTile(Entity item) => PlaceItem(item, item.gridElement.gridEntity!, item.gridElement.origin);

    private void PlaceItem(Entity item, Entity board, IntVector2 position)
    {
        item.isSelected = false;
        item.AddPlacement(board, position);
        selectedEntity = null;
    }

    private static void SetViewX(float x) => CameraObject.Position = new Vector3(Math.Clamp(x, -MaxViewX, MaxViewX), 0, -10);
}
