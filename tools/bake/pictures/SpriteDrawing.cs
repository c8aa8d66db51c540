using System.Numerics;

namespace Bake;

/// <summary>A sprite as self-contained SVG without references to other files.</summary>
/// <param name="Name">The path below the art folder, without the file extension.</param>
/// <param name="File">The source file, for error messages.</param>
/// <param name="Pivot">The pivot from 0 to 1, measured from the lower left, or null to use the origin of the drawing.</param>
/// <param name="Border">The left, bottom, right and top borders, which keep their size when the sprite is stretched.</param>
/// <param name="Corner">The upper left corner of the viewBox.</param>
/// <param name="Size">The size of the viewBox.</param>
internal sealed record SpriteDrawing(string Name, string File, string Svg, Vector2? Pivot, Vector4 Border, Vector2 Corner, Vector2 Size);
