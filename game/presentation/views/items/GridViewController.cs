using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What the land under the board looks like: an island that is as large as the board needs.</summary>
public sealed class GridViewController : ViewController
{
    /// <summary>Land around the outermost tiles, to the sides and below and above.</summary>
    private static readonly Vector2 Margin = new(1.1f, 0.75f);

    public SceneObject LockedVisual = null!;

    /// <summary>Two kinds of surroundings, one for boards that lie to the left.</summary>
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
        var board = entity.gridConfig;
        LockedVisual.SetActive(false);
        UnlockedVisual.SetActive(true);
        var isLeft = board.gridCenter.X < 0;
        UnlockedVisual.GetChild(0).SetActive(isLeft);
        UnlockedVisual.GetChild(1).SetActive(!isLeft);
        FitTo(board);
    }

    private void FitTo(GridConfigComponent board)
    {
        var size = new Vector2(GridUtils.GetBoardWidth(board), GridUtils.GetBoardHeight(board));
        FarmCamera.Initialize();
        Object.Position = new Vector3(board.gridCenter, 0);
        UnlockedVisual.GetChild(0).LocalPosition = new Vector3(size.X / 2, 0, 0);
        UnlockedVisual.GetChild(1).LocalPosition = new Vector3(size.X / -2, 0, 0);
        island.Size = size + (Margin * 2) + new Vector2(1);
    }
}
