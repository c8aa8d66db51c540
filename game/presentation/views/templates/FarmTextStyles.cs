using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The text styles on the farm.</summary>
internal static class FarmTextStyles
{
    /// <summary>For texts on grass.</summary>
    public static TextStyle Price { get; } = new(40, Color.White) { OutlineColor = Color.Parse("#3f7a26"), OutlineWidth = 5, IsBold = true };

    public static TextStyle Offer { get; } = Price with { Size = 46 };

    /// <summary>For texts on buildings and pens.</summary>
    public static TextStyle Timer { get; } = new(38, Color.White) { OutlineColor = Color.Parse("#5b3617"), OutlineWidth = 5, IsBold = true };
}
