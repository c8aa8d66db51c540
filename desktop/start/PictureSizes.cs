using Nexo;

namespace Orchado;

/// <summary>Knows which sizes of the pictures a window will show, so that they are read before they are needed.</summary>
internal static class PictureSizes
{
    /// <summary>Pixels of height from which on the interface is painted with whole pictures.</summary>
    private const float Whole = Screen.Height * 0.75f;

    /// <summary>Between these heights a wide window shows a small farm with whole pictures, and with halved ones as soon as it has grown.</summary>
    private const float WholeForSmallFarm = 1150;
    private const float HalfForGrownFarm = 1620;
    private static readonly string[] Farm = ["world", "crops", "particles", "buildings", "animals", "decorations", "fruits"];

    public static void Preload(WindowShape shape, float density)
    {
        var height = shape.Height * density;
        var half = height < Whole;
        _ = Resources.Preload(half);
        if (shape.Width * 3 >= shape.Height * 4 && height is > WholeForSmallFarm and < HalfForGrownFarm)
        {
            _ = Resources.Preload(!half, Farm);
        }
    }
}
