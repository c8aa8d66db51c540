using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Shows where the item in the hand would go, and its shadow on the ground below it.</summary>
public sealed class DropMarker : Component
{
    /// <summary>World units below the middle of an item of one tile where its shadow falls.</summary>
    private const float Ground = 0.8f;

    /// <summary>Above everything in the hand: large things would hide where they go.</summary>
    private const int AboveAll = 10000;
    private static readonly Color Refused = Color.Parse("#ff5a4a");
    private GridDraggingController _dragging = null!;

    public SceneObject shadow = null!;

    /// <summary>Lies around the tiles below the item.</summary>
    public SpriteRenderer target = null!;

    protected override void OnStart() => _dragging = Object.GetInParents<InputController>()!.gridDraggingController;

    protected override void OnLateUpdate()
    {
        var item = _dragging is { dragging: true, selectedEntity: { IsEnabled: true } held } ? held : null;
        shadow.SetActive(item != null);
        if (item == null)
        {
            target.Object.SetActive(false);
            return;
        }

        var place = item.view.controller.sceneObject.Position;
        var size = item.gridElement.size;
        shadow.Position = place - new Vector3(0, Ground * size.y, 0);
        shadow.LocalScale = new Vector3(size.x * 1.3f, size.x * 1.1f, 1);
        ShowTarget(_dragging.GetTargetTile(place), item);
    }

    /// <summary>Whether the item would stay there, in exchange for another one or as one with it.</summary>
    private static bool IsWelcome(Entity item, Entity board, IntVector2 place)
    {
        var size = item.gridElement.size;
        return GridUtils.IsFree(board, place, size, item)
            || (board.grid.items[place.x, place.y] is { gridElement: var other } && other.origin == place && other.size == size);
    }

    private void ShowTarget(Entity? tile, Entity item)
    {
        target.Object.SetActive(tile is { tile.data.isBought: true });
        if (tile != null)
        {
            var (board, place, size) = (tile.tile.gridEntity, tile.tile.position, item.gridElement.size);
            target.Object.Position = GridUtils.GetWorldCenterOfNodes(board.gridConfig, place, size);
            target.Size = board.gridConfig.tileSize * size;
            target.Color = IsWelcome(item, board, place) ? Color.White : Refused;
            (target.SortingLayer, target.SortingOrder) = size == IntVector2.one
                ? (SortingLayers.Default, GameModule.AboveTiles)
                : (SortingLayers.Foreground, AboveAll);
        }
    }
}
