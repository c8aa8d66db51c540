using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Has the sheet of a menu stand beside what it speaks of in a wide window, on the side where it hides fewer fields, so that one sees both. In
/// others it stands in the middle.
/// </summary>
/// <param name="subjects">Where that begins and ends from side to side, in the world. The first one that has room beside it counts.</param>
internal sealed class StandsBeside(params Func<(float Left, float Right)>[] subjects) : Component
{
    private const float Gap = 60;
    private const float FromEdge = 40;
    private Column _column = null!;
    private Rectangle _sheet = null!;

    private static GridConfigComponent Board => Pools.sharedInstance.game!.gridEntity!.gridConfig;

    /// <summary>Beside a thing on the farm.</summary>
    public static StandsBeside Thing(Func<Entity?> thing) => new(() => EdgesOf(thing()));

    /// <summary>Beside all that the player owns.</summary>
    public static StandsBeside Fields() => new(Land);

    /// <summary>Beside all that the player owns or, where the fields fill the window, beside a place on them.</summary>
    public static StandsBeside FieldsOr(Func<(float Left, float Right)> place) => new(Land, place);

    /// <summary>Where a thing begins and ends from side to side, in the world.</summary>
    public static (float Left, float Right) EdgesOf(Entity? thing)
    {
        if (thing is not { hasGridElement: true, gridElement: var element })
        {
            return default;
        }

        var (half, last) = (Board.tileSize.X / 2, element.origin + element.size - IntVector2.one);
        return (GridUtils.GetWorldGridPosition(Board, element.origin).X - half, GridUtils.GetWorldGridPosition(Board, last).X + half);
    }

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
        _sheet = UiExtensions.GetSheet(Object);
    }

    protected override void OnEnabled() => Place();

    private static (float Left, float Right) Land()
    {
        var land = FarmView.LandOf(Board, static tile => tile.isBought);
        return (land.X, land.Right);
    }

    private static float FromMiddle(float place) => Camera.Main.WorldToScreen(new Vector2(place, 0)).X - (Screen.Width / 2f);

    /// <summary>How far the middle of the sheet is from that of the screen.</summary>
    private float Way()
    {
        var half = _sheet.Size.X / 2;
        var furthest = MathF.Max(0, (Drawing.Window.Width / 2) - FromEdge - half);
        var way = 0f;
        foreach (var subject in subjects)
        {
            way = Sides(subject(), half).MinBy(side => (MathF.Abs(side) > furthest, CountFields(side, half)));
            if (MathF.Abs(way) <= furthest)
            {
                break;
            }
        }

        return Math.Clamp(way, -furthest, furthest);
    }

    /// <summary>The places on both sides of something, first the one with more room; the left one where both have the same.</summary>
    private static float[] Sides((float Left, float Right) subject, float half)
    {
        var (left, right) = (FromMiddle(subject.Left), FromMiddle(subject.Right));
        var (before, behind) = (left - Gap - half, right + Gap + half);
        return left + right > -1 ? [before, behind] : [behind, before];
    }

    /// <summary>How many fields a sheet hides there.</summary>
    private static int CountFields(float middle, float half) => Pools.sharedInstance.game!.GetGroup(GameMatcher.Tile).Entities.Count(
        tile => tile.tile.data.isBought && MathF.Abs(FromMiddle(GridUtils.GetWorldGridPosition(Board, tile.tile.position).X) - middle) < half);
}
