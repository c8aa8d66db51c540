using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets the player drag items to other tiles. A tap on an item opens its menu.</summary>
public sealed class GridDraggingController(CameraInputController cameraController) : IInputController
{
    /// <summary>How far above the finger a dragged item is shown, in world units. The finger would otherwise hide the item.</summary>
    internal static readonly Vector3 LiftOffset = new(0, 0.75f, 0);

    /// <summary>Whether items can be dragged. When this is set to false, a dragged item returns to its tile.</summary>
    /// <remarks>Otherwise the item would stay in the air, because the end of the touch is ignored while dragging is disabled.</remarks>
    public bool isEnabled
    {
        get;
        set
        {
            field = value;
            if (!value)
            {
                CancelDrag();
            }
        }
    }
    = true;

    /// <summary>The item where the touch began.</summary>
    public Entity? selectedEntity { get; private set; }

    /// <summary>Whether <see cref="selectedEntity"/> is being dragged.</summary>
    public bool dragging { get; private set; }

    public void SetActive(bool value) => isEnabled = value;

    public void OnFingerDown(Finger finger)
    {
        if (isEnabled)
        {
            selectedEntity = InputUtils.GetItem(finger);
            selectedEntity?.FindView<ItemViewController>()?.AnimateTouch();
        }
    }

    public void OnFingerDrag(Finger finger)
    {
        if (!isEnabled || selectedEntity is not { IsEnabled: true, hasView: true } item)
        {
            return;
        }

        if (!dragging && DragTreshold(finger.StartPosition, finger.Position))
        {
            dragging = true;
            DragAudioEffect();
        }

        if (dragging)
        {
            var position = InputUtils.GetWorldPosition(finger) + LiftOffset;
            cameraController.DragCamera(finger, position);
            item.view.controller.sceneObject.Position = position;
            item.isSelected = true;
        }
    }

    public void OnFingerUp(Finger finger)
    {
        if (!isEnabled)
        {
            return;
        }

        if (selectedEntity is { IsEnabled: true } item)
        {
            // On a slow machine, a quick drag may begin and end within a frame.
            if (!dragging)
            {
                OnFingerDrag(finger);
            }

            if (dragging)
            {
                var heldPosition = InputUtils.GetWorldPosition(finger) + LiftOffset;
                var tile = FindDropTile(item, heldPosition);
                DropItem(item, tile);
                if (!CameraInputController.IsInView(heldPosition))
                {
                    ScrollToDropTile(item, tile);
                }
            }
            else if (Lessons.IsDone(Lessons.Delivery))
            {
                // The menus of items are available only after the lessons about orders.
                OpenMenu(item);
            }
        }

        ClearSelection();
    }

    /// <summary>Cancels the drag and returns the item to its tile.</summary>
    public void CancelDrag()
    {
        if (dragging && selectedEntity is { IsEnabled: true } item)
        {
            DropItem(item, tile: null);
        }

        ClearSelection();
    }

    /// <summary>Returns whether a finger has moved far enough for a drag.</summary>
    public bool DragTreshold(Vector2 startScreenPosition, Vector2 currentScreenPosition)
    {
        var start = InputUtils.ScreenToWorld(startScreenPosition);
        var current = InputUtils.ScreenToWorld(currentScreenPosition);
        return Vector3.Distance(start, current) >= TileInputController.MinDragDistance;
    }

    public void DragAudioEffect()
    {
        var sound = selectedEntity == null ? null : GetPickUpSound(selectedEntity);
        if (sound != null)
        {
            GameServices.PlayEffect(sound);
        }
    }

    /// <summary>
    /// Returns the tile that the selected item would occupy if it were dropped at a position. For a large item, this is its lower left
    /// tile.
    /// </summary>
    public Entity? GetTargetTile(Vector3 worldPosition) =>
        selectedEntity is { gridElement.gridEntity: not null } item ? InputUtils.GetTile(GetOriginPosition(item, worldPosition)) : null;

    /// <summary>Returns the tile where a dragged item would be dropped.</summary>
    /// <remarks>
    /// Usually this is the tile below the item. The tile under the finger, which is lower, is used instead if the item can merge there, or
    /// if the item is held above the farm. If a large item does not fit there, it merges with an equal item below its centre or changes
    /// places with an item of the same size.
    /// </remarks>
    internal Entity? FindDropTile(Entity item, Vector3 heldPosition)
    {
        var pointUnderFinger = heldPosition - LiftOffset;
        var tileBelowItem = GetTargetTile(heldPosition);
        var tileUnderFinger = GetTargetTile(pointUnderFinger);
        var target = IsDropTargetUnderFinger(item, tileUnderFinger, tileBelowItem) ? tileUnderFinger : tileBelowItem;
        if (target is { tile.data.isBought: true } && PlacementSystem.CanDropOn(item, target.tile.gridEntity, target.tile.position))
        {
            return target;
        }

        return FindTileOfMatchingItem(item, heldPosition, MergeHighlightSystem.CanMerge)
            ?? FindTileOfMatchingItem(item, pointUnderFinger, MergeHighlightSystem.CanMerge)
            ?? FindTileOfMatchingItem(item, heldPosition, HasSameSize)
            ?? FindTileOfMatchingItem(item, pointUnderFinger, HasSameSize)
            ?? target;
    }

    /// <summary>Returns whether a dragged item is dropped on the tile under the finger instead of the tile below the item.</summary>
    private static bool IsDropTargetUnderFinger(Entity item, Entity? tileUnderFinger, Entity? tileBelowItem)
    {
        if (tileUnderFinger == tileBelowItem || tileUnderFinger is not { tile.data.isBought: true })
        {
            return false;
        }

        if (tileBelowItem is not { tile.data.isBought: true })
        {
            return true;
        }

        return CanMergeOnTile(item, tileUnderFinger) && !CanMergeOnTile(item, tileBelowItem);
    }

    /// <summary>
    /// Restricts where items can be dropped during the first lessons. Returns true if the caller must handle the drop, or false if this
    /// method has handled it.
    /// </summary>
    public bool TutorialDropHacks(Entity sourceGridEntity, IntVector2 currentOrigin, Entity targetTile)
    {
        if (!Lessons.IsDone(Lessons.Harvest))
        {
            selectedEntity!.AddPlacement(sourceGridEntity, currentOrigin);
            return false;
        }

        if (Lessons.IsDone(Lessons.Merge))
        {
            return true;
        }

        // The merge lesson allows only two tiles in the centre of the farm.
        var target = targetTile.tile;
        var center = target.gridEntity.gridConfig.gridSize / 2;
        var isTileAllowed = target.position == center || target.position == center - IntVector2.one;
        if (isTileAllowed)
        {
            selectedEntity!.AddPlacement(target.gridEntity, target.position);
        }
        else
        {
            selectedEntity!.AddPlacement(sourceGridEntity, currentOrigin);
        }

        return false;
    }

    /// <summary>Returns the centre of the item's lower left tile while the item is held at a position.</summary>
    internal static Vector3 GetOriginPosition(Entity item, Vector3 worldPosition)
    {
        var element = item.gridElement;
        var board = element.gridEntity!.gridConfig;
        var centerOffset = GridUtils.GetLocalCenterOfNodes(board, element.origin, element.size);
        return worldPosition - centerOffset + GridUtils.GetLocalGridPosition(board, element.origin);
    }

    /// <summary>
    /// Returns the lower left tile of the item at a position, or null if there is no item that matches the dragged item.
    /// </summary>
    private static Entity? FindTileOfMatchingItem(Entity draggedItem, Vector3 point, Func<Entity, Entity, bool> isMatch)
    {
        if (InputUtils.GetItem(point) is not { gridElement: { gridEntity: { } board, origin: var itemOrigin } } item)
        {
            return null;
        }

        return item != draggedItem && isMatch(item, draggedItem) ? board.grid.tiles[itemOrigin.x, itemOrigin.y] : null;
    }

    private static bool HasSameSize(Entity other, Entity item)
    {
        var size = item.gridElement.size;
        return size != IntVector2.one && size == other.gridElement.size;
    }

    /// <summary>Returns whether a tile is the lower left tile of an item that the dragged item can merge with.</summary>
    private static bool CanMergeOnTile(Entity draggedItem, Entity tile)
    {
        var position = tile.tile.position;
        var item = tile.tile.gridEntity.grid.items[position.x, position.y];
        if (item == null || item == draggedItem)
        {
            return false;
        }

        return item.gridElement.origin == position && MergeHighlightSystem.CanMerge(item, draggedItem);
    }

    private static string? GetPickUpSound(Entity item)
    {
        if (item.hasCrop)
        {
            return "cropuprooted";
        }

        if (item.hasBuilding)
        {
            return "building_pickedup";
        }

        if (!item.hasAnimal)
        {
            return null;
        }

        return item.animal.data.id switch
        {
            "cow" => "cow_pickedup",
            "chicken" => "chicken_pickedup",
            _ => null,
        };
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
        else if (item.hasDecoration)
        {
            UiUtils.Decoration.EnableInfoPanel(item);
        }
        else if (item.hasAnimal)
        {
            UiUtils.Animal.EnableInfoPanel(item);
        }
    }

    /// <summary>Drops an item on a tile. If there is no tile or the player has not bought it, the item returns to its old tile.</summary>
    private void DropItem(Entity item, Entity? tile)
    {
        item.isSelected = false;
        var board = item.gridElement.gridEntity!;
        var origin = item.gridElement.origin;
        if (tile is not { tile.data.isBought: true })
        {
            item.AddPlacement(board, origin);
            return;
        }

        // The first lessons place the item themselves.
        var isPlacedByLesson = !TutorialDropHacks(board, origin, tile);
        if (!isPlacedByLesson)
        {
            item.AddPlacement(tile.tile.gridEntity, tile.tile.position);
        }
    }

    /// <summary>
    /// Scrolls to an item that was dropped outside the window, because the player could not find it otherwise. Does nothing if the item
    /// returns to its old tile.
    /// </summary>
    private void ScrollToDropTile(Entity item, Entity? tile)
    {
        if (tile is not { tile.data.isBought: true } || !PlacementSystem.CanDropOn(item, tile.tile.gridEntity, tile.tile.position))
        {
            return;
        }

        var size = item.gridElement.size;
        cameraController.ScrollIntoView(GridUtils.GetWorldCenterOfNodes(tile.tile.gridEntity.gridConfig, tile.tile.position, size), size.x);
    }

    private void ClearSelection()
    {
        selectedEntity = null;
        dragging = false;
    }
}
