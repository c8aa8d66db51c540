using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Marks the tile where the dragged item would be dropped, and shows the item's shadow.</summary>
public sealed class DropMarker : Component
{
    /// <summary>The vertical distance between the centre of an item that is one tile high and its shadow, in world units.</summary>
    private const float ShadowDistance = 0.8f;

    /// <summary>The horizontal and vertical scale of the shadow of an item that is one tile wide.</summary>
    private static readonly Vector2 ShadowScale = new(1.3f, 1.1f);
    private static readonly Color InvalidTargetColor = Color.Parse("#ff5a4a");
    private GridDraggingController _draggingController = null!;

    public SceneObject shadow = null!;

    /// <summary>The frame around the tile where a dragged item would be dropped, if the item covers one tile.</summary>
    public SpriteRenderer tileMarker = null!;

    /// <summary>The frame around the tiles where a dragged item would be dropped, if the item covers several tiles.</summary>
    public SpriteRenderer largeItemMarker = null!;

    protected override void OnStart() => _draggingController = Object.GetInParents<InputController>()!.gridDraggingController;

    protected override void OnLateUpdate()
    {
        var item = _draggingController is { dragging: true, selectedEntity: { IsEnabled: true } heldItem } ? heldItem : null;
        shadow.SetActive(item != null);
        if (item == null)
        {
            tileMarker.Object.SetActive(false);
            largeItemMarker.Object.SetActive(false);
            return;
        }

        var itemPosition = item.view.controller.sceneObject.Position;
        var size = item.gridElement.size;
        shadow.Position = itemPosition - new Vector3(0, ShadowDistance * size.y, 0);

        // The shadow keeps its shape, so the item's width determines both scales.
        shadow.LocalScale = new Vector3(ShadowScale.X * size.x, ShadowScale.Y * size.x, 1);
        UpdateMarker(_draggingController.FindDropTile(item, itemPosition), item);
    }

    /// <summary>Shows where the item would be dropped, and whether it fits there.</summary>
    /// <param name="tile">The tile below the item, or null if the item is not above the farm.</param>
    private void UpdateMarker(Entity? tile, Entity item)
    {
        var size = item.gridElement.size;
        var marker = size == IntVector2.one ? tileMarker : largeItemMarker;
        marker.Object.SetActive(tile is { tile.data.isBought: true });
        if (tile == null)
        {
            return;
        }

        var board = tile.tile.gridEntity;
        var tilePosition = tile.tile.position;
        marker.Object.Position = GridUtils.GetWorldCenterOfNodes(board.gridConfig, tilePosition, size);
        marker.Size = board.gridConfig.tileSize * size;
        marker.Color = PlacementSystem.CanDropOn(item, board, tilePosition) ? Color.White : InvalidTargetColor;
    }
}
