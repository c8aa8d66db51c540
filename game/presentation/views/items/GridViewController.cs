using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays the island below the board. Its size depends on the size of the board.</summary>
public sealed class GridViewController : ViewController
{
    /// <summary>The width of the land beside the outermost tiles, and its height above and below them.</summary>
    private static readonly Vector2 IslandMargin = new(1.1f, 0.75f);

    public SceneObject LockedVisual = null!;

    /// <summary>
    /// The parent of the decorations in the water. Its first child is shown if the board is on the left side of the world, otherwise its
    /// second child.
    /// </summary>
    public SceneObject UnlockedVisual = null!;

    public WorldLabel lockedText = null!;

    public SpriteRenderer island = null!;

    public override void Show(bool animated)
    {
        base.Show(animated);
        UnlockGrid();
    }

    public void UnlockGrid()
    {
        LockedVisual.SetActive(false);
        UnlockedVisual.SetActive(true);

        var board = entity.gridConfig;
        var isLeftBoard = board.gridCenter.X < 0;
        UnlockedVisual.GetChild(0).SetActive(isLeftBoard);
        UnlockedVisual.GetChild(1).SetActive(!isLeftBoard);
        FitToBoard(board);
    }

    private void FitToBoard(GridConfigComponent board)
    {
        FarmCamera.Initialize();
        Object.Position = new Vector3(board.gridCenter, 0);

        var boardSize = new Vector2(GridUtils.GetBoardWidth(board), GridUtils.GetBoardHeight(board));
        UnlockedVisual.GetChild(0).LocalPosition = new Vector3(boardSize.X / 2, 0, 0);
        UnlockedVisual.GetChild(1).LocalPosition = new Vector3(boardSize.X / -2, 0, 0);
        island.Size = boardSize + (IslandMargin * 2) + Vector2.One;
    }
}
