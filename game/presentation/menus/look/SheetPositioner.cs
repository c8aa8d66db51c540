using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// In a wide window, places a menu's main panel (the sheet) beside the farm object that the menu describes, on the side where it covers
/// fewer fields. Otherwise, the sheet is centred.
/// </summary>
/// <param name="getEdgesOfSubjects">
/// Functions that return the left and right edges of an object, in world coordinates. The sheet is placed beside the first object that has
/// enough space beside it.
/// </param>
internal sealed class SheetPositioner(params Func<(float Left, float Right)>[] getEdgesOfSubjects) : Component
{
    private const float SubjectMargin = 60;
    private const float EdgeMargin = 40;
    private Column _column = null!;
    private UiTransform _sheet = null!;

    private static GridConfigComponent Board => Pools.sharedInstance.game!.gridEntity!.gridConfig;

    /// <summary>Creates a positioner that places the menu beside an item on the farm.</summary>
    public static SheetPositioner BesideItem(Func<Entity?> getItem) => new(() => GetEdges(getItem()));

    /// <summary>Creates a positioner that places the menu beside the player's land.</summary>
    public static SheetPositioner BesideLand() => new(GetLandEdges);

    /// <summary>
    /// Creates a positioner that places the menu beside the player's land, or beside an area on the land if the land fills the window.
    /// </summary>
    /// <param name="getEdges">Returns the left and right edges of this area, in world coordinates.</param>
    public static SheetPositioner BesideLandOr(Func<(float Left, float Right)> getEdges) => new(GetLandEdges, getEdges);

    /// <summary>Returns the left and right edges of an item in world coordinates. Both are 0 if the item is not on the board.</summary>
    public static (float Left, float Right) GetEdges(Entity? item)
    {
        if (item is not { hasGridElement: true, gridElement: var element })
        {
            return default;
        }

        var lastTile = element.origin + element.size - IntVector2.one;
        var halfTile = Board.tileSize.X / 2;
        var left = GridUtils.GetWorldGridPosition(Board, element.origin).X - halfTile;
        var right = GridUtils.GetWorldGridPosition(Board, lastTile).X + halfTile;
        return (left, right);
    }

    public void UpdatePosition()
    {
        if (_column != null)
        {
            // A column centres its content between its paddings, so the padding is twice the distance.
            _column.Padding = _column.Padding with { Left = Layout.IsWide ? 2 * GetSheetOffset() : 0 };
        }
    }

    protected override void OnCreated()
    {
        _column = Object.Get<Column>()!;
        _sheet = UiExtensions.GetSheet(Object);
    }

    protected override void OnEnabled() => UpdatePosition();

    private static (float Left, float Right) GetLandEdges()
    {
        var land = FarmCamera.GetLandArea(Board, static tile => tile.isBought);
        return (land.X, land.Right);
    }

    private static float GetScreenOffset(float x) => Camera.Main.WorldToScreen(new Vector2(x, 0)).X - (Screen.Width / 2f);

    /// <summary>
    /// Returns the horizontal offset of the menu from the centre of the window, which is negative if the menu is on the left.
    /// </summary>
    private float GetSheetOffset()
    {
        var halfSheetWidth = _sheet.Size.X / 2;
        var maxOffset = MathF.Max(0, (Rendering.Window.Width / 2) - EdgeMargin - halfSheetWidth);
        var offset = 0f;
        foreach (var getSubjectEdges in getEdgesOfSubjects)
        {
            // Prefer positions inside the window, then those that cover fewer fields.
            var positions = GetPositionsBeside(getSubjectEdges(), halfSheetWidth);
            offset = positions.MinBy(position => (MathF.Abs(position) > maxOffset, CountCoveredFields(position, halfSheetWidth)));

            // The first object with enough space beside it is the best one.
            var isInsideWindow = MathF.Abs(offset) <= maxOffset;
            if (isInsideWindow)
            {
                break;
            }
        }

        // If no object has enough space beside it, the menu covers part of the last one.
        return Math.Clamp(offset, -maxOffset, maxOffset);
    }

    /// <summary>
    /// Returns the menu's positions to the left and to the right of an object. The side with more space is first, or the left side if both
    /// have the same space.
    /// </summary>
    private static float[] GetPositionsBeside((float Left, float Right) subjectEdges, float halfSheetWidth)
    {
        var subjectLeft = GetScreenOffset(subjectEdges.Left);
        var subjectRight = GetScreenOffset(subjectEdges.Right);
        var positionOnLeft = subjectLeft - SubjectMargin - halfSheetWidth;
        var positionOnRight = subjectRight + SubjectMargin + halfSheetWidth;

        // The tolerance of one unit prefers the left side if both have the same space.
        var hasMoreSpaceOnLeft = subjectLeft + subjectRight > -1;
        return hasMoreSpaceOnLeft ? [positionOnLeft, positionOnRight] : [positionOnRight, positionOnLeft];
    }

    /// <summary>Returns how many of the player's fields a menu would cover at a position.</summary>
    private static int CountCoveredFields(float sheetCenter, float halfSheetWidth)
    {
        return Pools.sharedInstance.game!.GetGroup(GameMatcher.Tile).Entities.Count(IsCovered);

        bool IsCovered(Entity tile)
        {
            var tileCenter = GetScreenOffset(GridUtils.GetWorldGridPosition(Board, tile.tile.position).X);
            return tile.tile.data.isBought && MathF.Abs(tileCenter - sheetCenter) < halfSheetWidth;
        }
    }
}
