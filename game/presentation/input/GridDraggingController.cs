using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets the player pick up an item of the board and drop it elsewhere; a tap opens its panel.</summary>
public sealed class GridDraggingController(CameraInputController cameraController) : IInputController
{
    /// <summary>How far above the finger the item is held, so that it can be seen.</summary>
    internal static readonly Vector3 Lift = new(0, 0.75f, 0);

    /// <summary>Switching off sends the item in the hand home: its touch ends unseen.</summary>
    public bool isEnabled
    {
        get;
        set
        {
            field = value;
            if (!value)
            {
                SendHome();
            }
        }
    }
    = true;

    /// <summary>The item on which the touch began.</summary>
    public Entity? selectedEntity { get; private set; }

    /// <summary>Whether that item is in the hand.</summary>
    public bool dragging { get; private set; }

    public void SetActive(bool value) => isEnabled = value;

    public void OnFingerDown(Finger finger)
    {
        if (isEnabled)
        {
            selectedEntity = InputUtils.GetItem(finger);
            selectedEntity?.ViewAs<ItemViewController>()?.Answer();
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
            var place = InputUtils.GetWorldPosition(finger) + Lift;
            cameraController.DragCamera(finger, place);
            item.view.controller.sceneObject.Position = place;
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
            // On a slow machine a quick drag may end before any of it was seen.
            if (!dragging)
            {
                OnFingerDrag(finger);
            }

            if (dragging)
            {
                Drop(item, FindPlace(item, InputUtils.GetWorldPosition(finger) + Lift));
            }
            else if (Lessons.IsDone(Lessons.Delivery))
            {
                OpenPanel(item);
            }
        }

        Forget();
    }

    /// <summary>Puts the item in the hand back where it stood, and forgets it.</summary>
    public void SendHome()
    {
        if (dragging && selectedEntity is { IsEnabled: true } item)
        {
            Drop(item, null);
        }

        Forget();
    }

    /// <summary>Whether a finger has moved so far that it drags.</summary>
    public bool DragTreshold(Vector2 startScreenPosition, Vector2 currentScreenPosition) =>
        Vector3.Distance(InputUtils.ToWorld(startScreenPosition), InputUtils.ToWorld(currentScreenPosition)) >= TileInputController.Pan;

    public void DragAudioEffect()
    {
        if (selectedEntity is { } item && SoundOf(item) is { } sound)
        {
            GameServices.PlayEffect(sound);
        }
    }

    /// <summary>The tile for the item's own origin when its view is held at a point.</summary>
    public Entity? GetTargetTile(Vector3 worldPosition) =>
        selectedEntity is { gridElement.gridEntity: not null } item ? InputUtils.GetTile(OriginOf(item, worldPosition)) : null;

    /// <summary>
    /// The tile that is meant by a drop. That is the one below the item, but whoever points at an equal item means that one, and above the
    /// farm there is nothing else than the tile under the finger. A large item that would find no room goes into an equal one below its middle, or
    /// changes places with one of its size.
    /// </summary>
    internal Entity? FindPlace(Entity item, Vector3 held)
    {
        var (below, pointed) = (GetTargetTile(held), GetTargetTile(held - Lift));
        var isMeant = pointed != below && pointed is { tile.data.isBought: true }
            && (below is not { tile.data.isBought: true } || (IsMatch(item, pointed) && !IsMatch(item, below)));
        var place = isMeant ? pointed : below;
        return place is { tile.data.isBought: true } && PlacementSystem.CanDropOn(item, place.tile.gridEntity, place.tile.position)
            ? place
            : FindLike(item, held, MergeHighlightSystem.CanMerge) ?? FindLike(item, held - Lift, MergeHighlightSystem.CanMerge)
                ?? FindLike(item, held, IsAsLarge) ?? FindLike(item, held - Lift, IsAsLarge) ?? place;
    }

    /// <summary>Whether a drop may go on as usual; during the first lessons it is settled here.</summary>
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

        var target = targetTile.tile;
        var middle = target.gridEntity.gridConfig.gridSize / 2;
        var isAllowed = target.position == middle || target.position == middle - IntVector2.one;
        selectedEntity!.AddPlacement(isAllowed ? target.gridEntity : sourceGridEntity, isAllowed ? target.position : currentOrigin);
        return false;
    }

    /// <summary>Where the middle of the item's origin tile is when its view is held at a point.</summary>
    internal static Vector3 OriginOf(Entity item, Vector3 worldPosition)
    {
        var element = item.gridElement;
        var board = element.gridEntity!.gridConfig;
        return worldPosition - GridUtils.GetLocalCenterOfNodes(board, element.origin, element.size) + GridUtils.GetLocalGridPosition(board, element.origin);
    }

    /// <summary>Where the item at a point begins, if it is like the one in the hand.</summary>
    private static Entity? FindLike(Entity item, Vector3 point, Func<Entity, Entity, bool> isLike) =>
        InputUtils.GetItem(point) is { gridElement: { gridEntity: { } board, origin: var origin } } other && other != item && isLike(other, item)
            ? board.grid.tiles[origin.x, origin.y]
            : null;

    private static bool IsAsLarge(Entity other, Entity item) => item.gridElement.size != IntVector2.one && item.gridElement.size == other.gridElement.size;

    private static bool IsMatch(Entity item, Entity tile)
    {
        var place = tile.tile.position;
        return tile.tile.gridEntity.grid.items[place.x, place.y] is { } other
            && other != item && other.gridElement.origin == place && MergeHighlightSystem.CanMerge(other, item);
    }

    private static string? SoundOf(Entity item)
    {
        if (item.hasCrop)
        {
            return "cropuprooted";
        }

        if (item.hasBuilding)
        {
            return "building_pickedup";
        }

        return !item.hasAnimal ? null : item.animal.data.id switch
        {
            "cow" => "cow_pickedup",
            "chicken" => "chicken_pickedup",
            _ => null,
        };
    }

    private static void OpenPanel(Entity item)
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

    private void Drop(Entity item, Entity? tile)
    {
        item.isSelected = false;
        var (board, origin) = (item.gridElement.gridEntity!, item.gridElement.origin);
        if (tile is not { tile.data.isBought: true })
        {
            item.AddPlacement(board, origin);
        }
        else if (TutorialDropHacks(board, origin, tile))
        {
            item.AddPlacement(tile.tile.gridEntity, tile.tile.position);
        }
    }

    private void Forget()
    {
        selectedEntity = null;
        dragging = false;
    }
}
