using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Shows where the item in the hand would go, and its shadow on the ground below it.</summary>
public sealed class DropMarker : Component
{
    /// <summary>World units below the middle of an item of one tile where its shadow falls.</summary>
    private const float Ground = 0.8f;
    private static readonly Color Refused = Color.Parse("#ff5a4a");
    private GridDraggingController _dragging = null!;

    public SceneObject shadow = null!;

    /// <summary>Lies around the tile below a small item.</summary>
    public SpriteRenderer target = null!;

    /// <summary>Marks the tiles for a large one.</summary>
    public SpriteRenderer footprint = null!;

    protected override void OnStart() => _dragging = Object.GetInParents<InputController>()!.gridDraggingController;

    protected override void OnLateUpdate()
    {
        var item = _dragging is { dragging: true, selectedEntity: { IsEnabled: true } held } ? held : null;
        shadow.SetActive(item != null);
        if (item == null)
        {
            target.Object.SetActive(false);
            footprint.Object.SetActive(false);
            return;
        }

        var place = item.view.controller.sceneObject.Position;
        var size = item.gridElement.size;
        shadow.Position = place - new Vector3(0, Ground * size.y, 0);
        shadow.LocalScale = new Vector3(size.x * 1.3f, size.x * 1.1f, 1);
        ShowTarget(_dragging.FindPlace(item, place), item);
    }

    private void ShowTarget(Entity? tile, Entity item)
    {
        var size = item.gridElement.size;
        var mark = size == IntVector2.one ? target : footprint;
        mark.Object.SetActive(tile is { tile.data.isBought: true });
        if (tile != null)
        {
            var (board, place) = (tile.tile.gridEntity, tile.tile.position);
            mark.Object.Position = GridUtils.GetWorldCenterOfNodes(board.gridConfig, place, size);
            mark.Size = board.gridConfig.tileSize * size;
            mark.Color = PlacementSystem.CanDropOn(item, board, place) ? Color.White : Refused;
        }
    }
}
