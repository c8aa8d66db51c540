using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What the land under the board looks like: an island that is as large as the board needs.</summary>
public sealed class GridViewController : ViewController
{
    /// <summary>Land around the outermost tiles, to the sides and below and above.</summary>
    private static readonly Vector2 Margin = new(1.1f, 0.75f);

    /// <summary>Half the height of the view for each unit of the board: its rows fill what the menus leave free.</summary>
    private const float ViewForBoard = 0.771f;
    private const float SmallestView = 9.6f;

    public SceneObject LockedVisual = null!;

    /// <summary>Two kinds of surroundings, one for boards that lie to the left.</summary>
    public SceneObject UnlockedVisual = null!;

    public WorldLabel lockedText = null!;

    public SpriteRenderer island = null!;

    /// <summary>Shows the whole board below what covers the upper edge of the screen, given as a share of its height.</summary>
    public static void LeaveRoom(float share)
    {
        if (Pools.sharedInstance.game?.gridEntity is { } grid)
        {
            var camera = Camera.Main;
            camera.Size = MathF.Max(SmallestView, GridUtils.GetBoardHeight(grid.gridConfig) * ViewForBoard) / (1 - share);
            camera.Object.Position = camera.Object.Position with { Y = share * camera.Size };
        }
    }

    public override void Show(bool animated)
    {
        base.Show(animated);
        UnlockGrid();
    }

    public void UnlockGrid()
    {
        var board = entity.gridConfig;
        LockedVisual.SetActive(false);
        UnlockedVisual.SetActive(true);
        var isLeft = board.gridCenter.X < 0;
        UnlockedVisual.Child(0).SetActive(isLeft);
        UnlockedVisual.Child(1).SetActive(!isLeft);
        FitTo(board);
    }

    private void FitTo(GridConfigComponent board)
    {
        var size = new Vector2(GridUtils.GetBoardWidth(board), GridUtils.GetBoardHeight(board));
        LeaveRoom(0);
        Object.Position = new Vector3(board.gridCenter, 0);
        UnlockedVisual.Child(0).LocalPosition = new Vector3(size.X / 2, 0, 0);
        UnlockedVisual.Child(1).LocalPosition = new Vector3(size.X / -2, 0, 0);
        island.Size = size + (Margin * 2) + new Vector2(1);
    }
}
