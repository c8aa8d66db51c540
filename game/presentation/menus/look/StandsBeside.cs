using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Has the sheet of a menu stand beside what it speaks of in a wide window, on the side with more room, so that one sees both. In others it
/// stands in the middle.
/// </summary>
/// <param name="subject">Where that begins and ends from side to side, in the world.</param>
internal sealed class StandsBeside(Func<(float Left, float Right)> subject) : Component
{
    private const float Gap = 60;
    private const float FromEdge = 40;
    private Column _column = null!;
    private Rectangle _sheet = null!;

    private static GridConfigComponent Board => Pools.sharedInstance.game!.gridEntity!.gridConfig;

    /// <summary>Beside a thing on the farm.</summary>
    public static StandsBeside Thing(Func<Entity?> thing) => new(() =>
        thing() is { hasGridElement: true, gridElement: var element } ? EdgesOf(element.origin, element.size) : default);

    /// <summary>Beside all that the player owns.</summary>
    public static StandsBeside Fields() => new(static () =>
    {
        var land = FarmView.LandOf(Board, static tile => tile.isBought);
        return (land.X, land.Right);
    });

    public void Place()
    {
        if (_column != null)
        {
            // A column has its parts about the middle between its paddings.
            _column.Padding = _column.Padding with { Left = Layout.IsWide ? 2 * Way() : 0 };
        }
    }

    protected override void OnCreated()
    {
        _column = Object.Get<Column>()!;
        _sheet = HouseParts.SheetOf(Object);
    }

    protected override void OnEnabled() => Place();

    private static (float Left, float Right) EdgesOf(IntVector2 origin, IntVector2 size)
    {
        var half = Board.tileSize.X / 2;
        return (GridUtils.GetWorldGridPosition(Board, origin).X - half, GridUtils.GetWorldGridPosition(Board, origin + size - IntVector2.one).X + half);
    }

    /// <summary>How far the middle of the sheet is from that of the screen.</summary>
    private float Way()
    {
        var (left, right) = subject();
        (left, right) = (FromMiddle(left), FromMiddle(right));
        var half = _sheet.Size.X / 2;
        var furthest = MathF.Max(0, (Drawing.Window.Width / 2) - FromEdge - half);
        return Math.Clamp(left + right > 0 ? left - Gap - half : right + Gap + half, -furthest, furthest);
    }

    private static float FromMiddle(float place) => Camera.Main.WorldToScreen(new Vector2(place, 0)).X - (Screen.Width / 2f);
}
