using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The text styles used on the farm.</summary>
internal static class FarmTextStyles
{
    /// <summary>The style of text on grass, such as the price of a tile.</summary>
    public static TextStyle Price { get; } = new(40, Color.White) { OutlineColor = Color.Parse("#3f7a26"), OutlineWidth = 5, IsBold = true };

    public static TextStyle Offer { get; } = Price with { Size = 46 };

    /// <summary>The style of text on buildings and pens, such as the remaining time.</summary>
    public static TextStyle Timer { get; } = new(38, Color.White) { OutlineColor = Color.Parse("#5b3617"), OutlineWidth = 5, IsBold = true };
}
